import { reactive, watch } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import type { RequestParams } from '@/api/replies'
import { toastSuccess } from '@/common/feedback'
import { withTimeout } from '@/common/withTimeout'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { prefill, trackChanges } from '@/runtime/persist'
import { store } from '@/store'
import { submit, type SubmitOptions } from './submit'
import { $getMerchant, $getUserInfo, discardIfUserChanged, copySavedFieldsToStore, waitForUser } from './user'

/**
 * Waits for a request that changes the user's data, and then reloads the user, so that all pages show the change. Also
 * reloads the user if the request fails, because the server may have saved the change without sending a response. The
 * returned promise resolves after the reload, or after ten seconds at the latest.
 *
 * Even the reload may return the old data, so pass the changed fields as `savedFields`:
 *
 *     saveAndReloadUser(api.user.editInfo({ mobile }), { mobile })
 *
 * Leave out passwords and SMS codes, which the store must not keep. Also leave out pictures, because the server saves
 * them under a different path.
 */
export async function saveAndReloadUser<Data, Msg>(request: Promise<Reply<Data, Msg>>, savedFields: UserRecord = {}) {
  try {
    const replyForCurrentUser = await discardIfUserChanged(request)
    if (replyForCurrentUser?.code === 1) copySavedFieldsToStore({ user: savedFields })
  } finally {
    // Ignore errors while reloading, because they don't mean that the change itself has failed.
    await withTimeout($getUserInfo(), 10_000).catch(() => {})
  }
  // Return the reply even if another user has logged in since. Only the store must not contain it.
  return request
}

/**
 * Waits for a request that changes the data of the user's merchant, and then reloads the merchant. Works like
 * `saveAndReloadUser`. Call `await waitForUser()` before you read the merchant's id for the request.
 */
export async function saveAndReloadMerchant<Data, Msg>(
  request: Promise<Reply<Data, Msg>>,
  savedFields: MerchantRecord = {},
) {
  try {
    const reply = await discardIfUserChanged(request)
    if (reply?.code === 1) copySavedFieldsToStore({ merchant: savedFields })
  } finally {
    // Ignore errors while reloading, because they don't mean that the change itself has failed.
    await $getMerchant().catch(() => {})
  }
  return request
}

/**
 * Saves fields of the user's merchant and tells the user whether it worked. Calls `getFields` once the merchant has
 * loaded:
 *
 *     const save = () => saveMerchant(() => ({ merchant_address: form.value }), { successMessage: '保存成功', next: back })
 */
export const saveMerchant = (
  getFields: () => Omit<RequestParams['merchant.MerchantEditor'], 'id'>,
  options: Omit<SubmitOptions<null, string>, 'call'>,
) =>
  submit({
    ...options,
    async call() {
      await waitForUser()
      const fields = getFields()
      // Leave out the fields that the store must not keep, such as the SMS code.
      const { code, mobile, is_bank, merchant_img, ...savedFields } = fields
      const request = api.merchant.MerchantEditor({ id: store.merchantInfo.id, ...fields })
      return saveAndReloadMerchant(request, savedFields)
    },
  })

interface PrefilledFormOptions<Form> {
  getInitialValues: () => Form
  /** Whether the store already contains the user data that the form needs. */
  isUserReady: () => boolean
}

/**
 * Creates a form and fills it with values from the store. Values that load later are filled in once they are known,
 * except in fields that the user has already edited.
 */
function createPrefilledForm<Form extends object>({ getInitialValues, isUserReady }: PrefilledFormOptions<Form>) {
  const form = trackChanges(reactive({ ...getInitialValues() }) as Form)
  if (isUserReady() && store.merchantInfo.id) return form

  function getLoadedMerchantId() {
    // Wait for both the user and the merchant. Otherwise, the form would mistake a value that hasn't loaded yet for an
    // empty saved value.
    if (!isUserReady() || !store.merchantKnown) return undefined
    // 'none' fills the form even if there is no merchant. If a busy server has only failed to return the merchant, the
    // id changes later, which fills the form again.
    return store.merchantInfo.id ?? 'none'
  }
  function prefillOnceLoaded(merchantId?: number | string) {
    if (merchantId) prefill(form, getInitialValues())
  }
  // Fill the form immediately instead of in the next tick, because callers may submit the form right after
  // `waitForUser`.
  watch(getLoadedMerchantId, prefillOnceLoaded, { flush: 'sync' })
  void waitForUser()
  return form
}

/**
 * Creates a form that is prefilled with the data of the user and the user's shop. If the data loads after the user has
 * started typing, the form keeps the user's input.
 */
export const useUserForm = <Form extends object>(getInitialValues: (user: UserRecord) => Form) =>
  createPrefilledForm({
    getInitialValues: () => getInitialValues(store.userInfo),
    isUserReady: () => Boolean(store.userInfo.id),
  })

/**
 * Creates a form that is prefilled with the data of the user's shop. Unlike `useUserForm`, it doesn't wait for the data
 * of the user.
 */
export const useMerchantForm = <Form extends object>(getInitialValues: () => Form) =>
  createPrefilledForm({ getInitialValues, isUserReady: () => true })

/** Checks the SMS code that was sent to a new phone number, and then saves the number. Returns whether it was saved. */
export async function verifyAndSaveMobileNumber(mobile: string, code: string) {
  const isCodeCorrect = await withErrorToast(() => api.user.code_test({ phone: mobile, code }))
  if (!isCodeCorrect) return false
  const isSaved = await withErrorToast(() => saveAndReloadUser(api.user.editInfo({ mobile }), { mobile }))
  if (!isSaved) return false
  toastSuccess('修改成功')
  return true
}
