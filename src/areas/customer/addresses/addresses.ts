import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AddressRecord } from '@/records/place'

/** Loads the user's addresses: all of them, only those of a type, or only the address with this ID. */
export async function loadAddresses(query: { id?: string; type?: number } = {}) {
  const reply = await api.user.getAddressList(query)
  return { ...reply, data: arrayOrEmpty<AddressRecord>([reply.data].flat()) }
}
