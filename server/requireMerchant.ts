import { refuse, requireLogin, type Fields, type Reply } from './area.ts'
import { findShopByOwner, type Shop } from './data/shops.ts'

/** For what only a merchant may ask; what it gets is his own shop, whatever the request names. */
export const requireMerchant = <Answer, Words = string, Asked = Fields>(
  handler: (fields: Asked, shop: Shop) => Reply<Answer, Words>,
) =>
  requireLogin((fields: Asked, { me }) => {
    const shop = findShopByOwner(me.id)
    return shop ? handler(fields, shop) : refuse('您还不是商户')
  })
