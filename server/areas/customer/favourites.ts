import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, table } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { findProductById, addShopToProduct } from '../../data/products.ts'

/** Goods that people keep in mind: a merchant's (type 1), or one of the mall (type 2) as the app wrote it. */
export const favourites = table(
  'favourites',
  (): { id: number; user_id: number; good_id: number; type: number; data: string }[] => [
    { id: 1, user_id: 101, good_id: 2701, type: 1, data: '' },
    { id: 2, user_id: 101, good_id: 2101, type: 1, data: '' },
    {
      id: 3,
      user_id: 101,
      good_id: 885001,
      type: 2,
      data: JSON.stringify({
        cover: getPicturePath('cooking', 'sand'),
        title: '铸铁炒锅',
        price: 11900,
        sale: 326,
        type: 1,
      }),
    },
  ],
)

/** Goods that people have looked at, the latest first. */
const seen = table('seenGoods', () =>
  [2101, 2701, 2402, 2107, 2601, 2004, 2501, 2001, 2108, 2401, 2103, 2702].map((good_id, at) => ({
    id: 12 - at,
    user_id: 101,
    good_id,
  })),
)

/** A merchant's goods as it is now; one that is gone has only its number. */
function goodsNow(good_id: number) {
  const good = findProductById(good_id)
  return { good, merchant_name: good && addShopToProduct(good).merchant_name }
}

export const favouriteArea: Area = {
  user: {
    GoodHistoryNum: requireLogin((_fields, { me }) => ok(seen.filter(({ user_id }) => user_id === me.id).length)),
    GoodHistoryList: requireLogin(({ page }, { me }) => {
      const mine = seen.filter(({ user_id }) => user_id === me.id)
      return ok(paginate(mine, page).map(({ id, good_id }) => ({ id, ...goodsNow(good_id) })))
    }),
    GoodHistoryAdd: requireLogin(({ good_id }, { me }) => {
      const id = nextId(seen)
      const old = seen.findIndex((one) => one.user_id === me.id && one.good_id === Number(good_id))
      if (old >= 0) seen.splice(old, 1)
      seen.unshift({ id, user_id: me.id, good_id: Number(good_id) })
      return ok()
    }),
    GoodHistoryDel: requireLogin(({ id }, { me }) => {
      const at = seen.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (at < 0) return refuse('没有找到这条记录')
      seen.splice(at, 1)
      return ok()
    }),
    GoodCollectList: requireLogin((_fields, { me }) =>
      ok(
        favourites
          .filter(({ user_id }) => user_id === me.id)
          .map((one) => ({ ...one, ...(one.type === 1 && goodsNow(one.good_id)) })),
      ),
    ),
    GoodCollectAdd: requireLogin(({ good_id, type, data }, { me }) => {
      const one = { user_id: me.id, good_id: Number(good_id), type: Number(type) || 1, data: data ?? '' }
      const old = favourites.find(
        (other) => other.user_id === me.id && other.good_id === one.good_id && other.type === one.type,
      )
      if (old) return ok(old.id)
      const id = nextId(favourites)
      favourites.push({ id, ...one })
      return ok(id)
    }),
    GoodCollectDel: requireLogin(({ id }, { me }) => {
      const at = favourites.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (at < 0) return refuse('没有找到这个收藏')
      favourites.splice(at, 1)
      return ok()
    }),
  },
}
