import { settings } from './settings'

/**
 * Adds a timeout to a promise. The returned promise rejects if the result takes longer than `settings.requestTimeout`.
 * Requests need this timeout, because the phone's own HTTP client ignores abort signals and timeouts.
 */
export function withTimeout<T>(promise: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The request timed out.')), settings.requestTimeout)
  })
  return Promise.race([promise, timeout]).finally(() => clearTimeout(timer))
}
