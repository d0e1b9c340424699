import type { Fields } from './area.ts'
import { handle } from './handle.ts'

/** What the app would get: `await call('/api/user/userInfo', {}, token)`. */
export async function callApi(path: string, fields: Record<string, unknown> = {}, token = '') {
  const request = new Request(`http://localhost${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', token },
    body: JSON.stringify({ ...fields, token }),
  })
  return (await (await handle(request)).json()) as { code: number; msg: Fields; data: Fields }
}

export async function logIn(mobile: string, password = 'qinghe123'): Promise<string> {
  return (await callApi('/api/user/login', { mobile, password })).data.token
}
