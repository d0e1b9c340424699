import { hasUnsentForm, showUnsentFormWarning } from './confirmLeave'
import { back, waitForFirstPage } from './navigation'
import { getOpenPageIds, stack } from './stack'

/**
 * Asks the user before opening a tab if any open page has an unsent form, because opening a tab closes all pages.
 * Returns false if the user wants to stay.
 */
export async function confirmLeaveForTab() {
  // If a notification has started the app, unsent forms may not have been restored yet.
  await waitForFirstPage()
  if (!getOpenPageIds().some(hasUnsentForm)) return true
  // Close pages that show a website or the camera, because they would cover the question.
  while (stack.top?.settings.skipOnRestore) {
    if (!(await back())) break
  }
  return showUnsentFormWarning()
}
