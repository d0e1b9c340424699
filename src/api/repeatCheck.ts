import { askYesNo } from '@/common/feedback'
import { RepeatDeclinedError, AbortedError } from '@/common/errors'
import { storage } from '@/common/storage'
import { hashText } from '@/common/hashText'
import { formatRelativeDate } from '@/common/time'
import { createPageCheck } from '@/runtime/stack'
import { sendAndTrack, getUnconfirmedActions, type UnconfirmedAction } from '@/runtime/unconfirmedActions'
import type { Params } from './request'
import { requestRules } from './requestRules'

/** Deeds that wait for their answer, and whether their user is still where he sent them: there a second tap asks nothing. */
const pendingRequests = new Set<{ what: string; here: () => boolean }>()

/**
 * Passwords are soon found from a fingerprint. Without them, without the code by SMS and the end of a group leader's month,
 * which are others each time, and however the phone calls the place this time, a deed is still the same. Elsewhere an
 * `address` is what somebody has typed.
 */
const isIgnoredField = (path: string, name: string, value: unknown) =>
  /pass|pwd/i.test(name) ||
  (name === 'code' && /^\d{4,6}$/.test(String(value))) ||
  name === 'get_address' ||
  (name === 'address' && path === '/api/niu/touwei') ||
  (name === 'end_time' && path === '/api/user/getHead')

const hashRequest = (path: string, params: Params) =>
  hashText(path + JSON.stringify(params, (name, value) => (isIgnoredField(path, name, value) ? undefined : value)))

/** Named by its time: what was done this morning isn't what is to be done now. */
const createRepeatQuestion = ({ begun }: UnconfirmedAction) => ({
  title: `${formatRelativeDate(begun / 1000)} 那次可能已经办好了`,
  content: '先看看再决定，免得办两次。',
  confirmText: '再办一次',
  cancelText: '先看看',
})

/** Sends a request. A deed that may be done already is sent again, with the same values, only when the user says so. */
export async function sendWithRepeatCheck<Sent>(
  path: string,
  params: Params,
  send: () => Promise<Sent>,
  codeOf: (answer: Sent) => number,
): Promise<Sent> {
  if (!requestRules.needsRepeatConfirmation(path)) return send()
  // Whoever has signed in again since has another token.
  const deed = { user: storage.get('user_id'), what: hashRequest(path, params), begun: Date.now() }
  const doubt = getUnconfirmedActions(deed.user).find(({ what }) => what === deed.what)
  const waits = [...pendingRequests].some(({ what, here }) => what === deed.what && here())
  if (doubt && !waits) {
    const again = await askYesNo(createRepeatQuestion(doubt))
    if (!again) throw again === false ? new RepeatDeclinedError(path) : new AbortedError(path)
  }
  const sent = { what: deed.what, here: createPageCheck() }
  pendingRequests.add(sent)
  try {
    return await sendAndTrack(deed, send, codeOf)
  } finally {
    pendingRequests.delete(sent)
  }
}
