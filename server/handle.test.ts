/*
 * Tests the server from the outside, by sending requests through `callApi` or straight to `handle`
 * and checking the replies. The tests cover sessions, text message codes, routing, simulated
 * faults and uploads. Paths under `/standin/` control the server itself: they reset it, sign users
 * out, and reveal sent codes and logged requests. In API replies, `code` is 1 for success, 0 for a
 * refusal and 401 for a missing or invalid token.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { areas } from './areas.ts'
import { handle, serves } from './handle.ts'
import { createSession } from './sessions.ts'
import { callApi, logIn } from './testing.ts'

const me = '/api/user/userInfo'
// Returning the promise makes Vitest wait for the reset before it starts the test.
beforeEach(() => callApi('/standin/reset'))

test('a token is good until it is signed out or has expired', async () => {
  const token = await logIn('13800000001')
  // A second session of the same user, to show below that signing out by user ID ends both.
  const second = await logIn('13800000001')
  expect((await callApi(me, {}, token)).data).toMatchObject({ id: 101, pay_password: 1 })
  expect((await callApi(me, {}, token)).data).not.toHaveProperty('password')
  expect(await callApi(me)).toMatchObject({ code: 401, msg: 'token不能为空' })
  expect((await callApi(me, {}, 'made-up')).code).toBe(401)
  // A negative lifetime creates a session that has already expired.
  expect((await callApi(me, {}, createSession(101, -1))).code).toBe(401)
  await callApi('/standin/signout', { id: 101 })
  expect((await callApi(me, {}, token)).code).toBe(401)
  expect((await callApi(me, {}, second)).code).toBe(401)
})

test('a password is set only with the code that the phone got, and once', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  const mobile = '13900000009'
  const register = (code: string) => callApi('/api/user/register', { phone: mobile, password: 'abc123', code })
  await callApi('/api/user/sendSms', { mobile })
  const { code } = (await callApi('/standin/sms', { mobile })).data
  // Even the right code is refused until `code_test` has confirmed it.
  expect((await register(code)).msg).toBe('请先验证手机号')
  expect((await callApi('/api/user/code_test', { phone: mobile, code: '0' })).code).toBe(0)
  expect((await callApi('/api/user/code_test', { phone: mobile, code })).code).toBe(1)
  expect((await register(code)).code).toBe(1)
  expect((await callApi(me, {}, await logIn(mobile, 'abc123'))).data.mobile).toBe(mobile)
  // Registration has used up the code, so it can't also change the password.
  expect((await callApi('/api/user/forget_password', { mobile, password: 'abc124', code })).code).toBe(0)
})

test('web pages that an area answers are asked for here', () => {
  // Comparing the leftover paths with an empty list makes a failure show which ones aren't served.
  expect(areas.flatMap(({ byPath = {} }) => Object.keys(byPath)).filter((path) => !serves(path))).toEqual([])
})

test('calls go wrong as the switches say', async () => {
  const token = await logIn('13800000001')
  const news = '/api/index/getNewsList'
  // Each call replaces the previous fault for this path, so effects don't add up.
  const turn = (effects: object) => callApi('/standin/switch', { path: '/api/*/getNewsList', ...effects })
  await turn({ refuse: '累了' })
  expect(await callApi(news, { type: 3 })).toMatchObject({ code: 0, msg: '累了' })
  await turn({ drop: true })
  // Calls `handle` directly, because a dropped response has no JSON to parse.
  expect((await handle(new Request(`http://localhost${news}`))).type).toBe('error')
  await turn({ damage: ['text'] })
  expect((await callApi(news, { type: 3 })).data[0]).toMatchObject({
    id: '很多',
    title: expect.stringContaining('新米'),
  })
  await turn({ damage: ['missing'], fields: ['title'] })
  // 'missing' yields null or undefined depending on the field name. The letters of `title` add up
  // to 546, and 546 % 2 = 0 picks null, which `??` turns into undefined.
  expect((await callApi(news, { type: 3 })).data[0].title ?? undefined).toBeUndefined()
  expect((await callApi(me, {}, token)).code).toBe(1)
  // Without effects, the fault is removed.
  await turn({})
  expect((await callApi(news, { type: 3 })).data[0].title).toContain('新米')

  const log = (await callApi('/standin/log')).data
  expect(log.at(-1)).toMatchObject({ path: news, fields: { type: 3 }, code: 1 })
})

test('nobody stores a page, or somebody else’s file', async () => {
  const { token } = (await callApi('/api/user/QiniuGetToken', {}, await logIn('13800000001'))).data
  // The content is the same script each time, so only the key, type and token decide the result.
  const upload = async (key: string, type: string, credential = token) => {
    const body = new FormData()
    body.append('token', credential)
    body.append('key', key)
    body.append('file', new Blob(['<script>alert(1)</script>'], { type }))
    return (await handle(new Request('http://localhost/upload', { method: 'POST', body }))).status
  }
  expect(await upload('a/b.png', 'image/png', 'made-up')).toBe(401)
  for (const type of ['text/html', 'image/svg+xml', 'application/xhtml+xml', '']) {
    expect(await upload('page', type)).toBe(400)
  }
  // A key must start with a letter, digit, underscore or hyphen.
  expect(await upload('../a', 'image/png')).toBe(400)
  expect(await upload('a/b.png', 'image/png')).toBe(200)
  // The key is taken now, so a second upload can't overwrite the file.
  expect(await upload('a/b.png', 'image/png')).toBe(400)
  // The query isn't part of the key, so this finds `a/b.png`.
  const served = await handle(new Request('http://localhost/img/a/b.png?x-oddddss-process=image/quality,q_80'))
  expect(served.headers.get('content-type')).toBe('image/png')
  expect(served.headers.get('x-content-type-options')).toBe('nosniff')
})
