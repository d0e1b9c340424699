/*
 * Exercises the request handler in-process, without a listening web server. Most calls go through
 * callApi, while handleRequest is called directly where a test needs the raw response, its status
 * or its headers. The tests cover sessions, text message codes, path coverage, simulated faults
 * and uploads. They share server state, so a reset runs before each one, and within a test the
 * order of calls matters because later expectations build on earlier changes.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { areas } from './areas.ts'
import type { Fault } from './faults.ts'
import { handleRequest, isLocalServerPath } from './handleRequest.ts'
import { createSession } from './sessions.ts'
import { callApi, logIn } from './testing.ts'

const userInfoPath = '/api/user/userInfo'
beforeEach(() => callApi('/standin/reset'))

test('accepts a token until the user is logged out or the session expires', async () => {
  const token = await logIn('13800000001')
  // A second session for the same user shows that signing out ends all of the user's sessions, not
  // just one.
  const secondToken = await logIn('13800000001')
  expect((await callApi(userInfoPath, {}, token)).data).toMatchObject({ id: 101, pay_password: 1 })
  expect((await callApi(userInfoPath, {}, token)).data).not.toHaveProperty('password')
  expect(await callApi(userInfoPath)).toMatchObject({ code: 401, msg: 'token不能为空' })
  expect((await callApi(userInfoPath, {}, 'made-up')).code).toBe(401)
  // A negative duration creates a session that is already over, so the test need not wait.
  expect((await callApi(userInfoPath, {}, createSession(101, { duration: -1 }))).code).toBe(401)
  await callApi('/standin/signout', { id: 101 })
  expect((await callApi(userInfoPath, {}, token)).code).toBe(401)
  expect((await callApi(userInfoPath, {}, secondToken)).code).toBe(401)
})

test('sets a password only after the code from the text message was confirmed, and accepts the code only once', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  const mobile = '13900000009'
  const register = (code: string) => callApi('/api/user/register', { phone: mobile, password: 'abc123', code })
  await callApi('/api/user/sendSms', { mobile })
  const { code } = (await callApi('/standin/sms', { mobile })).data
  // The code is correct here, so the refusal can only come from the missing confirmation step.
  expect((await register(code)).msg).toBe('请先验证手机号')
  expect((await callApi('/api/user/code_test', { phone: mobile, code: '0' })).code).toBe(0)
  expect((await callApi('/api/user/code_test', { phone: mobile, code })).code).toBe(1)
  expect((await register(code)).code).toBe(1)
  expect((await callApi(userInfoPath, {}, await logIn(mobile, 'abc123'))).data.mobile).toBe(mobile)
  // Registration has used up the code, so it cannot set another password.
  expect((await callApi('/api/user/forget_password', { mobile, password: 'abc124', code })).code).toBe(0)
})

// A path outside the local server's folders would be passed on to Vite, and its handler would
// never be called.
test('handles the URLs of all web pages that the areas provide', () => {
  const webPagePaths = areas.flatMap(({ byPath = {} }) => Object.keys(byPath))
  expect(webPagePaths.filter((path) => !isLocalServerPath(path))).toEqual([])
})

test('simulates the fault that is set for a path, and logs all requests', async () => {
  const token = await logIn('13800000001')
  const newsPath = '/api/index/getNewsList'
  // The wildcard stands for the index part of newsPath. It doesn't match userInfoPath, which must
  // keep working while news is damaged.
  const replaceFault = (effects: Omit<Fault, 'path'>) =>
    callApi('/standin/switch', { path: '/api/*/getNewsList', ...effects })
  await replaceFault({ refuse: '累了' })
  expect(await callApi(newsPath, { type: 3 })).toMatchObject({ code: 0, msg: '累了' })
  await replaceFault({ drop: true })
  // The fault sets no `times`, so the lost answer is Response.error(), whose type is 'error',
  // rather than incomplete JSON.
  expect((await handleRequest(new Request(`http://localhost${newsPath}`))).type).toBe('error')
  await replaceFault({ damage: ['text'] })
  expect((await callApi(newsPath, { type: 3 })).data[0]).toMatchObject({
    id: '很多',
    title: expect.stringContaining('新米'),
  })
  await replaceFault({ damage: ['missing'], fields: ['title'] })
  // The damage may remove the title or set it to null; `?? undefined` accepts both.
  expect((await callApi(newsPath, { type: 3 })).data[0].title ?? undefined).toBeUndefined()
  expect((await callApi(userInfoPath, {}, token)).code).toBe(1)
  await replaceFault({})
  expect((await callApi(newsPath, { type: 3 })).data[0].title).toContain('新米')

  const receivedRequests = (await callApi('/standin/log')).data
  // Control requests aren't logged, so fetching the log doesn't add an entry after the last news
  // request.
  expect(receivedRequests.at(-1)).toMatchObject({ path: newsPath, fields: { type: 3 }, code: 1 })
})

test('stores no files that can contain scripts, and never replaces a stored file', async () => {
  const { token } = (await callApi('/api/user/QiniuGetToken', {}, await logIn('13800000001'))).data
  const upload = async (key: string, type: string, uploadToken = token) => {
    const body = new FormData()
    body.append('token', uploadToken)
    body.append('key', key)
    // The content is a script in every upload, so only the declared type, the key and the token
    // decide the outcome.
    body.append('file', new Blob(['<script>alert(1)</script>'], { type }))
    return (await handleRequest(new Request('http://localhost/upload', { method: 'POST', body }))).status
  }
  expect(await upload('a/b.png', 'image/png', 'made-up')).toBe(401)
  for (const type of ['text/html', 'image/svg+xml', 'application/xhtml+xml', '']) {
    expect(await upload('page', type)).toBe(400)
  }
  // A key with .. could point outside the folder for stored files.
  expect(await upload('../a', 'image/png')).toBe(400)
  expect(await upload('a/b.png', 'image/png')).toBe(200)
  // The same key that succeeded one line earlier is refused, because the file now exists.
  expect(await upload('a/b.png', 'image/png')).toBe(400)
  // Files are looked up by pathname alone, so the query doesn't prevent a/b.png from being found.
  const response = await handleRequest(new Request('http://localhost/img/a/b.png?x-oddddss-process=image/quality,q_80'))
  expect(response.headers.get('content-type')).toBe('image/png')
  // Without nosniff, a browser might guess from the content that this "picture" is HTML.
  expect(response.headers.get('x-content-type-options')).toBe('nosniff')
})
