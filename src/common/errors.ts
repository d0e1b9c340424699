import { toast } from './feedback'

/**
 * Thrown to end an action early, for example after a failed upload. The user already knows the reason, so callers don't
 * need to show an error message.
 */
export class AbortedError extends Error {
  override name = 'AbortedError'
}

/** Thrown if the user decides not to resend a request that may have succeeded. */
export class RepeatDeclinedError extends AbortedError {}

/**
 * Thrown if the server doesn't send a valid reply, for example because the phone is offline. Unlike with other
 * `AbortedError`s, the user hasn't seen an error message yet.
 */
export class NoResponseError extends AbortedError {}

export const noResponseMessage = '网络不太好，请稍后再试'

/** Shows a toast if the error is a `NoResponseError`. Use this if the page doesn't show such errors in another way. */
export function toastIfNoResponse(error: unknown, message = noResponseMessage) {
  if (error instanceof NoResponseError) toast(message)
}
