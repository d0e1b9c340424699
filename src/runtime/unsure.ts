import { asking } from '@/common/layers'
import { Unanswered } from '@/common/noAnswer'
import { storage } from '@/common/storage'
import { $on } from './events'
import { lasting } from './lasting'
import { stack, stillHere, topPage } from './stack'

/**
 * What may be paid or done already. Its user is asked before he does the same again, however the app is opened later, and
 * whoever has used it meanwhile.
 *
 * It is unsure from before it is sent until its page has gone on: the phone may close the app in between, and brings that page
 * back as if nothing had been done. After a lost answer only success ends the doubt.
 */
export interface Unsure {
  /** Whose it is. */
  user: unknown
  /** Tells it again. */
  what: string
  begun: number
  /** For how long the app was in the back before its pages came back. */
  away?: number
  /** Nobody knows whether it is done until its user has looked it up, maybe once there is a network again. */
  lost?: boolean
  /** It has succeeded, but its page may still look as if it hadn't. */
  done?: boolean
  /** Where a payment was begun: as long as that page stands, it may still offer what is paid. */
  page?: string
}

declare module '@/common/storage' {
  interface Stored {
    unsure: Unsure[]
  }
}

const minute = 60_000
const longest = 12 * 60 * minute
/** Whoever was in WeChat knows for some minutes whether he paid, and then buys the same anew, on a page that he opens for it. */
const isFresh = ({ begun, away = 0, lost, page }: Unsure) =>
  Date.now() - begun < (lost || (page && page === topPage()?.id) ? longest : 10 * minute + away)

const all = () => (storage.get('unsure') ?? []).filter(({ begun }) => Date.now() - begun < longest)
const keep = (unsure: Unsure[]) => storage.set('unsure', unsure)
const isSame = (one: Unsure, other: Unsure) => one.user === other.user && one.what === other.what

export const unsureOf = (user: unknown) => all().filter((one) => one.user === user && isFresh(one))

export const forget = (one: Unsure) => keep(all().filter((other) => !isSame(one, other)))

/**
 * Of each the latest counts. Gives back what undoes it, since nothing has come of this one: what was unsure before is so again,
 * unless the same has succeeded meanwhile.
 */
export function noteUnsure<One extends Unsure>(one: One) {
  const before = all().filter((other) => isSame(one, other))
  forget(one)
  keep([...all(), one])
  const isThis = (other: Unsure) => isSame(one, other) && one.begun === other.begun
  return () => keep(all().flatMap((other) => (isThis(other) ? before : [other])))
}

/** What has just succeeded, with what says whether its page still stands there. */
const justDone = new Set<{ one: Unsure; here: () => boolean }>()

/**
 * It has succeeded, and the running app forgets it at once. The record of the pages still names it for some seconds, while its
 * page stands there: should the phone close the app now, that page comes back as if nothing had been done.
 */
export function noteDone(one: Unsure, here: () => boolean) {
  forget(one)
  const done = { one: { ...one, done: true }, here }
  justDone.add(done)
  const timer = setInterval(() => {
    // Some pages first want a tap on what they tell, and the next one may take its time.
    if (here() && (asking.value || stack.turning)) return
    clearInterval(timer)
    justDone.delete(done)
  }, 5000)
}

// The page that was to say so doesn't come, and the one that stands there still offers to do it.
$on('missed', () => {
  for (const { one, here } of justDone) if (here()) noteUnsure(one)
})

/** Goes with the pages, since what the phone keeps besides may be newer than they are. */
lasting(
  {
    get all() {
      return [...[...justDone].flatMap(({ one, here }) => (here() ? one : [])), ...all()]
    },
    set all(left: Unsure[]) {
      // Whoever comes back after half an hour in WeChat has only just paid there.
      const away = Date.now() - (storage.get('hidden') ?? Date.now())
      for (const one of left) noteUnsure({ ...one, away: (one.away ?? 0) + away })
    },
  },
  'unsure',
)

/**
 * Sends what would do harm if it happened twice, and keeps account of it. The `code` of the answer tells how it went: 1 is
 * success, 0 a refusal, and some deeds succeed with one of their own, after which their page says what is left to do.
 */
export async function inDoubt<Answer>(one: Unsure, send: () => Promise<Answer>, codeOf: (answer: Answer) => number) {
  const here = stillHere()
  const sent = { ...one, lost: true }
  const undo = noteUnsure(sent)
  try {
    const answer = await send()
    const code = codeOf(answer)
    if (code === 1) noteDone(one, here)
    else if (code) forget(one)
    else undo()
    return answer
  } catch (error) {
    // A second one may have been answered meanwhile.
    if (error instanceof Unanswered) noteUnsure(sent)
    // It wasn't sent, or has come back as something that broke the page.
    else undo()
    throw error
  }
}
