import { ok, refuse, type Area } from '../../area.ts'
import { ads } from '../../data/ads.ts'
import { articles } from '../../data/news.ts'

export const getImageBaseUrl = (request: Request) => `${new URL(request.url).origin}/img`

/** Serves the settings that the app loads at startup, and the operator's ads and articles. */
export const startupArea: Area = {
  httpImg: {
    GetHttpName: (_fields, { request }) => ok(null, getImageBaseUrl(request)),
  },
  user: {
    Edition: () => ok(null, '1.0.0'),
    AdList: ({ type }) => ok(ads.filter((ad) => ad.slot === Number(type))),
    checkAd: () => ok(),
    isshow: () => ok({ code: 1 }),
    getNewsList({ id, type, type_two }) {
      if (id) {
        const article = articles.find((candidate) => candidate.id === Number(id))
        return article ? ok(article) : refuse('文章不存在')
      }
      const matchingArticles = articles.filter(
        (article) => article.type === Number(type) && (!type_two || article.type_two === Number(type_two)),
      )
      // Lists don't include the text of the articles, `details`.
      return ok(matchingArticles.map(({ details: _details, ...articleWithoutText }) => articleWithoutText))
    },
  },
}
