import { $navTo } from '@/actions/navigate'
import type { MerchantProduct } from '@/records/merchantProduct'
import { pageUrl } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Creates a function that opens a product on one of the app's product pages. Guests have to log in first. */
const createProductOpener = (path: PagePath) => (product: MerchantProduct) =>
  $navTo(pageUrl(path, { id: product.id }), true)

export const openProductAfterLogin = createProductOpener('pages/merchant/commodity/commodity')
/** Opens the product page that also explains refunds, shipping, returns and prices. */
export const openProductWithSaleTerms = createProductOpener('pages/merchant/commodity/commodity2')
export const openFestivalProduct = createProductOpener('pages/merchant/necessities/commodity')
