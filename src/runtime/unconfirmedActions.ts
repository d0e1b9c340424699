import { NoResponseError } from '@/common/errors'
import { pendingOverlays } from '@/common/overlays'
import { storage } from '@/common/storage'
import { $on } from './events'
import { persist } from './persist'
import { stack, createPageCheck, getTopPage } from './stack'

/**
 * A payment or another action that may have already succeeded, so the app asks the user before repeating it.
 *
 * An action is unconfirmed from the moment before it's sent until the user has left its page. If the phone closes the
 * app in between, the restored page still offers the action. If the server hasn't responded, the action stays
 * unconfirmed until it succeeds at another attempt.
 */
export interface UnconfirmedAction {
  /** Id of the user who started the action. */
  user: unknown
  /** Hash of the action. It stays the same when the user repeats the action. */
  what: string
  /** Time at which the action started, in ms. */
  begun: number
  /** How long the app was in the background before its pages were restored, in ms. */
  away?: number
  /**
   * Whether the server hasn't responded. The app then doesn't know whether the action has succeeded, but the user can
   * find out.
   */
  lost?: boolean
  /**
   * Whether the action has succeeded. Its page may still offer the action, for example because the server hasn't
   * registered the user's WeChat payment yet.
   */
  done?: boolean
  /**
   * For payments, the id of the page where the payment started. As long as this page is open, the user may be able to
   * pay again there.
   */
  page?: string
}

declare module '@/common/storage' {
  interface Stored {
    unsure: UnconfirmedAction[]
  }
}

const minute = 60_000
/**
 * After 20 hours, the app no longer asks the user before repeating an action. This covers the night, but not a whole
 * day. Otherwise, people who buy the same thing every day would be asked about yesterday's payment.
 */
const maxAge = 20 * 60 * minute
const maxAgeOnOtherPages = 10 * minute

/** Whether an action started in the last ten minutes, not counting the time in the background before a restart. */
export const isRecentAction = ({ begun: startTime, away: timeInBackground = 0 }: UnconfirmedAction) =>
  Date.now() - startTime - timeInBackground < maxAgeOnOtherPages

/**
 * Returns whether the app must ask the user before repeating an action:
 *
 * - An action without a response needs confirmation for 20 hours, because not even the app knows whether the
 *   action has succeeded.
 * - On the page where a payment started, the same payment also needs confirmation for 20 hours, because the
 *   user may pay again by mistake.
 * - Any other action only needs confirmation for ten minutes. After that, users know whether they have paid.
 *   If they buy the same thing again from a new page, they want a second one.
 */
function needsConfirmationToRepeat(action: UnconfirmedAction) {
  const { begun: startTime, lost: gotNoResponse, page } = action
  const isOnPaymentPage = page && page === getTopPage()?.id
  if (gotNoResponse || isOnPaymentPage) return Date.now() - startTime < maxAge
  return isRecentAction(action)
}

function readUnconfirmedActions() {
  const actions = storage.get('unsure') ?? []
  return actions.filter(({ begun: startTime }) => Date.now() - startTime < maxAge)
}
const saveUnconfirmedActions = (actions: UnconfirmedAction[]) => storage.set('unsure', actions)
/** Whether two entries are attempts at the same action by the same user. `what` is a hash of the action. */
const isSameAction = (a: UnconfirmedAction, b: UnconfirmedAction) => a.user === b.user && a.what === b.what

/** Returns the user's actions that the app must not repeat without asking. */
export function getUnconfirmedActions(user: unknown) {
  return readUnconfirmedActions().filter((action) => action.user === user && needsConfirmationToRepeat(action))
}

export function removeUnconfirmedAction(action: UnconfirmedAction) {
  const otherActions = readUnconfirmedActions().filter((other) => !isSameAction(action, other))
  saveUnconfirmedActions(otherActions)
}

/**
 * Saves an action as unconfirmed. Returns a function that undoes this if the action fails. If the user has tried the
 * same action before, the new entry replaces the earlier one, and undoing restores it.
 */
export function addUnconfirmedAction<Action extends UnconfirmedAction>(action: Action) {
  const replacedEntries = readUnconfirmedActions().filter((other) => isSameAction(action, other))
  removeUnconfirmedAction(action)
  saveUnconfirmedActions([...readUnconfirmedActions(), action])
  const isThisEntry = (other: UnconfirmedAction) => isSameAction(action, other) && action.begun === other.begun
  return function undo() {
    // Replace this entry with the earlier one. If another attempt has succeeded meanwhile, this entry no longer exists,
    // and nothing is restored.
    const actions = readUnconfirmedActions().flatMap((other) => (isThisEntry(other) ? replacedEntries : [other]))
    saveUnconfirmedActions(actions)
  }
}

/** Actions that have just succeeded. `isStillHere` returns whether the user is still on the page of the action. */
const recentlyDone = new Set<{ action: UnconfirmedAction; isStillHere: () => boolean }>()

/**
 * Marks an action as successful, so that the user can repeat it without being asked.
 *
 * For some seconds, `recentlyDone` still contains the action. If the phone closes the app before the user has left the
 * page, the restored page offers the action again, and the app must ask before repeating it.
 */
function markActionDone(action: UnconfirmedAction, isStillHere: () => boolean) {
  removeUnconfirmedAction(action)
  const doneAction = { action: { ...action, done: true }, isStillHere }
  recentlyDone.add(doneAction)
  const timer = setInterval(() => {
    // Keep the action while the page shows a success message that the user has to close, or while the next page is
    // loading.
    if (isStillHere() && (pendingOverlays.value || stack.pendingNavigations)) return
    clearInterval(timer)
    recentlyDone.delete(doneAction)
  }, 5000)
}

// If the code of the success page fails to load, the user stays on the page that offers the action. So ask the user
// before repeating it.
$on('codeLoadFailed', () => {
  for (const { action, isStillHere } of recentlyDone) {
    if (isStillHere()) addUnconfirmedAction(action)
  }
})

// Save the actions together with the open pages, and restore both together. This includes actions that have just
// succeeded, because their restored pages offer them again.
persist(
  {
    get all() {
      const offeredActions = [...recentlyDone].filter(({ isStillHere }) => isStillHere()).map(({ action }) => action)
      return [...offeredActions, ...readUnconfirmedActions()]
    },
    set all(savedActions: UnconfirmedAction[]) {
      // Don't count the time in the background. After half an hour in WeChat, the user may have only just paid there.
      const timeAway = Date.now() - (storage.get('hidden') ?? Date.now())
      for (const action of savedActions) addUnconfirmedAction({ ...action, away: (action.away ?? 0) + timeAway })
    },
  },
  'unsure',
)

/**
 * Sends an action that must not happen twice by mistake, such as a payment. Until its result is known, the app asks the
 * user before repeating the action.
 *
 * `getCode` returns the reply's `code`: 1 for success, 0 for a refusal. With any other code, the action has succeeded,
 * but the user has to do something else, which the page explains.
 */
export async function sendAndTrackAction<Reply>(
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
    const isRefused = !code
    if (isRefused) undo()
    else if (code === 1) markActionDone(action, isStillHere)
    else removeUnconfirmedAction(action)
    return reply
  } catch (error) {
    if (error instanceof NoResponseError) {
      // Save the action again, because another attempt may have succeeded meanwhile and removed it.
      addUnconfirmedAction(sentAction)
    } else {
      // The request wasn't sent, or the page couldn't handle the reply.
      undo()
    }
    throw error
  }
}
