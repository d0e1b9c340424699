import { toast } from './feedback'

/** Something that was waited for doesn't come, and the user knows; whoever waits just stops. */
export class NoAnswer extends Error {
  override name = 'NoAnswer'
}

/** The user would rather look whether it is done already than do it again. */
export class LooksFirst extends NoAnswer {}

/** The server gave no answer: no network, time-out, or something that is no reply. Nobody has told the user yet. */
export class Unanswered extends NoAnswer {}

/** For whoever catches a missing answer and has nothing on the screen that says so. */
export function tellNoAnswer(error: unknown, words = '网络不太好，请稍后再试') {
  if (error instanceof Unanswered) toast(words)
}
