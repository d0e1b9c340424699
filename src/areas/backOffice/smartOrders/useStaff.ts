import { ref } from 'vue'
import { rolePages } from '@/actions/rolePages'
import { requireLoginOnShow, denyAccess } from '@/actions/pageAccess'
import { waitForUser } from '@/actions/user'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'
import { codesOf } from './states'

/** What the user may do for the shop whose staff he is; everybody else is turned away. */
export function useStaff() {
  const codes = ref(codesOf(store.userInfo.staff_auth))
  requireLoginOnShow(async () => {
    // It is known from the way in; who opens the page by its address hasn't come that way.
    if (store.userInfo.staff_auth === undefined) {
      const isStillHere = createPageCheck()
      await waitForUser()
      const { message: say } = rolePages.staff.redirect(await rolePages.staff.check())
      if (!store.login || !isStillHere()) return
      if (say) return denyAccess(say)
    }
    codes.value = codesOf(store.userInfo.staff_auth)
  })
  return codes
}
