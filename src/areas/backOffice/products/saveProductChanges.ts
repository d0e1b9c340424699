import type { Reply } from '@/api'
import { keepFieldsDirty, markSaved } from '@/runtime/persist'

/** Waits for the request that saves a product. After success, marks the sent form values as saved. */
export async function saveProductChanges(form: object, request: Promise<Reply<unknown>>) {
  // Copy the values now, because the merchant can continue typing during the request.
  const sentValues = { ...form }
  try {
    const reply = await request
    if (reply.code === 1) markSaved(form, sentValues)
    return reply
  } catch (error) {
    // The server may have saved the changes although no response arrived. Keep the fields marked as changed: if the
    // merchant now restores the old values, the app must send these, too.
    keepFieldsDirty(form)
    throw error
  }
}
