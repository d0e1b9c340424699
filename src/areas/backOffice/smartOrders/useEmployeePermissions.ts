import { ref } from 'vue'
import { rolePages } from '@/actions/rolePages'
import { requireLoginOnShow, denyAccess } from '@/actions/pageAccess'
import { waitForUser } from '@/actions/user'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'
import { parsePermissionCodes } from './employeePermissions'

/** Restricts a page to employees of a shop. Returns the codes of the user's permissions as a ref. */
export function useEmployeePermissions() {
  const permissionCodes = ref(parsePermissionCodes(store.userInfo.staff_auth))
  requireLoginOnShow(async () => {
    // Usually, the previous page has loaded the permissions. They are missing if the user opened this page by its URL.
    if (store.userInfo.staff_auth === undefined) {
      const isStillHere = createPageCheck()
      await waitForUser()
      // `redirect` also saves the permissions in the store.
      const { message: deniedMessage } = rolePages.staff.redirect(await rolePages.staff.check())
      if (!store.login || !isStillHere()) return
      if (deniedMessage) return denyAccess(deniedMessage)
    }
    permissionCodes.value = parsePermissionCodes(store.userInfo.staff_auth)
  })
  return permissionCodes
}
