import { toast } from './feedback'

/**
 * Ends an action early, for example because an upload has failed. The user already knows the reason, so the caller
 * doesn't need to show an error message.
 */
export class AbortedError extends Error {
  override name = 'AbortedError'
}

/**
 * The app asked whether to send the same request twice, and the user chose to check the result of the first one
 * instead.
 */
export class RepeatDeclinedError extends AbortedError {}

/**
 * The server didn't send a valid reply: the phone is offline, the request timed out, or the reply was unreadable.
 * Unlike with other aborted actions, the user hasn't seen an error message yet.
 */
export class NoResponseError extends AbortedError {}

/** Shows a toast if the error is a `NoResponseError`. For pages that don't show the missing response in another way. */
export function toastNoResponse(error: unknown, message = '网络不太好，请稍后再试') {
  if (error instanceof NoResponseError) toast(message)
}
