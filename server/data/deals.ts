/** What is special about a goods just now. */
interface ProductPromotion {
  activity_price?: number
  /** In the flash sale so many days from now, at this price. */
  kill_price?: number
  day?: number
  /** Can be ordered before there is any. */
  advance_price?: number
  /** Whoever shares it gets so many percent. */
  is_share?: number
  share_scale?: number
  good_stock?: number | string
  /** A second line of words below its name. */
  name?: string
}

const shared = (activity_price: number, share_scale: number, more: ProductPromotion = {}): ProductPromotion => ({
  activity_price,
  is_share: 1,
  share_scale,
  ...more,
})

/** By goods. Those of the flash sale are more than fit on one page. */
export const deals: Record<number, ProductPromotion> = {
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
  2016: shared(10.8, 10, { kill_price: 9.5, day: 1, name: '熬粥、做豆沙' }),
  2017: shared(52, 15, { name: '一天一只' }),
  2018: shared(79, 8, { advance_price: 5, kill_price: 72, day: 2, name: '冷榨' }),
  2019: { activity_price: 12.8, kill_price: 10.8, day: 2, name: '三人成团' },
  2020: shared(42, 10, { kill_price: 38, day: 3, good_stock: 0, name: '柏枝慢熏' }),
  2021: { activity_price: 9, kill_price: 7.8, day: 3, name: '五人成团' },
  2022: { activity_price: 26, kill_price: 22, day: 4, good_stock: 0, name: '三人成团' },
}
