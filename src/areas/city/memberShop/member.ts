import { watch } from 'vue'
import { own } from '@/actions/user'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { useLoaded, type LoadOptions } from '@/components/show/loaded'

async function loadMember() {
  const call = api.vantel.getUserInfo({})
  const mine = await own(call)
  if (mine?.code === 1 && mine.data) storage.set('vantelMembersInfo', mine.data)
  return call
}

/** Says why something isn't there, where the page has no room for that. Guests find the login in place of the goods. */
export function aloud<Part extends { refusal: string; guest: boolean }>(part: Part) {
  watch(
    () => part.refusal,
    (why) => why && !part.guest && toast(why),
  )
  return part
}

/** Who one is in the members' shop; kept for the page on which one orders. */
export const useMember = (options?: LoadOptions & { beside?: boolean }) => aloud(useLoaded(loadMember, options))
