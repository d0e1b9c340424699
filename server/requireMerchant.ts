import { refuse, requireLogin, type Fields, type Reply } from './area.ts'
import { findShopByOwner, type Shop } from './data/shops.ts'

/** Wraps a handler that only merchants may call. The handler gets the user's own shop, never one from the request. */
export const requireMerchant = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, shop: Shop) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me }) => {
    const shop = findShopByOwner(me.id)
    return shop ? handler(params, shop) : refuse('您还不是商户')
  })
