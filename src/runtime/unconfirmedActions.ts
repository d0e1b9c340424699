import { pendingOverlays } from '@/common/overlays'
import { NoResponseError } from '@/common/errors'
import { storage } from '@/common/storage'
import { $on } from './events'
import { persist } from './persist'
import { stack, createPageCheck, getTopPage } from './stack'

/**
 * A payment or another action that may have succeeded already. The user is asked before repeating it.
 *
 * An action counts as unconfirmed from before it is sent until the user has left its page. If the phone
 * closes the app in between, the restored page looks as if nothing had been done. If there was no response,
 * only a later success confirms it.
 */
export interface UnconfirmedAction {
  /** Id of the user who started the action. */
  user: unknown
  /** Hash that is the same whenever the user repeats the action. */
  what: string
  /** Time at which the action started, in ms. */
  begun: number
  /** How long the app was in the background before its pages were restored, in ms. */
  away?: number
  /** There was no response, so only the user can find out whether the action has succeeded. */
  lost?: boolean
  /** The action has succeeded, but its page may still offer it. */
  done?: boolean
  /** Id of the page on which a payment started. As long as this page is open, it may still offer the payment. */
  page?: string
}

declare module '@/common/storage' {
  interface Stored {
    unsure: UnconfirmedAction[]
  }
}

const minute = 60_000
/** After this time, the user may repeat any action without being asked. */
const maxAge = 12 * 60 * minute
/**
 * After ten minutes, users know whether they have paid. If they open a new page to buy the same
 * thing, they want a second one.
 */
const repeatPurchaseAge = 10 * minute

function needsRepeatConfirmation({ begun, away = 0, lost, page }: UnconfirmedAction) {
  const isOnPaymentPage = page && page === getTopPage()?.id
  const ageLimit = lost || isOnPaymentPage ? maxAge : repeatPurchaseAge + away
  return Date.now() - begun < ageLimit
}

const readUnconfirmedActions = () => (storage.get('unsure') ?? []).filter(({ begun }) => Date.now() - begun < maxAge)
const saveUnconfirmedActions = (actions: UnconfirmedAction[]) => storage.set('unsure', actions)
const isSameAction = (a: UnconfirmedAction, b: UnconfirmedAction) => a.user === b.user && a.what === b.what

/** Returns the actions that a user should only repeat after a confirmation. */
export function getUnconfirmedActions(user: unknown) {
  return readUnconfirmedActions().filter((action) => action.user === user && needsRepeatConfirmation(action))
}

export function removeUnconfirmedAction(action: UnconfirmedAction) {
  const otherActions = readUnconfirmedActions().filter((other) => !isSameAction(action, other))
  saveUnconfirmedActions(otherActions)
}

/**
 * Adds an action, which replaces an earlier entry of the same action. Returns an undo function for an action that
 * hasn't happened after all. It restores the earlier entry, unless the same action has succeeded meanwhile.
 */
export function addUnconfirmedAction<Action extends UnconfirmedAction>(action: Action) {
  const replacedEntries = readUnconfirmedActions().filter((other) => isSameAction(action, other))
  removeUnconfirmedAction(action)
  saveUnconfirmedActions([...readUnconfirmedActions(), action])
  const isThisEntry = (other: UnconfirmedAction) => isSameAction(action, other) && action.begun === other.begun
  return function undo() {
    // If the action has succeeded meanwhile, its entry no longer exists and nothing is restored.
    const actions = readUnconfirmedActions().flatMap((other) => (isThisEntry(other) ? replacedEntries : [other]))
    saveUnconfirmedActions(actions)
  }
}

/**
 * Actions that have just succeeded. Each has a function that tells whether the user is still on the page of the action.
 */
const recentlyDone = new Set<{ action: UnconfirmedAction; isStillHere: () => boolean }>()

/**
 * Marks an action as successful, so that the user can repeat it without being asked. While its page is still
 * open, the saved state of the app keeps the action for some seconds. If the phone closes the app now, the
 * restored page would offer it again.
 */
export function markActionDone(action: UnconfirmedAction, isStillHere: () => boolean) {
  removeUnconfirmedAction(action)
  const doneAction = { action: { ...action, done: true }, isStillHere }
  recentlyDone.add(doneAction)
  const timer = setInterval(() => {
    // Keep waiting while the page shows a success message that the user has to close, or
    // while the next page is loading.
    if (isStillHere() && (pendingOverlays.value || stack.pendingNavigations)) return
    clearInterval(timer)
    recentlyDone.delete(doneAction)
  }, 5000)
}

// If the code of the success page fails to load, the user stays on a page that still offers the action. So
// ask before repeating the action.
$on('codeLoadFailed', () => {
  for (const { action, isStillHere } of recentlyDone) if (isStillHere()) addUnconfirmedAction(action)
})

// Save the actions together with the open pages, so that they match after a restart. An action that has just succeeded
// is no longer in `storage`, but the restored page still offers it.
persist(
  {
    get all() {
      const offeredActions = [...recentlyDone].filter(({ isStillHere }) => isStillHere()).map(({ action }) => action)
      return [...offeredActions, ...readUnconfirmedActions()]
    },
    set all(savedActions: UnconfirmedAction[]) {
      // Don't count the time in the background. A user who returns after half an hour in
      // WeChat has only just paid there.
      const timeAway = Date.now() - (storage.get('hidden') ?? Date.now())
      for (const action of savedActions) addUnconfirmedAction({ ...action, away: (action.away ?? 0) + timeAway })
    },
  },
  'unsure',
)

/**
 * Sends an action that would do harm if it happened twice, and keeps it as unconfirmed until its result is known.
 * `getCode` returns the reply's `code`: 1 for success, 0 for a refusal. With any other code, the action has succeeded
 * and the page tells the user what else to do.
 */
export async function sendAndTrack<Reply>(
  action: UnconfirmedAction,
  send: () => Promise<Reply>,
  getCode: (reply: Reply) => number,
) {
  const isStillHere = createPageCheck()
  const sentAction = { ...action, lost: true }
  const undo = addUnconfirmedAction(sentAction)
  try {
    const reply = await send()
    const code = getCode(reply)
    if (code === 1) markActionDone(action, isStillHere)
    else if (code) removeUnconfirmedAction(action)
    else undo()
    return reply
  } catch (error) {
    // Add the action again, because a second request for the same action may have succeeded and removed it.
    if (error instanceof NoResponseError) addUnconfirmedAction(sentAction)
    // The request wasn't sent, or its reply has caused an error in the page.
    else undo()
    throw error
  }
}
