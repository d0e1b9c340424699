import { storage } from '@/common/storage'
import { backTo, push } from '.'
import { callWhenPageIsVisibleOrClosed } from './callWhenPageIsVisibleOrClosed'
import { waitForNavigations } from './navigation'
import { getTopPage, isLoginPage, stack } from './stack'

declare module './events' {
  interface AppEvents {
    /** The user has logged in to the talent portal. */
    portalSignedIn: undefined
  }
}

export const isOnLoginPage = () => isLoginPage(stack.top)

/**
 * The login token that the talent portal has rejected as expired. The portal has its own accounts and its own login
 * page.
 */
let expiredPortalToken: string | undefined
export function markPortalLoginExpired(token: string) {
  expiredPortalToken = token
}

/** Opens the talent portal's login page. After the login, the user returns to the current page and keeps all input. */
export const openPortalLoginPage = () => push('pages/userModule/talent/signIn/signIn', { url: stack.top?.url })

/**
 * Opens the login page, or the talent portal's login page if the portal login has expired. After the login, the user
 * returns to the current page and keeps all input. Returns false if a login page is already open.
 */
export async function openLoginPage() {
  // If the user has just opened another page, return to that page after the login.
  if (stack.pendingNavigations) await waitForNavigations()
  if (isOnLoginPage()) return false
  const isPortalLoginExpired = expiredPortalToken && expiredPortalToken === storage.get('talent_token')
  if (isPortalLoginExpired) return openPortalLoginPage()
  return push('pages/login/login', { url: stack.top?.url })
}

/** Whether the user has logged in and the app is returning to the page that required the login. */
let isReturningFromLogin = false
/**
 * Closes the login page and returns to the page that required the login. Returns false if that page is no longer open.
 */
export async function returnAfterLogin(url: string) {
  isReturningFromLogin = true
  try {
    return await backTo(url)
  } finally {
    isReturningFromLogin = false
  }
}

/** Ids of the pages with an action that is waiting for the user to log in. */
const pagesAwaitingLogin = new Set<string | undefined>()

/**
 * Opens the login page for an action that the user has started on `page`. Returns true once the user has logged in and
 * returned to that page, so that the action can continue. If several actions of the same page require a login, only the
 * first one continues.
 *
 * Pages call `requireLogin` instead, which opens the login page only if the user isn't logged in.
 */
export async function openLoginAndWait(page = getTopPage(), openLogin: () => unknown = openLoginPage) {
  // If another page is still opening, wait for it. The checks below then notice that the user has left `page`, so the
  // login page doesn't cover the new page.
  if (stack.pendingNavigations) await waitForNavigations()
  const pageId = page?.id
  const isOnPage = stack.top?.id === pageId
  // Another action may have already opened the login page. If the user has gone to any other page, drop the action.
  const isActionWanted = isOnPage || isOnLoginPage()
  if (pagesAwaitingLogin.has(pageId) || !isActionWanted) return false
  pagesAwaitingLogin.add(pageId)
  try {
    if (isOnPage) await openLogin()
    // Don't check whether the user has left the login page, because the user may open the terms of service from there.
    return await new Promise<boolean>((resolve) =>
      callWhenPageIsVisibleOrClosed(pageId, (isBack) => resolve(isBack && isReturningFromLogin)),
    )
  } finally {
    pagesAwaitingLogin.delete(pageId)
  }
}
