import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AddressRecord } from '@/records/place'

/** Loads the user's addresses. The query can limit them to a type or to a single ID. */
export async function loadAddresses(query: { id?: string; type?: number } = {}) {
  const reply = await api.user.getAddressList(query)
  // For a single ID, the server returns the address itself instead of an array.
  const addresses = [reply.data].flat()
  return { ...reply, data: arrayOrEmpty<AddressRecord>(addresses) }
}
