import { reactive, watch } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import { toastSuccess } from '@/common/feedback'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { prefill, trackChanges } from '@/runtime/persist'
import { store } from '@/store'
import { submit, type SubmitOptions } from './submit'
import { $getMerchant, $getUserInfo, waitForUser } from './user'

/** Sends a change of the user, and reads him anew then, so that all pages show it, also when the answer was lost. */
export const reloadUserAfter = <Data, Msg>(call: Promise<Reply<Data, Msg>>) =>
  call.finally(() => void $getUserInfo().catch(() => {}))

/** The same for his merchant, who is named by his number in every change. */
export async function reloadMerchantAfter<Data, Msg>(send: (id?: number) => Promise<Reply<Data, Msg>>) {
  await waitForUser()
  // Saved is saved, whether or not it can be read anew right away.
  return send(store.merchantInfo.id).finally(() => $getMerchant().catch(() => {}))
}

/**
 * Keeps fields of the user's own merchant, and says how it went. They are read when all that is known of him is there:
 *
 *     const save = () => saveMerchant(() => ({ merchant_address: form.value }), { done: '保存成功', next: back })
 */
export const saveMerchant = (fields: () => Partial<MerchantRecord>, more: Omit<SubmitOptions<null, string>, 'call'>) =>
  submit({ ...more, call: () => reloadMerchantAfter((id) => api.merchant.MerchantEditor({ id, ...fields() })) })

function beginWith<Form extends object>(start: () => Form, isKnown: () => unknown) {
  const form = trackChanges(reactive({ ...start() }) as Form)
  /** A refusal counts as none for the time being, and his merchant may still come. */
  const known = () => isKnown() && store.merchantKnown && (store.merchantInfo.id ?? 'none')
  if (!isKnown() || !store.merchantInfo.id) {
    // At once: whoever awaits `waitForUser` sends the form next. Not in parts, or an empty one would count as what is kept.
    watch(known, (now) => now && prefill(form, start()), { flush: 'sync' })
    void waitForUser()
  }
  return form
}

/**
 * A form that begins with what is known of the user and his merchant. When that comes late, or he signs in only now,
 * what was typed meanwhile stays.
 */
export const useUserForm = <Form extends object>(start: (user: UserRecord) => Form) =>
  beginWith(
    () => start(store.userInfo),
    () => store.userInfo.id,
  )

/** The same for what is kept of his merchant alone, who may be known first, and is shown then. */
export const useMerchantForm = <Form extends object>(start: () => Form) => beginWith(start, () => true)

/** Makes a number the user's own, if this is the code that was sent to it. */
export async function saveMobile(mobile: string, code: string) {
  if (!(await withErrorToast(() => api.user.code_test({ phone: mobile, code })))) return false
  if (!(await withErrorToast(() => reloadUserAfter(api.user.editInfo({ mobile }))))) return false
  toastSuccess('修改成功')
  return true
}
