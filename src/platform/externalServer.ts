import { NoResponseError } from '@/api'
import { parseJson } from '@/common/coerce'
import { settings } from '@/common/settings'
import { withTimeout } from '@/common/withTimeout'

/**
 * Sends a request to another company's server, without the user's login token. If the request fails, the error message
 * only contains the request's path, so that no keys or account names end up in a log.
 */
export async function postToExternalServer<Data extends object>(
  host: string,
  path: string,
  body: object,
  headers = {},
) {
  const baseUrl = /^https?:/.test(host) ? host : `https://${host}`
  try {
    const response = await withTimeout(
      fetch(baseUrl + path, {
        method: 'POST',
        signal: AbortSignal.timeout(settings.requestTimeout),
        headers: { 'content-type': 'application/json', ...headers },
        body: JSON.stringify(body),
      }),
    )
    if (response.ok) return parseJson<Data>(await withTimeout(response.text()))
  } catch {
    // Failed requests and responses with an error status both end with the error below.
  }
  throw new NoResponseError(path)
}
