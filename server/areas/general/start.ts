import { ok, refuse, type Area } from '../../area.ts'
import { ads } from '../../data/ads.ts'
import { articles } from '../../data/news.ts'

export const imageBase = (request: Request) => `${new URL(request.url).origin}/img`

/** What the app asks for when it starts, and what the operator publishes. */
export const start: Area = {
  httpImg: {
    GetHttpName: (_fields, { request }) => ok(null, imageBase(request)),
  },
  coupon: { getBatch: () => ok('99') },
  user: {
    Edition: () => ok(null, '1.0.0'),
    AdList: ({ type }) => ok(ads.filter((ad) => ad.slot === Number(type))),
    checkAd: () => ok(),
    isshow: () => ok({ code: 1 }),
    getNewsList({ id, type, type_two }) {
      if (id) {
        const article = articles.find((one) => one.id === Number(id))
        return article ? ok(article) : refuse('文章不存在')
      }
      const right = (one: (typeof articles)[number]) =>
        one.type === Number(type) && (!type_two || one.type_two === Number(type_two))
      return ok(articles.filter(right).map(({ details, ...head }) => head))
    },
  },
}
