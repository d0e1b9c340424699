import type { Fields } from './area.ts'
import { handleRequest } from './handleRequest.ts'

/** Sends a request to the local server in the same way as the app: `await callApi('/api/user/userInfo', {}, token)`. */
export async function callApi(path: string, fields: Record<string, unknown> = {}, token = '') {
  const request = new Request(`http://localhost${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', token },
    body: JSON.stringify({ ...fields, token }),
  })
  const response = await handleRequest(request)
  return (await response.json()) as { code: number; msg: Fields; data: Fields }
}

/** Logs a user in and returns the login token. */
export async function logIn(mobile: string, password = 'qinghe123'): Promise<string> {
  const reply = await callApi('/api/user/login', { mobile, password })
  return reply.data.token
}
