import { decide } from '@/common/feedback'
import { LooksFirst, NoAnswer } from '@/common/noAnswer'
import { storage } from '@/common/storage'
import { fingerprint } from '@/common/fingerprint'
import { when } from '@/common/time'
import { stillHere } from '@/runtime/stack'
import { inDoubt, unsureOf, type Unsure } from '@/runtime/unsure'
import type { Params } from './request'
import { care } from './care'

/** Deeds that wait for their answer, and whether their user is still where he sent them: there a second tap asks nothing. */
const underWay = new Set<{ what: string; here: () => boolean }>()

/**
 * Passwords are soon found from a fingerprint. Without them, without the code by SMS and the end of a group leader's month,
 * which are others each time, and however the phone calls the place this time, a deed is still the same. Elsewhere an
 * `address` is what somebody has typed.
 */
const isLeftOut = (path: string, name: string, value: unknown) =>
  /pass|pwd/i.test(name) ||
  (name === 'code' && /^\d{4,6}$/.test(String(value))) ||
  name === 'get_address' ||
  (name === 'address' && path === '/api/niu/touwei') ||
  (name === 'end_time' && path === '/api/user/getHead')

const fingerprintOf = (path: string, params: Params) =>
  fingerprint(path + JSON.stringify(params, (name, value) => (isLeftOut(path, name, value) ? undefined : value)))

/** Named by its time: what was done this morning isn't what is to be done now. */
const questionAbout = ({ begun }: Unsure) => ({
  title: `${when(begun / 1000)} 那次可能已经办好了`,
  content: '先看看再决定，免得办两次。',
  confirm: '再办一次',
  cancel: '先看看',
})

/** Sends a request. A deed that may be done already is sent again, with the same values, only when the user says so. */
export async function sureAgain<Sent>(
  path: string,
  params: Params,
  send: () => Promise<Sent>,
  codeOf: (answer: Sent) => number,
): Promise<Sent> {
  if (!care.isDeed(path)) return send()
  // Whoever has signed in again since has another token.
  const deed = { user: storage.get('user_id'), what: fingerprintOf(path, params), begun: Date.now() }
  const doubt = unsureOf(deed.user).find(({ what }) => what === deed.what)
  const waits = [...underWay].some(({ what, here }) => what === deed.what && here())
  if (doubt && !waits) {
    const again = await decide(questionAbout(doubt))
    if (!again) throw again === false ? new LooksFirst(path) : new NoAnswer(path)
  }
  const sent = { what: deed.what, here: stillHere() }
  underWay.add(sent)
  try {
    return await inDoubt(deed, send, codeOf)
  } finally {
    underWay.delete(sent)
  }
}
