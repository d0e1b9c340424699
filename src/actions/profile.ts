import { reactive, watch } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import { toastSuccess } from '@/common/feedback'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { prefill, trackChanges } from '@/runtime/persist'
import { store } from '@/store'
import { submit, type SubmitOptions } from './submit'
import { $getMerchant, $getUserInfo, waitForUser } from './user'

/**
 * Waits for a request that changes the user's data, and then reloads the user, so that all pages show the change. Also
 * reloads after an error, because the server may have saved the change even if there was no response.
 */
export function reloadUserAfter<Data, Msg>(request: Promise<Reply<Data, Msg>>) {
  const reloadUser = () => $getUserInfo().catch(() => {})
  return request.finally(() => void reloadUser())
}

/**
 * Sends a request that changes the merchant's data, and then reloads the merchant. `send` receives the merchant's id,
 * which each of these requests needs.
 */
export async function reloadMerchantAfter<Data, Msg>(send: (id?: number) => Promise<Reply<Data, Msg>>) {
  await waitForUser()
  // Ignore errors while reloading. They say nothing about the change itself.
  const reloadMerchant = () => $getMerchant().catch(() => {})
  return send(store.merchantInfo.id).finally(reloadMerchant)
}

/**
 * Saves fields of the user's own merchant and tells the user whether it worked. `getFields` is called once the merchant
 * has loaded:
 *
 *     const save = () => saveMerchant(() => ({ merchant_address: form.value }), { successMessage: '保存成功', next: back })
 */
export const saveMerchant = (
  getFields: () => Partial<MerchantRecord>,
  options: Omit<SubmitOptions<null, string>, 'call'>,
) =>
  submit({
    ...options,
    call: () => reloadMerchantAfter((id) => api.merchant.MerchantEditor({ id, ...getFields() })),
  })

interface PrefilledFormOptions<Form> {
  getInitialValues: () => Form
  /** Whether the form can be filled with the user's data. */
  isUserReady: () => boolean
}

/**
 * Creates a form with values from the store. If these haven't loaded yet, fills them in later without changing the
 * fields that the user has already edited.
 */
function createPrefilledForm<Form extends object>({ getInitialValues, isUserReady }: PrefilledFormOptions<Form>) {
  const form = trackChanges(reactive({ ...getInitialValues() }) as Form)
  if (isUserReady() && store.merchantInfo.id) return form

  // Wait until both the user and the merchant are known. Otherwise, a field that is still empty would count as the
  // saved value. Watch the merchant's id, too, since a busy server may first report that there is no merchant.
  const getLoadedMerchant = () => isUserReady() && store.merchantKnown && (store.merchantInfo.id ?? 'none')
  const prefillOnceLoaded = (merchant: unknown) => {
    if (merchant) prefill(form, getInitialValues())
  }
  // Don't wait for the next tick. Callers that await `waitForUser` send the form right afterwards.
  watch(getLoadedMerchant, prefillOnceLoaded, { flush: 'sync' })
  void waitForUser()
  return form
}

/**
 * Creates a form with values of the user and the user's merchant. If these load later, or if the user logs in while the
 * form is open, the form keeps what the user has already entered.
 */
export const useUserForm = <Form extends object>(getInitialValues: (user: UserRecord) => Form) =>
  createPrefilledForm({
    getInitialValues: () => getInitialValues(store.userInfo),
    isUserReady: () => Boolean(store.userInfo.id),
  })

/** Creates a form with values of the user's merchant. Unlike `useUserForm`, it doesn't wait for the user. */
export const useMerchantForm = <Form extends object>(getInitialValues: () => Form) =>
  createPrefilledForm({ getInitialValues, isUserReady: () => true })

/** Changes the user's phone number if `code` is the SMS code that was sent to it. Returns whether it worked. */
export async function saveMobileNumber(mobile: string, code: string) {
  const isCodeCorrect = await withErrorToast(() => api.user.code_test({ phone: mobile, code }))
  if (!isCodeCorrect) return false
  const isSaved = await withErrorToast(() => reloadUserAfter(api.user.editInfo({ mobile })))
  if (!isSaved) return false
  toastSuccess('修改成功')
  return true
}
