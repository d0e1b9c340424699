declare global {
  interface Window {
    /** What the page's head has asked for while the app was on its way, by path and body of the request. */
    early?: Map<string, Promise<Response>>
  }
}

/** Takes the answer that is on its way already, once; else asks. */
export function early(path: string, body: RequestInit['body'], ask: () => Promise<Response>) {
  const key = path + String(body)
  const answer = window.early?.get(key)
  window.early?.delete(key)
  return answer ? answer.catch(ask) : ask()
}
