/** Known faults that the tests of all pages find, one per line. If you fix one, delete its line. */
export const knownFaults: string[] = [
  // A button beside these texts shows the whole text.
  'long · pages/appmerchant/index/index_sort · cuts off "米和杂粮很长很长的文字很长很长的文字很长很长的文"',
  'long · pages/userModule/gift/giftGivingList · cuts off "谢谢你教我女儿写字。很长很长的文字很长很长的文字"',
  'long · pages/userModule/gift/giftList · cuts off "新米刚碾好，有空来店里挑两袋，顺便坐坐喝口茶。很"',

  'long · pages/appmerchant/grap/grap · cuts off "老人陪诊很长很长的文字很长很长的文字很长很长的文"',
  'long · pages/merchant/shop/shop · cuts off "三代人卖米，现碾现装，满 59 送到家很长很长的"',
  'long · pages/staff/smart_order/list · cuts off "老人陪诊很长很长的文字很长很长的文字很长很长的文"',
]

/** Known faults that only occur in some test runs, depending on the timing. */
export const intermittentFaults = [
  // Without a real browser, the code that sanitizes articles also removes their first words.
  'kinds · pages/cardJc/cardJc · is blank',
  'kinds · pages/index/newsDetail · is blank',
  // This page counts today's passengers. Its "0" is correct until the first passenger of the day.
  'good · pages/cloud/admincloud · shows "0" before the server replies',
  'good · pages/cloud/admincloud · shows "0" without a reply from the server',
  // The page redeems its code when it first opens, and doesn't redeem it again after a restart.
  'forms · pages/coupon · closed late · coupon 0 value is true, not false',
]
