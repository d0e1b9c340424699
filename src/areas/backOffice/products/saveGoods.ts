import { api } from '@/api'
import { keepDirtyFields, markSaved } from '@/runtime/persist'

/**
 * Changes a goods as its form says. Without an answer the old price may be gone, and whoever then types it again must not
 * pass for somebody who hasn't touched it.
 */
export async function saveGoods(form: object, request: Parameters<typeof api.merchant.GoodEditor>[0]) {
  // Who goes on typing meanwhile hasn't saved that.
  const sent = { ...form }
  try {
    const reply = await api.merchant.GoodEditor(request)
    if (reply.code === 1) markSaved(form, sent)
    return reply
  } catch (error) {
    keepDirtyFields(form)
    throw error
  }
}
