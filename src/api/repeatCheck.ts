import { RepeatDeclinedError, AbortedError } from '@/common/errors'
import { askYesNo } from '@/common/feedback'
import { hashText } from '@/common/hashText'
import { storage } from '@/common/storage'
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
 * Requests that are still waiting for a response. If the user repeats such a request on the same page, the app doesn't
 * ask for confirmation.
 */
const pendingRequests = new Set<PendingRequest>()

/** Whether to leave a field out of the hash that tells whether the user is repeating an earlier request. */
function isIgnoredInRequestHash(path: string, name: string, value: unknown) {
  // The hash is saved on the phone, and a password could be guessed from it.
  const isPassword = /pass|pwd/i.test(name)
  // The user gets a new SMS code for each attempt.
  const isSmsCode = name === 'code' && /^\d{4,6}$/.test(String(value))
  // `getHead` makes the user a group leader until `end_time`, which is one month after the tap in seconds.
  const isGroupLeaderTermEnd = name === 'end_time' && path === '/api/user/getHead'
  // If the phone determines the address, it can vary at the same place. In most requests, however, the user enters
  // `address`.
  const isPhoneLocation = name === 'get_address' || (name === 'address' && path === '/api/niu/touwei')
  return isPassword || isSmsCode || isGroupLeaderTermEnd || isPhoneLocation
}

/** Returns a hash that identifies a request. It's the same each time the user repeats the action. */
function hashRequest(path: string, params: Params) {
  const relevantParams = JSON.stringify(params, (name, value) =>
    isIgnoredInRequestHash(path, name, value) ? undefined : value,
  )
  return hashText(path + relevantParams)
}

/**
 * Creates the text of a dialog that asks whether to resend a request. The title contains the time of the earlier
 * request, because the user may want to do the same thing again hours later.
 */
function createResendDialogText({ begun: startTimeInMs }: UnconfirmedAction) {
  const startTime = formatRelativeDate(startTimeInMs / 1000)
  return {
    title: `${startTime} 的操作可能已成功`,
    content: '请先确认结果，以免重复提交。',
    confirmText: '再次提交',
    cancelText: '去查看',
  }
}

/**
 * Sends a request. If the user has sent the same request before and it may have succeeded, first asks whether to resend
 * it. Throws a `RepeatDeclinedError` if the user wants to check the result of the earlier request instead.
 */
export async function sendAfterConfirmingRepeat<Response>(
  path: string,
  params: Params,
  send: () => Promise<Response>,
  getCode: (response: Response) => number,
): Promise<Response> {
  if (!requestRules.needsConfirmationToRepeat(path, params)) return send()

  const hash = hashRequest(path, params)
  // Identify the user by id, because the token changes with each login.
  const action = { user: storage.get('user_id'), what: hash, begun: Date.now() }
  const earlierAction = getUnconfirmedActions(action.user).find(({ what }) => what === hash)
  const isPendingHere = [...pendingRequests].some((request) => request.hash === hash && request.isStillHere())
  if (earlierAction && !isPendingHere) {
    const shouldRepeat = await askYesNo(createResendDialogText(earlierAction))
    if (shouldRepeat === false) throw new RepeatDeclinedError(path)
    // `undefined` means that the user has closed the dialog without answering.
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
