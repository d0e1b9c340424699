import { settings } from './settings'

/**
 * Returns a promise with the same result, which rejects if the result takes longer than `settings.requestTimeout`.
 * Requests need this, because the phone's own HTTP client ignores abort signals and timeouts.
 */
export function withTimeout<T>(promise: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The request timed out.')), settings.requestTimeout)
  })
  return Promise.race([promise, timeout]).finally(() => clearTimeout(timer))
}
