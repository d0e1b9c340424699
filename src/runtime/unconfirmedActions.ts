import { pendingOverlays } from '@/common/overlays'
import { NoResponseError } from '@/common/errors'
import { storage } from '@/common/storage'
import { $on } from './events'
import { persist } from './persist'
import { stack, createPageCheck, getTopPage } from './stack'

/**
 * What may be paid or done already. Its user is asked before he does the same again, however the app is opened later, and
 * whoever has used it meanwhile.
 *
 * It is unsure from before it is sent until its page has gone on: the phone may close the app in between, and brings that page
 * back as if nothing had been done. After a lost answer only success ends the doubt.
 */
export interface UnconfirmedAction {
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
    unsure: UnconfirmedAction[]
  }
}

const minute = 60_000
const maxAge = 12 * 60 * minute
/** Whoever was in WeChat knows for some minutes whether he paid, and then buys the same anew, on a page that he opens for it. */
const isFresh = ({ begun, away = 0, lost, page }: UnconfirmedAction) =>
  Date.now() - begun < (lost || (page && page === getTopPage()?.id) ? maxAge : 10 * minute + away)

const readActions = () => (storage.get('unsure') ?? []).filter(({ begun }) => Date.now() - begun < maxAge)
const saveActions = (unsure: UnconfirmedAction[]) => storage.set('unsure', unsure)
const isSameAction = (one: UnconfirmedAction, other: UnconfirmedAction) =>
  one.user === other.user && one.what === other.what

export const getUnconfirmedActions = (user: unknown) => readActions().filter((one) => one.user === user && isFresh(one))

export const removeUnconfirmedAction = (one: UnconfirmedAction) =>
  saveActions(readActions().filter((other) => !isSameAction(one, other)))

/**
 * Of each the latest counts. Gives back what undoes it, since nothing has come of this one: what was unsure before is so again,
 * unless the same has succeeded meanwhile.
 */
export function addUnconfirmedAction<One extends UnconfirmedAction>(one: One) {
  const before = readActions().filter((other) => isSameAction(one, other))
  removeUnconfirmedAction(one)
  saveActions([...readActions(), one])
  const isThis = (other: UnconfirmedAction) => isSameAction(one, other) && one.begun === other.begun
  return () => saveActions(readActions().flatMap((other) => (isThis(other) ? before : [other])))
}

/** What has just succeeded, with what says whether its page still stands there. */
const recentlyDone = new Set<{ one: UnconfirmedAction; here: () => boolean }>()

/**
 * It has succeeded, and the running app forgets it at once. The record of the pages still names it for some seconds, while its
 * page stands there: should the phone close the app now, that page comes back as if nothing had been done.
 */
export function markActionDone(one: UnconfirmedAction, here: () => boolean) {
  removeUnconfirmedAction(one)
  const done = { one: { ...one, done: true }, here }
  recentlyDone.add(done)
  const timer = setInterval(() => {
    // Some pages first want a tap on what they tell, and the next one may take its time.
    if (here() && (pendingOverlays.value || stack.pendingNavigations)) return
    clearInterval(timer)
    recentlyDone.delete(done)
  }, 5000)
}

// The page that was to say so doesn't come, and the one that stands there still offers to do it.
$on('codeLoadFailed', () => {
  for (const { one, here } of recentlyDone) if (here()) addUnconfirmedAction(one)
})

/** Goes with the pages, since what the phone keeps besides may be newer than they are. */
persist(
  {
    get all() {
      return [...[...recentlyDone].flatMap(({ one, here }) => (here() ? one : [])), ...readActions()]
    },
    set all(left: UnconfirmedAction[]) {
      // Whoever comes back after half an hour in WeChat has only just paid there.
      const away = Date.now() - (storage.get('hidden') ?? Date.now())
      for (const one of left) addUnconfirmedAction({ ...one, away: (one.away ?? 0) + away })
    },
  },
  'unsure',
)

/**
 * Sends what would do harm if it happened twice, and keeps account of it. The `code` of the answer tells how it went: 1 is
 * success, 0 a refusal, and some deeds succeed with one of their own, after which their page says what is left to do.
 */
export async function sendAndTrack<Answer>(
  one: UnconfirmedAction,
  send: () => Promise<Answer>,
  codeOf: (answer: Answer) => number,
) {
  const isStillHere = createPageCheck()
  const sent = { ...one, lost: true }
  const undo = addUnconfirmedAction(sent)
  try {
    const answer = await send()
    const code = codeOf(answer)
    if (code === 1) markActionDone(one, isStillHere)
    else if (code) removeUnconfirmedAction(one)
    else undo()
    return answer
  } catch (error) {
    // A second one may have been answered meanwhile.
    if (error instanceof NoResponseError) addUnconfirmedAction(sent)
    // It wasn't sent, or has come back as something that broke the page.
    else undo()
    throw error
  }
}
