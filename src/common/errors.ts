import { toast } from './feedback'

/** Something that was waited for doesn't come, and the user knows; whoever waits just stops. */
export class AbortedError extends Error {
  override name = 'AbortedError'
}

/** The user would rather look whether it is done already than do it again. */
export class RepeatDeclinedError extends AbortedError {}

/** The server gave no answer: no network, time-out, or something that is no reply. Nobody has told the user yet. */
export class NoResponseError extends AbortedError {}

/** For whoever catches a missing answer and has nothing on the screen that says so. */
export function toastNoResponse(error: unknown, words = '网络不太好，请稍后再试') {
  if (error instanceof NoResponseError) toast(words)
}
