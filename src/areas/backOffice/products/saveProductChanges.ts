import { api } from '@/api'
import { keepDirtyFields, markSaved } from '@/runtime/persist'

/**
 * Saves the changes to an existing product. If there is no response, the server may have saved them anyway. The changed
 * fields then stay marked as changed, so that the merchant can restore the old price by sending it again.
 */
export async function saveProductChanges(form: object, request: Parameters<typeof api.merchant.GoodEditor>[0]) {
  // The merchant can continue typing during the request. Only the values that were sent count as saved.
  const sentValues = { ...form }
  try {
    const reply = await api.merchant.GoodEditor(request)
    if (reply.code === 1) markSaved(form, sentValues)
    return reply
  } catch (error) {
    keepDirtyFields(form)
    throw error
  }
}
