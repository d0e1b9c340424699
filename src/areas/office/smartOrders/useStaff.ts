import { ref } from 'vue'
import { gates } from '@/actions/gates'
import { onShowSignedIn, turnAway } from '@/actions/onlyFor'
import { userKnown } from '@/actions/user'
import { stillHere } from '@/runtime'
import { store } from '@/store'
import { codesOf } from './states'

/** What the user may do for the shop whose staff he is; everybody else is turned away. */
export function useStaff() {
  const codes = ref(codesOf(store.userInfo.staff_auth))
  onShowSignedIn(async () => {
    // It is known from the way in; who opens the page by its address hasn't come that way.
    if (store.userInfo.staff_auth === undefined) {
      const here = stillHere()
      await userKnown()
      const { say } = gates.staff.answer(await gates.staff.check())
      if (!store.login || !here()) return
      if (say) return turnAway(say)
    }
    codes.value = codesOf(store.userInfo.staff_auth)
  })
  return codes
}
