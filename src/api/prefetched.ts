declare global {
  interface Window {
    /** What the page's head has asked for while the app was on its way, by path and body of the request. */
    prefetched?: Map<string, Promise<Response>>
  }
}

/** Takes the answer that is on its way already, once; else asks. */
export function takePrefetched(path: string, body: RequestInit['body'], ask: () => Promise<Response>) {
  const key = path + String(body)
  const answer = window.prefetched?.get(key)
  window.prefetched?.delete(key)
  return answer ? answer.catch(ask) : ask()
}
