declare global {
  interface Window {
    /** Responses to the requests that a script in `index.html` sends before the app loads, keyed by path and body. */
    prefetched?: Map<string, Promise<Response>>
  }
}

/**
 * Returns the prefetched response to a request. Calls `fetchResponse` if there is none or if the prefetch has failed.
 * Each prefetched response is used only once.
 */
export function getPrefetchedResponse(
  path: string,
  body: RequestInit['body'],
  fetchResponse: () => Promise<Response>,
): Promise<Response> {
  const key = path + String(body)
  const prefetchedResponse = window.prefetched?.get(key)
  window.prefetched?.delete(key)
  return prefetchedResponse ? prefetchedResponse.catch(fetchResponse) : fetchResponse()
}
