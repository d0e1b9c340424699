/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = [
  'good · pages/pay/vxPay · has a button of 31 px: 勾选代表您阅读并同意',
  'good · pages/tabBar/capacity/capacity · has a button of 32 px: 待接单',
  'good · pages/third_goods/class_list/partition · says without an answer "专区里还没有商品"',
  'good · pages/third_goods/confirm_order/confirm_order · says too early "¥0"',
  'good · pages/third_goods/confirm_order/confirm_order · says without an answer "¥0"',
  'good · pages/third_goods/index/index · has a button of 34 px: 超百万品牌商品，搜索更方便',
  'good · pages/third_goods/sell_index/sell_index · has a button of 34 px: 超百万品牌商品，搜索更方便',
  'good · pages/third_goods/sell_index/sell_index · has a button of 36 px: 扫一扫',
  'good · pages/third_goods/teamMaster/teamMasterCenter · has a button of 19 px: 我要当团长(站长)',
  'good · pages/third_goods/teamMaster/teamMasterCenter · says too early "未注册"',
  'good · pages/third_goods/teamMaster/teamMasterCenter · says without an answer "未注册"',
  'kinds · pages/third_goods/confirm_order/confirm_order · TypeError: (to.address ?? "").split is not a function or its return value is not iterable',
  'long · pages/pay/vxPay · has a button of 31 px: 勾选代表您阅读并同意',
  'long · pages/tabBar/capacity/capacity · has a button of 32 px: 待接单',
  'long · pages/third_goods/index/index · has a button of 34 px: 超百万品牌商品，搜索更方便',
  'long · pages/third_goods/sell_index/sell_index · has a button of 34 px: 超百万品牌商品，搜索更方便',
  'long · pages/third_goods/sell_index/sell_index · has a button of 36 px: 扫一扫',
  'long · pages/third_goods/teamMaster/teamMasterCenter · has a button of 19 px: 我要当团长(站长)',
  'parts · pages/third_goods/confirm_order/confirm_order · TypeError: ((intermediate value) ?? []).filter is not a function',
  'parts · pages/third_goods/confirm_order/confirm_order · TypeError: (reply.data ?? []).reduce is not a function',
]

/** Faults that show only as long as a chat message hasn't arrived, or once it has. */
export const sometimes = ['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) => [
  `${run} · pages/infomation/black-list · is blank`,
])
