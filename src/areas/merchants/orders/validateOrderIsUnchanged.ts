import { waitForUserOnly } from '@/actions/user'
import type { PricedOrderLine } from '@/areas/merchants/shops/productPrices'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { ensurePageLoaded } from '@/runtime'
import { openLoginPage } from '@/runtime/login'
import { findOrderLineChangeMessage, priceChangeMessage } from './orderContents'

interface DisplayedOrder {
  /** The result of `useAsyncData` that contains the prices. */
  contents: { reload: () => unknown; isUpToDate: boolean; needsLogin: boolean; errorMessage: string }
  /** Returns the total that the page shows. Returns undefined or null until the total is known. */
  getTotal: () => Numeric | null | undefined
  /** Returns the ordered products. Set this if the page uses `createOrderProductsLoader`. */
  getLines?: () => PricedOrderLine[]
}

/**
 * Reloads an order, and returns whether it's still the order that the page showed when the user tapped the button. If
 * it has changed, shows a message. Call this function before the payment sheet opens, because the sheet would cover the
 * change:
 *
 *     if (!(await validateOrderIsUnchanged({ contents, getTotal: () => total.value }))) return
 */
export async function validateOrderIsUnchanged({ contents, getTotal, getLines = () => [] }: DisplayedOrder) {
  const displayedTotal = getTotal() ?? undefined
  const displayedLines = getLines()
  void contents.reload()
  // `ensurePageLoaded` waits for the reload.
  if (!(await ensurePageLoaded(waitForUserOnly()))) return false
  if (!contents.isUpToDate) {
    // The server has refused the request, for example because it's busy. If the page still shows the old order, the
    // reload has already shown the error message, and `errorMessage` is empty.
    if (contents.needsLogin) void openLoginPage()
    else if (contents.errorMessage) toast(contents.errorMessage)
    return false
  }
  const total = getTotal() ?? undefined

  const haveLinesChanged = findOrderLineChangeMessage(displayedLines, getLines()) !== undefined
  // `createOrderProductsLoader` has already told the user what has changed.
  if (haveLinesChanged) return false
  const hasTotalChanged = displayedTotal !== undefined && total !== undefined && total !== displayedTotal
  if (hasTotalChanged) toast(priceChangeMessage, 4000)
  return !hasTotalChanged
}
