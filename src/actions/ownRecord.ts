import { reactive, watch } from 'vue'
import { api, ask, type Reply } from '@/api'
import { toastDone } from '@/common/feedback'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { fill, note } from '@/runtime/lasting'
import { store } from '@/store'
import { submit, type Submission } from './submit'
import { $getMerchant, $getUserInfo, userKnown } from './user'

/** Sends a change of the user, and reads him anew then, so that all pages show it, also when the answer was lost. */
export const changeUser = <Data, Msg>(call: Promise<Reply<Data, Msg>>) =>
  call.finally(() => void $getUserInfo().catch(() => {}))

/** The same for his merchant, who is named by his number in every change. */
export async function changeMerchant<Data, Msg>(send: (id?: number) => Promise<Reply<Data, Msg>>) {
  await userKnown()
  // Saved is saved, whether or not it can be read anew right away.
  return send(store.merchantInfo.id).finally(() => $getMerchant().catch(() => {}))
}

/**
 * Keeps fields of the user's own merchant, and says how it went. They are read when all that is known of him is there:
 *
 *     const save = () => saveMerchant(() => ({ merchant_address: form.value }), { done: '保存成功', next: back })
 */
export const saveMerchant = (fields: () => Partial<MerchantRecord>, more: Omit<Submission<null, string>, 'call'>) =>
  submit({ ...more, call: () => changeMerchant((id) => api.merchant.MerchantEditor({ id, ...fields() })) })

/**
 * A form that begins with what is known of the user and his merchant. When that comes late, or he signs in only now,
 * what was typed meanwhile stays.
 */
export function userForm<Form extends object>(start: (user: UserRecord) => Form) {
  const form = note(reactive({ ...start(store.userInfo) }) as Form)
  /** Either may come first, and shows at once: what came into a field that one types into already would count as typed. */
  const known = () =>
    store.login && [store.userInfo.id, store.merchantKnown, store.merchantInfo.id].filter(Boolean).join(' ')
  if (!store.userInfo.id || !store.merchantInfo.id) {
    // At once: whoever awaits `userKnown` sends the form next.
    watch(known, (now) => now && fill(form, start(store.userInfo)), { flush: 'sync' })
    void userKnown()
  }
  return form
}

/** Makes a number the user's own, if this is the code that was sent to it. */
export async function saveMobile(mobile: string, code: string) {
  if (!(await ask(() => api.user.code_test({ phone: mobile, code })))) return false
  if (!(await ask(() => changeUser(api.user.editInfo({ mobile }))))) return false
  toastDone('修改成功')
  return true
}
