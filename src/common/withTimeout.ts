import { settings } from './settings'

/** Stops waiting after the time that a request may take. The phone's own client heeds no signals and no time-outs. */
export function withTimeout<T>(work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('no answer in time')), settings.requestTimeout)
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}
