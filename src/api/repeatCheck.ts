import { askYesNo } from '@/common/feedback'
import { RepeatDeclinedError, AbortedError } from '@/common/errors'
import { storage } from '@/common/storage'
import { hashText } from '@/common/hashText'
import { formatRelativeDate } from '@/common/time'
import { createPageCheck } from '@/runtime/stack'
import { sendAndTrackAction, getUnconfirmedActions, type UnconfirmedAction } from '@/runtime/unconfirmedActions'
import type { Params } from './request'
import { requestRules } from './requestRules'

interface PendingRequest {
  hash: string
  /** Whether the user is still on the page that sent the request. */
  isStillHere: () => boolean
}

/**
 * Requests that are still waiting for a response. The app doesn't ask before such a request is repeated, as long as the
 * user is still on the page that sent it.
 */
const pendingRequests = new Set<PendingRequest>()

/** Whether to ignore a field when the app checks if the user repeats an earlier request. */
function isExcludedFromHash(path: string, name: string, value: unknown) {
  // The hash is saved on the phone, and a password could be guessed from it.
  const isPassword = /pass|pwd/i.test(name)
  // These fields are different each time, even if the user repeats the same action.
  const isSmsCode = name === 'code' && /^\d{4,6}$/.test(String(value))
  const isGroupLeaderTerm = name === 'end_time' && path === '/api/user/getHead'
  // The phone may report a different address at the same place. In most requests, however, the user enters `address`.
  const isPhoneLocation = name === 'get_address' || (name === 'address' && path === '/api/niu/touwei')
  return isPassword || isSmsCode || isGroupLeaderTerm || isPhoneLocation
}

/** Returns a hash that identifies a request. It's the same each time the user repeats the action. */
function hashRequest(path: string, params: Params) {
  const relevantParams = JSON.stringify(params, (name, value) =>
    isExcludedFromHash(path, name, value) ? undefined : value,
  )
  return hashText(path + relevantParams)
}

/**
 * Creates the text of a dialog that asks whether to send a request again. The title contains the time of the earlier
 * request, because the user may want to do the same thing again hours later.
 */
function createRepeatQuestion({ begun: startTimeInMs }: UnconfirmedAction) {
  const startTime = formatRelativeDate(startTimeInMs / 1000)
  return {
    title: `${startTime} 的操作可能已成功`,
    content: '请先确认结果，以免重复提交。',
    confirmText: '再次提交',
    cancelText: '去查看',
  }
}

/**
 * Sends a request. If an earlier request was the same and may have been successful, first asks the user whether to send
 * it again. Throws a `RepeatDeclinedError` if the user wants to check the result of the earlier request instead.
 */
export async function sendWithRepeatCheck<Response>(
  path: string,
  params: Params,
  send: () => Promise<Response>,
  getCode: (response: Response) => number,
): Promise<Response> {
  if (!requestRules.needsRepeatConfirmation(path)) return send()

  const hash = hashRequest(path, params)
  // Identify the user by id, because the token changes with each login.
  const action = { user: storage.get('user_id'), what: hash, begun: Date.now() }
  const earlierAction = getUnconfirmedActions(action.user).find(({ what }) => what === hash)
  const isPendingHere = [...pendingRequests].some((request) => request.hash === hash && request.isStillHere())
  if (earlierAction && !isPendingHere) {
    const shouldRepeat = await askYesNo(createRepeatQuestion(earlierAction))
    if (shouldRepeat === false) throw new RepeatDeclinedError(path)
    // The user has closed the dialog without an answer.
    if (shouldRepeat === undefined) throw new AbortedError(path)
  }

  const pendingRequest = { hash, isStillHere: createPageCheck() }
  pendingRequests.add(pendingRequest)
  try {
    return await sendAndTrackAction(action, send, getCode)
  } finally {
    pendingRequests.delete(pendingRequest)
  }
}
