import { refuse, signedIn, type Fields, type Reply } from './area.ts'
import { shopOf, type Shop } from './town/shops.ts'

/** For what only a merchant may ask; what it gets is his own shop, whatever the request names. */
export const byMerchant = <Answer, Words = string, Asked = Fields>(
  handler: (fields: Asked, shop: Shop) => Reply<Answer, Words>,
) =>
  signedIn((fields: Asked, { me }) => {
    const shop = shopOf(me.id)
    return shop ? handler(fields, shop) : refuse('您还不是商户')
  })
