/*
 * Turns a compact list of sample reviews into records for the reviews table, deriving ID and time
 * from each row's position.
 */
import { table, formatHoursAgo } from '../tables.ts'

interface Review {
  id: number
  user_id: number
  order_id: number
  merchant_message_id: number
  /** ID of the product, or 0 if the customer reviewed the whole shop. */
  good_id: number
  discuss_star: number
  discuss_content: string
  create_time: string
}

/**
 * The order must stay newest first. The first of the 15 rows gets ID 15 and an age of 20 hours,
 * the second gets ID 14 and 51 hours. A new row at the top therefore keeps the existing IDs but
 * makes the older reviews 31 hours older.
 */
const sampleReviews: [shopId: number, productId: number, userId: number, stars: number, text: string][] = [
  [11, 2101, 108, 5, '米是真的新，淘第一遍水就香。老周还教我少放半指水。'],
  [11, 2101, 106, 5, '送到五楼，没多要一分钱。'],
  [11, 2107, 103, 4, '油好，就是桶盖有点紧，老人家拧不开。'],
  [11, 2103, 107, 5, '豆子煮一滚就沙了，做豆沙包正好。'],
  [11, 2106, 104, 5, '跑车回来带一袋，蒸馒头发得高。'],
  [11, 2101, 105, 5, '一直吃这家，三十年了。'],
  [11, 2108, 108, 4, '香菇泡开有掌心大，有两朵碎的。'],
  [14, 2401, 104, 5, '五点四十就开门，跑早班车全靠它。'],
  [14, 2402, 108, 5, '皮薄馅足，学生都爱吃。'],
  [17, 2701, 107, 5, '苹果脆，牙口不好的切薄片。'],
  [3006, 2801, 105, 5, '整袋买划算，三家分一袋。'],
  [14, 2408, 101, 5, '豆浆是现磨的，喝得出豆子味。等车的时候来一碗，手也暖了。'],
  [11, 2108, 101, 4, '香菇香，泡发要久一点。'],
  [0, 0, 101, 5, '锅沉，受热匀，煎饼不粘。'],
  [3006, 2805, 103, 4, '麻辣的更下饭。'],
]

/** Customer reviews of shops and products, newest first. */
export const reviews = table('reviews', () =>
  sampleReviews.map(([merchant_message_id, good_id, user_id, discuss_star, discuss_content], index): Review => ({
    id: sampleReviews.length - index,
    user_id,
    order_id: 0,
    merchant_message_id,
    good_id,
    discuss_star,
    discuss_content,
    create_time: formatHoursAgo(20 + index * 31),
  })),
)
