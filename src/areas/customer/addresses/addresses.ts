import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AddressRecord } from '@/records/place'

/** The user's addresses: all of them, those of a type, or just the one with an id. */
export async function loadAddresses(query: { id?: string; type?: number } = {}) {
  const reply = await api.user.getAddressList(query)
  return { ...reply, data: arrayOrEmpty<AddressRecord>([reply.data].flat()) }
}
