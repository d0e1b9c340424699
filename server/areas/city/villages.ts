import type { VillageGoodsRecord } from '../../../src/areas/city/villages/replies.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { findProductById, isOnSale } from '../../data/products.ts'
import { specialties, villages } from '../../data/villages.ts'
import { villageLatest, villageRow } from './forum.ts'

const goodsOf = (ids: number[]) =>
  ids.flatMap((id): VillageGoodsRecord[] => {
    const goods = findProductById(id)
    if (!goods || !isOnSale(goods)) return []
    const { good_img, good_name, good_introduce, good_price, activity_price } = goods
    return [
      { id, good_img, good_name, category: good_introduce, good_price, activity_price: Number(activity_price) || 0 },
    ]
  })
const all = specialties.flatMap(({ goods }) => goods)
const heads = villages.map(({ content: _content, img: _img, ...head }) => head)

export const villageArea: Area = {
  Rural: {
    RuralIndex: () =>
      ok({
        infoList: villageLatest(1).map((post) => ({ ...villageRow(post), img: post.img[0] ?? '' })),
        village: heads.slice(0, 3),
        goodsList: goodsOf(all.filter((_, at) => at % 3 === 0)),
      }),
    VillageList: ({ page }) => ok(paginate(heads, page)),
    VillageDetail({ id }) {
      const info = villages.find((one) => one.id === Number(id))
      if (!info) return refuse('没有找到这个乡村')
      return ok({ info, goods: goodsOf(all.filter((_, at) => at % villages.length < 4 && (at + info.id) % 2)) })
    },
    IlvaroVillage: () =>
      ok({ classify: specialties.map(({ goods: _goods, ...one }) => one), goods: goodsOf(all.slice(0, 8)) }),
    goodsType({ id, page, keywords }) {
      const found = goodsOf(specialties.find((one) => one.id === Number(id))?.goods ?? [])
      return ok(
        paginate(
          found.filter(({ good_name }) => good_name?.includes(String(keywords ?? ''))),
          page,
        ),
      )
    },
  },
}
