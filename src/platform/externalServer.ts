import { NoResponseError } from '@/api'
import { parseJson } from '@/common/coerce'
import { withTimeout } from '@/common/withTimeout'
import { settings } from '@/common/settings'

/**
 * Asks a server that isn't the app's own and knows none of its users. Errors name the path alone: keys and accounts
 * that are sent along stand in no log.
 */
export async function postToExternalServer<Answer extends object>(
  host: string,
  path: string,
  body: object,
  headers = {},
) {
  const address = (/^https?:/.test(host) ? host : `https://${host}`) + path
  try {
    const response = await withTimeout(
      fetch(address, {
        method: 'POST',
        signal: AbortSignal.timeout(settings.requestTimeout),
        headers: { 'content-type': 'application/json', ...headers },
        body: JSON.stringify(body),
      }),
    )
    if (response.ok) return parseJson<Answer>(await withTimeout(response.text()))
  } catch {
    // Told below, as an answer that nobody can use.
  }
  throw new NoResponseError(path)
}
