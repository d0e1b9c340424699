import { ref } from 'vue'
import { requireLoginOnShow, leavePageWithError } from '@/actions/pageAccess'
import { rolePages } from '@/actions/rolePages'
import { waitForUser } from '@/actions/user'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'
import { parsePermissionCodes } from './employeePermissions'

/** Lets only employees of a shop open the page. Returns a ref with the codes of the employee's permissions. */
export function requireEmployee() {
  const permissionCodes = ref(parsePermissionCodes(store.userInfo.staff_auth))
  requireLoginOnShow(async () => {
    // The previous page usually loads the permissions. They are only missing if the user opened this page by its URL.
    if (store.userInfo.staff_auth === undefined) {
      const isStillHere = createPageCheck()
      await waitForUser()
      const reply = await rolePages.staff.check()
      // Despite its name, `redirect` doesn't open a page here. It stores the permissions, or returns an error message.
      const { message: errorMessage } = rolePages.staff.redirect(reply)
      if (!store.login || !isStillHere()) return
      if (errorMessage) return leavePageWithError(errorMessage)
    }
    permissionCodes.value = parsePermissionCodes(store.userInfo.staff_auth)
  })
  return permissionCodes
}
