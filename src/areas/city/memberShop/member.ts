import { watch } from 'vue'
import { discardIfUserChanged } from '@/actions/user'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'

async function loadMember() {
  const call = api.vantel.getUserInfo({})
  const mine = await discardIfUserChanged(call)
  if (mine?.code === 1 && mine.data) storage.set('vantelMembersInfo', mine.data)
  return call
}

/** Says why something isn't there, where the page has no room for that. Guests find the login in place of the goods. */
export function aloud<Part extends { errorMessage: string; needsLogin: boolean }>(part: Part) {
  watch(
    () => part.errorMessage,
    (why) => why && !part.needsLogin && toast(why),
  )
  return part
}

/** Who one is in the members' shop; kept for the page on which one orders. */
export const useMember = (options?: LoadOptions & { optional?: boolean }) => aloud(useAsyncData(loadMember, options))
