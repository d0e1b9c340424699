import { watch } from 'vue'
import { storage } from '@/common/storage'
import { backTo, push } from '.'
import { isLoginPage, getPageStack, stack, getTopPage } from './stack'

declare module './events' {
  interface AppEvents {
    /** The user has logged in to the talent portal. */
    portalSignedIn: undefined
  }
}

export const isOnLoginPage = () => isLoginPage(stack.top)

/**
 * The talent portal login that the server has rejected as expired. The portal has its own
 * accounts and its own login page.
 */
let expiredPortalToken: string | undefined
export function markPortalLoginExpired(token: string) {
  expiredPortalToken = token
}

/**
 * Opens the talent portal's login page. After the login, the user returns to the current page, which keeps all input.
 */
export const openPortalLoginPage = () => push('pages/userModule/talent/signIn/signIn', { url: stack.top?.url })

/**
 * Opens the login page, or the talent portal's login page if the portal login has expired. After the login, the user
 * returns to the current page, which keeps all input.
 */
export async function openLoginPage() {
  if (isOnLoginPage()) return false
  const isPortalLoginExpired = expiredPortalToken && expiredPortalToken === storage.get('talent_token')
  if (isPortalLoginExpired) return openPortalLoginPage()
  return push('pages/login/login', { url: stack.top?.url })
}

/** The user has logged in and is on the way back to the page that required the login. */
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

/** Ids of pages on which an action waits for the login. */
const pagesAwaitingLogin = new Set<string | undefined>()

/**
 * Opens the login page for an action that the user has started on `page`. Returns true if the action can
 * continue, because the user has logged in and returned to the page. If several actions wait on the same
 * page, only the first one continues.
 *
 * Pages call `requireLogin` instead, which opens the login page only if the user isn't logged in.
 */
export async function openLoginAndWait(page = getTopPage(), openLogin: () => unknown = openLoginPage) {
  const pageId = page?.id
  const isOnPage = stack.top?.id === pageId
  // The login page may be open already. If the user has gone to any other page, the action is no longer wanted.
  const isActionWanted = isOnPage || isOnLoginPage()
  if (pagesAwaitingLogin.has(pageId) || !isActionWanted) return false
  pagesAwaitingLogin.add(pageId)
  try {
    if (isOnPage) await openLogin()
    return await waitForLogin(pageId)
  } finally {
    pagesAwaitingLogin.delete(pageId)
  }
}

/** Waits until the user has returned to a page or closed it. Returns true if the user has logged in and returned. */
async function waitForLogin(pageId: string | undefined) {
  const isOnPage = () => stack.top?.id === pageId
  const isPageClosed = () => !getPageStack().some(([id]) => id === pageId)
  // It isn't enough to check whether the login page is on top. The user may open the terms of service above it.
  const isFinished = () => !stack.pendingNavigations && (isOnPage() || isPageClosed())
  if (isFinished()) return false
  return new Promise<boolean>((resolve) => {
    const stopWatching = watch(
      isFinished,
      () => {
        stopWatching()
        resolve(isOnPage() && isReturningFromLogin)
      },
      { flush: 'sync' },
    )
  })
}
