import { $navTo } from '@/actions/navigate'
import type { MerchantProduct } from '@/records/merchantProduct'
import { pageUrl } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Creates a function that opens the product page at the given path. Guests have to log in first. */
function createProductOpener(path: PagePath) {
  const needsLogin = true
  return (product: MerchantProduct) => $navTo(pageUrl(path, { id: product.id }), needsLogin)
}

/** Opens the standard product page. */
export const openProductAfterLogin = createProductOpener('pages/merchant/commodity/commodity')
/** Opens the product page that also explains refunds, shipping, returns and prices. */
export const openProductWithSaleTerms = createProductOpener('pages/merchant/commodity/commodity2')
/** Opens the product page of the festival promotion. */
export const openFestivalProduct = createProductOpener('pages/merchant/necessities/commodity')
