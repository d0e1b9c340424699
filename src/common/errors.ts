import { toast } from './feedback'

/**
 * Thrown to end an action early, for example after a failed upload. The user already knows the reason, so callers don't
 * need to show an error message.
 */
export class AbortedError extends Error {
  override name = 'AbortedError'
}

/**
 * Thrown if the user declines to repeat a request whose result is unknown, and wants to check the result of the first
 * attempt instead.
 */
export class RepeatDeclinedError extends AbortedError {}

/**
 * Thrown if the server doesn't send a valid reply, for example because the phone is offline. Unlike with other aborted
 * actions, the user hasn't seen an error message yet.
 */
export class NoResponseError extends AbortedError {}

/**
 * Shows a toast if the error is a `NoResponseError`. Only needed on pages that don't show such errors by themselves.
 */
export function toastIfNoResponse(error: unknown, message = '网络不太好，请稍后再试') {
  if (error instanceof NoResponseError) toast(message)
}
