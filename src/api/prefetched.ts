declare global {
  interface Window {
    /** Responses to requests that a script in the page's head sends before the app loads, keyed by path and body. */
    prefetched?: Map<string, Promise<Response>>
  }
}

/**
 * Returns the prefetched response to a request, if there is one. Otherwise, or if the prefetch has failed, calls
 * `fetchResponse`. A prefetched response is used only once.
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
