import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AddressRecord } from '@/records/place'

/** Type codes of addresses. Older addresses have a place on the map, new ones a province, city and district. */
export const AddressType = { map: 1, region: 2 }

/** Loads the user's addresses: all of them, those of one `AddressType`, or the one with the given ID. */
export async function loadAddresses(query: { id?: string; type?: number } = {}) {
  const reply = await api.user.getAddressList(query)
  // If the query contains an ID, the server returns a single address instead of an array.
  const addresses = Array.isArray(reply.data) ? reply.data : [reply.data]
  return { ...reply, data: arrayOrEmpty<AddressRecord>(addresses) }
}
