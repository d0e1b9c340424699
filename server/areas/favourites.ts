/*
 * Keeps each signed-in user's viewed goods and favourites in two shared tables. Handlers filter by
 * the id of the signed-in user, so nobody reads or removes another person's rows. Adding is
 * idempotent in both tables.
 */
import { ok, refuse, signedIn, type Area } from '../area.ts'
import { nextId, table } from '../kept.ts'
import { goodsById, withShop } from '../town/goods.ts'

/** Goods that people keep in mind: a merchant's (type 1), or one of the mall (type 2) as the app wrote it. */
const favourites = table(
  'favourites',
  (): { id: number; user_id: number; good_id: number; type: number; data: string }[] => [
    { id: 1, user_id: 101, good_id: 2701, type: 1, data: '' },
  ],
)

/** Goods that people have looked at. */
const seen = table('seenGoods', () => [2001, 2004, 2101].map((good_id) => ({ user_id: 101, good_id })))

export const favouriteArea: Area = {
  user: {
    GoodHistoryNum: signedIn((_fields, { me }) => ok(seen.filter(({ user_id }) => user_id === me.id).length)),
    GoodHistoryAdd: signedIn(({ good_id }, { me }) => {
      const one = { user_id: me.id, good_id: Number(good_id) }
      // A repeat view adds no row, so the history number counts distinct goods, not visits.
      if (!seen.some(({ user_id, good_id }) => user_id === me.id && good_id === one.good_id)) seen.push(one)
      return ok()
    }),
    GoodCollectList: signedIn((_fields, { me }) =>
      ok(
        favourites
          .filter(({ user_id }) => user_id === me.id)
          .map((one) => {
            const good = one.type === 1 ? goodsById(one.good_id) : undefined
            // For type 2, `good` and `merchant_name` stay undefined, and the app has to rely on
            // the stored `data`.
            return { ...one, good, merchant_name: good && withShop(good).merchant_name }
          }),
      ),
    ),
    GoodCollectAdd: signedIn(({ good_id, type, data }, { me }) => {
      // A missing, zero or non-numeric type becomes 1.
      const one = { user_id: me.id, good_id: Number(good_id), type: Number(type) || 1, data: data ?? '' }
      const old = favourites.find(
        (other) => other.user_id === me.id && other.good_id === one.good_id && other.type === one.type,
      )
      // Returns the existing id and keeps the old `data`; the newly sent `data` is dropped.
      if (old) return ok(old.id)
      const id = nextId(favourites)
      favourites.push({ id, ...one })
      return ok(id)
    }),
    GoodCollectDel: signedIn(({ id }, { me }) => {
      // Another user's favourite gets the same refusal as an unknown id.
      const at = favourites.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (at < 0) return refuse('没有找到这个收藏')
      favourites.splice(at, 1)
      return ok()
    }),
  },
}
