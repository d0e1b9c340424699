import { settings } from './settings'

/**
 * Adds a timeout to a promise. The returned promise rejects if `promise` takes longer than `milliseconds`. Requests
 * need this timeout, because the phone's own HTTP client ignores abort signals and timeouts.
 */
export function withTimeout<T>(promise: Promise<T>, milliseconds: number = settings.requestTimeout): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The request timed out.')), milliseconds)
  })
  return Promise.race([promise, timeout]).finally(() => clearTimeout(timer))
}
