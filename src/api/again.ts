import { decide } from '@/common/feedback'
import { LooksFirst, NoAnswer } from '@/common/noAnswer'
import { storage } from '@/common/storage'
import { fingerprint } from '@/common/fingerprint'
import type { Params } from './request'
import { care } from './care'

/**
 * Deeds that have no answer, so that they may be done. Their user is asked before he does the same again, for 12 hours. They
 * are kept as things of the phone, as `unsurePayments` are.
 */
declare module '@/common/storage' {
  interface Stored {
    /** By its sum, which holds the user as well, when each was sent. */
    unsureDeeds: Record<string, number>
  }
}

const longest = 12 * 3_600_000

const unsure = () =>
  Object.fromEntries(Object.entries(storage.get('unsureDeeds') ?? {}).filter(([, sent]) => Date.now() - sent < longest))
const note = (deed: string) => storage.set('unsureDeeds', { ...unsure(), [deed]: Date.now() })
function forget(deed: string) {
  const { [deed]: _, ...others } = unsure()
  storage.set('unsureDeeds', others)
}

/** Deeds that wait for their answer. They are noted above as well, in case the phone closes the app before it comes. */
const underWay = new Set<string>()

/**
 * Passwords are soon found from a sum. Without them, and without the code by SMS, which is another one each time, a deed is
 * still the same.
 */
const isSecret = (name: string, value: unknown) =>
  /pass|pwd/i.test(name) || (name === 'code' && /^\d{4,6}$/.test(String(value)))

const question = {
  title: '刚才没有收到答复',
  content: '可能已经办好了。先看看再决定，免得办两次。',
  confirm: '再办一次',
  cancel: '先看看',
}

/** Sends a request. A deed that got no answer before is sent again, with the same values, only when the user says so. */
export async function sureAgain<Sent>(path: string, params: Params, send: () => Promise<Sent>): Promise<Sent> {
  if (!care.isDeed(path)) return send()
  // Whoever has signed in again since has another token. Some deeds have a `user` of their own.
  const fields = [storage.get('user_id'), params]
  const deed = fingerprint(path + JSON.stringify(fields, (name, value) => (isSecret(name, value) ? undefined : value)))
  if (deed in unsure() && !underWay.has(deed)) {
    const again = await decide(question)
    if (!again) throw again === false ? new LooksFirst(path) : new NoAnswer(path)
  }
  note(deed)
  underWay.add(deed)
  try {
    const answer = await send()
    forget(deed)
    return answer
  } catch (error) {
    // A second one may have been answered meanwhile.
    note(deed)
    throw error
  } finally {
    underWay.delete(deed)
  }
}
