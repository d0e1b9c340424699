import { own } from '@/actions/user'
import { api } from '@/api'
import { storage } from '@/common/storage'

/** Who one is in the members' shop; kept for the page on which one orders. */
export async function loadMember() {
  const call = api.vantel.getUserInfo({})
  const mine = await own(call)
  if (mine?.code === 1 && mine.data) storage.set('vantelMembersInfo', mine.data)
  return call
}
