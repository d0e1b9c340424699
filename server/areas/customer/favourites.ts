import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { findProductById, toProductWithShop } from '../../data/products.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { nextId, table } from '../../tables.ts'

interface Favourite {
  id: number
  user_id: number
  good_id: number
  /** 1: product of a shop, 2: product of the platform's mall. */
  type: number
  /** Mall product as JSON, exactly as the app sent it. Empty for shop products. */
  data: string
}

export const favourites = table('favourites', (): Favourite[] => [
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
])

/** Products that users have viewed, most recent first. */
const viewedProducts = table('seenGoods', () =>
  [2101, 2701, 2402, 2107, 2601, 2004, 2501, 2001, 2108, 2401, 2103, 2702].map((good_id, index) => ({
    id: 12 - index,
    user_id: 101,
    good_id,
  })),
)

/** Returns a product with its shop's name. Both fields are undefined if the product no longer exists. */
function getProductAndShopName(productId: number) {
  const product = findProductById(productId)
  return { good: product, merchant_name: product && toProductWithShop(product).merchant_name }
}

export const favouriteArea: Area = {
  user: {
    GoodHistoryNum: requireLogin((_fields, { me }) =>
      ok(viewedProducts.filter(({ user_id }) => user_id === me.id).length),
    ),
    GoodHistoryList: requireLogin(({ page }, { me }) => {
      const history = viewedProducts.filter(({ user_id }) => user_id === me.id)
      return ok(paginate(history, page).map(({ id, good_id }) => ({ id, ...getProductAndShopName(good_id) })))
    }),
    GoodHistoryAdd: requireLogin(({ good_id }, { me }) => {
      // Remove the user's earlier entry for this product, so that the product moves to the top of the list.
      const previousIndex = viewedProducts.findIndex((row) => row.user_id === me.id && row.good_id === Number(good_id))
      if (previousIndex >= 0) viewedProducts.splice(previousIndex, 1)
      viewedProducts.unshift({ id: nextId(), user_id: me.id, good_id: Number(good_id) })
      return ok()
    }),
    GoodHistoryDel: requireLogin(({ id }, { me }) => {
      const index = viewedProducts.findIndex((row) => row.id === Number(id) && row.user_id === me.id)
      if (index < 0) return refuse('没有找到这条记录')
      viewedProducts.splice(index, 1)
      return ok()
    }),
    GoodCollectList: requireLogin((_fields, { me }) => {
      const ownFavourites = favourites.filter(({ user_id }) => user_id === me.id)
      return ok(ownFavourites.map((row) => (row.type === 1 ? { ...row, ...getProductAndShopName(row.good_id) } : row)))
    }),
    GoodCollectAdd: requireLogin(({ good_id, type, data }, { me }) => {
      const favourite = { user_id: me.id, good_id: Number(good_id), type: Number(type) || 1, data: data ?? '' }
      const existing = favourites.find(
        (row) => row.user_id === me.id && row.good_id === favourite.good_id && row.type === favourite.type,
      )
      if (existing) return ok(existing.id)
      const id = nextId()
      favourites.push({ id, ...favourite })
      return ok(id)
    }),
    GoodCollectDel: requireLogin(({ id }, { me }) => {
      const index = favourites.findIndex((row) => row.id === Number(id) && row.user_id === me.id)
      if (index < 0) return refuse('没有找到这个收藏')
      favourites.splice(index, 1)
      return ok()
    }),
  },
}
