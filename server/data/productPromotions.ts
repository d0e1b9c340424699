/** Product fields that a promotion in the sample data adds or replaces. */
interface ProductPromotion {
  /** Price during the promotion. */
  activity_price?: number
  /** Price in the flash sale. */
  kill_price?: number
  /** Number of days until the flash sale, or 0 for today's sale. */
  day?: number
  /** Pre-order price. The festival's product pages use it as a fixed commission for sharing the product. */
  advance_price?: number
  /** 1 if users can share a link to the product and earn `share_scale` percent of the price on each sale. */
  is_share?: number
  share_scale?: number
  /** Stock. "无限大" means unlimited. */
  good_stock?: number | string
  /** Second line below the product's name. */
  name?: string
}

/** Creates a promotion in which users share a link to the product and earn a commission on each sale. */
const createSampleReferralPromotion = (
  price: number,
  commissionPercentage: number,
  otherFields: ProductPromotion = {},
): ProductPromotion => ({
  activity_price: price,
  is_share: 1,
  share_scale: commissionPercentage,
  ...otherFields,
})

/** Promotions, keyed by product ID. Today's flash sale has enough products to fill more than one page. */
export const productPromotions: Record<number, ProductPromotion> = {
  2001: { kill_price: 19.9, day: 0 },
  2002: { kill_price: 32, day: 0 },
  2003: { kill_price: 39, day: 0 },
  2004: { kill_price: 29.9, day: 0 },
  2005: { kill_price: 4.9, day: 0 },
  2006: { kill_price: 6.9, day: 0, good_stock: '无限大' },
  2007: { kill_price: 9.9, day: 0 },
  2008: { kill_price: 15.9, day: 0 },
  2009: { kill_price: 25, day: 0 },
  2010: { kill_price: 88, day: 0 },
  2011: { kill_price: 8.8, day: 0 },
  2012: { activity_price: 35, kill_price: 29.9, day: 0, name: '清早摘的' },
  2013: { activity_price: 7.8, kill_price: 5.9, day: 0 },
  2014: { activity_price: 6.5, kill_price: 4.9, day: 0, good_stock: 0 },
  2103: { kill_price: 9.9, day: 0 },
  2104: { kill_price: 6.9, day: 0 },
  2105: { kill_price: 13.9, day: 0 },
  2015: { activity_price: 8.8, kill_price: 7.5, day: 1, name: '晒足七天' },
  2016: createSampleReferralPromotion(10.8, 10, { kill_price: 9.5, day: 1, name: '熬粥、做豆沙' }),
  2017: createSampleReferralPromotion(52, 15, { name: '一天一只' }),
  2018: createSampleReferralPromotion(79, 8, { advance_price: 5, kill_price: 72, day: 2, name: '冷榨' }),
  2019: { activity_price: 12.8, kill_price: 10.8, day: 2, name: '三人成团' },
  2020: createSampleReferralPromotion(42, 10, { kill_price: 38, day: 3, good_stock: 0, name: '柏枝慢熏' }),
  2021: { activity_price: 9, kill_price: 7.8, day: 3, name: '五人成团' },
  2022: { activity_price: 26, kill_price: 22, day: 4, good_stock: 0, name: '三人成团' },
}
