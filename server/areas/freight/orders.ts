import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime, timeP } from '../../../src/common/time.ts'
import type { FreightOrder, FreightUpload } from '../../../src/records/freight.ts'
import { ok, paged, refuse, signedIn, type Area, type Fields } from '../../area.ts'
import { byMerchant } from '../../byMerchant.ts'
import { hoursAgo, nextId, now, table, timeAgo } from '../../kept.ts'
import { payBack } from '../../pay.ts'
import { door, pic } from '../../pictures/paths.ts'
import { sendCode, useCode } from '../../sms.ts'
import { addFee, feeOf } from '../../town/fees.ts'
import { tell } from '../../town/notices.ts'
import type { Person } from '../../town/people.ts'
import { platformShopId, shopById, shopOf } from '../../town/shops.ts'
import { drivers } from './people.ts'

const [published, offered, agreeing, underWay, signed] = [1, 2, 3, 4, 5]

interface Freight extends FreightOrder {
  id: number
  status: number
  /** Whose goods they are. */
  shop: number
  /** Who has taken it. */
  driver?: number
  /** When drivers find it, in Unix seconds. */
  offered_at: number
  /** When the goods are signed for. */
  signed_at?: number
}

/** What a driver pays for being shown an order, in yuan. */
const orderFee = 20
/** How long things take that others do, in seconds. */
const moment = 5
const newFee = (yuan: number) => addFee(platformShopId, yuan)
const isPaid = (fee: unknown) => Number(feeOf(fee)?.status === 2)

const first = {
  get_status: 0,
  guiji_status: 0,
  comment_status: 0,
  comment_star: 0,
  comment_descc: '',
  shiji_postage_status: 0,
  jishufei_status: 0,
}

/** Goods, vehicle and places are told by the rest. */
const freight = (id: number, shop: number, status: number, hours: number, more: Partial<Freight>): Freight => ({
  id,
  shop,
  status,
  order_number: `QHHY20261223${id}`,
  form_type: 2,
  merchant_name: shopById(shop)?.merchant_name,
  send_address: String(shopById(shop)?.merchant_address),
  ...first,
  offered_at: hoursAgo(hours),
  create_at: timeAgo(hours),
  pay_type: '到付',
  beizhu: '',
  ...more,
  shiji_postage: more.shiji_postage ?? more.postage,
})

const day = (days: number, hour: number) => timeAgo(-24 * days).replace(/ .*/, ` ${String(hour).padStart(2, '0')}:00`)
const zhou = { merchant_user_name: '周德海', merchant_user_phone: '13800000002' }
const small = { car: '3米8', peizhi: '厢式', xiangchang: '3.8～4.1米', zaizhong: '1.5～2.0吨', zaifang: '12.3～18.9方' }
const large = {
  car: '6米8',
  peizhi: '高栏',
  xiangchang: '6.4～7.2米',
  zaizhong: '6.0～10.0吨',
  zaifang: '35.3～43.2方',
}
const canteen = {
  get_user_danwei: '青禾县第一中学食堂',
  get_user_name: '何静',
  get_user_phone: '13800000008',
  get_user_address: '青禾县人民路 86 号，食堂后门',
}
const supermarket = {
  get_user_danwei: '万家大超市',
  get_user_name: '万国兴',
  get_user_phone: '13800000010',
  get_user_address: '青禾县人民路 20 号，东侧卸货口',
}
const rice = {
  goods_name: '桑溪镇一季稻',
  goods_num: '120袋',
  descc: '25公斤编织袋',
  good_img_thumbnail: pic('sheaf-of-rice', 'amber'),
}
const oil = {
  goods_name: '压榨菜籽油',
  goods_num: '60桶',
  descc: '纸箱，每箱两桶',
  good_img_thumbnail: pic('oil-drum', 'amber'),
}
const beans = {
  goods_name: '红芸豆',
  goods_num: '40袋',
  descc: '编织袋',
  good_img_thumbnail: pic('beans', 'red'),
}
const times = (from: number, to: number, wait = '1天') => ({
  fahuo_timea: day(from, 9),
  daohuo_time: day(to, 16),
  xiehuoshijian: wait,
})
const taken = { driver: 104 }

const farTown = {
  get_user_danwei: '成都城北粮油市场',
  get_user_name: '蒋文秀',
  get_user_phone: '13900000031',
  get_user_address: '成都市城北粮油市场 3 区 12 号',
}
const wayToTown = [
  [106.482, 29.602, '青禾县桑溪镇槐树街 12 号'],
  [106.23, 29.86, '铜梁服务区'],
  [105.87, 30.21, '潼南区'],
  [105.59, 30.49, '遂宁市'],
  [105.03, 30.58, '乐至县'],
  [104.52, 30.61, '龙泉驿区'],
  [104.07, 30.71, '成都市城北粮油市场'],
].map(([longitude, latitude, address], at) => ({
  address,
  longitude,
  latitude,
  locationQualityReport: { accuracy: 10, adviseMessage: '' },
  time: timeP(hoursAgo(100 - at * 0.8)),
}))

/** The door factory ships to those who trade in its doors. */
const factory = {
  merchant_name: '桑溪木门厂',
  merchant_user_name: '沈国梁',
  merchant_user_phone: '13800000021',
  send_address: '青禾县桑溪镇工业路 8 号',
  goods_name: '烤漆静音门',
  descc: '纸箱加护角',
  good_img_thumbnail: door('bars', 'white'),
  need_xinpian: 0,
}
const trader = {
  get_user_danwei: '永和门业贸易',
  get_user_name: '梁永和',
  get_user_phone: '13800000023',
  get_user_address: '青禾县石桥镇物流园 2 号楼',
}

const orders = table('freightOrders', (): Freight[] => [
  freight(7101, 11, published, -12, {
    ...zhou,
    ...small,
    ...canteen,
    ...beans,
    ...times(3, 3),
    create_at: timeAgo(1),
    postage: '260',
  }),
  freight(7102, 11, offered, 3, {
    ...zhou,
    ...large,
    ...supermarket,
    ...rice,
    ...times(1, 1),
    postage: '480',
    jishufei: '24',
    beizhu: '怕雨，带上篷布',
  }),
  freight(7103, 12, offered, 5, {
    merchant_user_name: '许木匠',
    merchant_user_phone: '13800000005',
    ...large,
    get_user_name: '陈阿婆',
    get_user_phone: '13800000007',
    get_user_address: '青禾县桑溪镇槐树街 7 号',
    goods_name: '实木门',
    goods_num: '6扇',
    descc: '毛毯和纸板包角',
    good_img_thumbnail: door('panels', 'walnut'),
    ...times(2, 2),
    postage: '350',
    jishufei: '18',
  }),
  freight(7104, 11, offered, 8, {
    ...zhou,
    ...small,
    ...canteen,
    ...oil,
    ...times(1, 2),
    ...taken,
    order_id: 6011,
    end_time: timeP(hoursAgo(0) + 1800),
    postage: '300',
    jishufei: '15',
  }),
  freight(7105, 11, agreeing, 20, {
    ...zhou,
    ...large,
    ...supermarket,
    ...rice,
    ...times(1, 2, '2天'),
    ...taken,
    order_id: 6024,
    postage: '520',
    jishufei: '26',
  }),
  freight(7106, 11, underWay, 30, {
    ...zhou,
    ...small,
    ...canteen,
    ...rice,
    ...times(0, 1),
    ...taken,
    order_id: 6012,
    sj_ok_time: timeAgo(6),
    postage: '280',
    shiji_postage_pay_orderid: 6013,
    jishufei: '14',
    jishu_pay_orderid: 6014,
  }),
  freight(7107, 11, signed, 120, {
    ...zhou,
    ...large,
    ...farTown,
    ...oil,
    ...times(-4, -3),
    ...taken,
    order_id: 6010,
    guiji_status: 1,
    get_status: 1,
    sj_ok_time: timeAgo(100),
    get_time: timeAgo(76),
    shiji_postage_status: 1,
    jishufei_status: 1,
    postage: '460',
    jishufei: '23',
  }),
  freight(7108, 3446, underWay, 9, {
    ...factory,
    ...large,
    ...trader,
    ...times(0, 1),
    ...taken,
    order_id: 6025,
    goods_num: '60樘',
    sj_ok_time: timeAgo(4),
    postage: '380',
    shiji_postage_pay_orderid: 6015,
    jishufei: '19',
    jishu_pay_orderid: 6016,
  }),
  freight(7109, 3446, signed, 90, {
    ...factory,
    ...large,
    ...trader,
    ...times(-3, -2),
    ...taken,
    goods_num: '24樘',
    need_xinpian: 1,
    get_status: 1,
    sj_ok_time: timeAgo(80),
    get_time: timeAgo(70),
    shiji_postage_status: 1,
    jishufei_status: 1,
    postage: '240',
    jishufei: '12',
  }),
  freight(7110, 3446, underWay, 12, {
    ...factory,
    ...small,
    ...times(0, 1),
    ...taken,
    order_id: 6026,
    get_user_danwei: '桑溪吴家牛场',
    get_user_name: '吴春生',
    get_user_phone: '13800000003',
    get_user_address: '青禾县桑溪镇后山牛场',
    goods_name: '牛栏门',
    goods_num: '8扇',
    good_img_thumbnail: pic('wood', 'sand'),
    sj_ok_time: timeAgo(3),
    postage: '120',
    shiji_postage_pay_orderid: 6017,
    jishufei: '6',
    jishu_pay_orderid: 6018,
  }),
])

const uploads = table('freightUploads', (): (FreightUpload & { order: number })[] => [
  {
    id: 1,
    order: 7106,
    create_at: timeAgo(5),
    descc: '装好了，篷布也盖上了',
    content: [pic('sheaf-of-rice', 'amber'), pic('delivery-truck', 'blue')].join('|'),
    contentb: '',
  },
  {
    id: 2,
    order: 7107,
    create_at: timeAgo(99),
    descc: '',
    content: pic('package', 'sand'),
    contentb: '/film/noodles.mp4',
  },
])

/** Where the drivers have recorded to have been, as the app tells it. */
const ways = table('freightWays', (): { order_id: number; content: string }[] => [
  { order_id: 6010, content: JSON.stringify(wayToTown) },
])

/** The goods have arrived; the shipper rates it, or pays first. */
function sign(one: Freight, time: number) {
  Object.assign(one, { status: signed, get_status: 1, get_time: formatTime(time) })
  const paid = one.shiji_postage_status && one.jishufei_status
  const page = paid ? detailOf(one) : `/pages/appmerchant/index/order/order-list?status=${signed}`
  tell(shopById(one.shop)?.user_id, paid ? '货签收了，评价一下司机' : '货签收了，运费还没付', page)
}
const detailOf = ({ id }: Freight) => `/pages/my/driverorder/driverorderdetail?id=${id}`

/** All of them as they stand now: some things only take time, and what is paid shows at the cashier's. */
function upToDate() {
  for (const one of orders) {
    if (one.status === published && one.offered_at <= now()) one.status = offered
    if (one.status === offered && isPaid(one.order_id)) one.status = agreeing
    one.shiji_postage_status ||= isPaid(one.shiji_postage_pay_orderid)
    one.jishufei_status ||= isPaid(one.jishu_pay_orderid)
    if (one.status !== underWay) continue
    if (one.guiji_status && one.shiji_postage_status && one.jishufei_status) one.signed_at ??= now() + moment
    if (!one.signed_at || one.signed_at > now()) continue
    sign(one, one.signed_at)
  }
  return orders
}

function seen({ shop, driver, offered_at, signed_at, ...order }: Freight): FreightOrder {
  if (!driver) return order
  const { chengyundanwei, staff_name, phone, car_num, car_numb } =
    drivers.find(({ user_id }) => user_id === driver) ?? {}
  return { ...order, sj: { chengyundanwei, staff_name, phone, car_num, car_numb } }
}
const listed = (page: unknown, fits: (one: Freight) => boolean) =>
  ok(paged(upToDate().filter(fits).toReversed(), page).map(seen))

const isOpen = ({ status, driver }: Freight) => status === offered && !driver
const isShipper = ({ shop }: Freight, me?: Person) => !!me && shopOf(me.id)?.id === shop
const orderOf = (id: unknown) => upToDate().find((one) => one.id === Number(id))
const byFee = (id: unknown) => upToDate().find((one) => one.order_id && one.order_id === Number(id))
/** The driver's own order. */
const drivenBy = (me: Person, id: unknown) => {
  const one = orderOf(id)
  return one?.driver === me.id ? one : undefined
}

/** Who gets the goods is known by his phone. */
const isConsignee = (one: Freight, me?: Person) =>
  !!me?.mobile && one.status >= underWay! && one.get_user_phone === me.mobile

/** All parties of an order that is under way or was carried. */
const isParty = (one: Freight, me?: Person) =>
  isShipper(one, me) || isConsignee(one, me) || (!!me && one.driver === me.id)

const gone = '订单状态已经变了，请刷新'
const missing = '没有找到订单'
const recorded = '这个订单的轨迹已经记录过了'

const ownOrder = signedIn(({ id }, { me }) => {
  const one = orderOf(id)
  if (one && isParty(one, me)) return ok(seen(one))
  return refuse(one?.driver ? '订单已经被别人接了' : missing)
})

/** For whom the goods are, and who hasn't signed for them yet. */
const toSign = (id: unknown, me: Person) => {
  const one = orderOf(id)
  return one?.status === underWay && isConsignee(one, me) ? one : undefined
}
export const sendFreightCode = ({ order_id }: Fields, me: Person) =>
  toSign(order_id, me) ? sendCode(me.mobile) : refuse('没有等您签收的货运单')
export function signForFreight({ id, code }: Fields, me: Person) {
  const one = toSign(id, me)
  if (!one) return refuse('没有等您签收的货运单')
  if (!useCode(me.mobile, code)) return refuse('验证码不对')
  sign(one, now())
  return ok(null, '收货成功')
}

/** What a form may say of an order; all else is the server's. */
const told = [
  'merchant_name',
  'merchant_user_name',
  'merchant_user_phone',
  'send_address',
  'get_user_name',
  'get_user_phone',
  'get_user_address',
  'car',
  'peizhi',
  'xiangchang',
  'zaizhong',
  'zaifang',
  'goods_name',
  'descc',
  'goods_num',
  'good_img_thumbnail',
  'fahuo_timea',
  'daohuo_time',
  'xiehuoshijian',
  'postage',
  'jishufei',
  'pay_type',
  'beizhu',
]
const toldIn = (fields: Fields) =>
  Object.fromEntries(told.filter((name) => fields[name]).map((name) => [name, String(fields[name])]))

/** Freight orders: merchants publish them, drivers carry them. */
export const freightOrderArea: Area = {
  door: {
    zizhuOrderListForPay: ({ page }) => listed(page, isOpen),
    zizhuOrderForSjList: signedIn(({ status, page }, { me }) => {
      // The delivery list only knows whether the goods are signed for: 0 or 1.
      const shown = { 0: [agreeing, underWay], 1: [signed] }[Number(status)] ?? [Number(status)]
      return listed(page, (one) => one.driver === me.id && shown.includes(one.status))
    }),
    zizhuOrderForMerList: byMerchant(({ status, page }, { id }) =>
      listed(page, (one) => one.shop === id && one.status === Number(status)),
    ),
    zizhuOrderList: signedIn(({ status, page }, { me }) =>
      listed(page, (one) => isConsignee(one, me) && one.status === (Number(status) === 3 ? signed : underWay)),
    ),
    zizhuOrderDetail(fields, context) {
      const one = orderOf(fields.id)
      if (one && isOpen(one)) return ok(seen(one))
      return ownOrder(fields, context)
    },

    upSelfOrderData: byMerchant((fields, shop) => {
      const order = toldIn(fields)
      if (!order.goods_name || !order.get_user_address) return refuse('订单内容不完整')
      const one = freight(nextId(orders), shop.id, published!, 0, order)
      orders.push({ ...one, create_at: formatTime(now()), offered_at: now() + moment })
      return ok(null, '发布成功')
    }),
    sjJiedan: signedIn(({ id }, { me }) => {
      const one = orderOf(id)
      if (me.record.is_sj !== 2) return refuse('您还不是司机')
      if (!one || !isOpen(one)) return refuse('订单已经被别人接了')
      if (isShipper(one, me)) return refuse('不能接自己发的单')
      const orderId = newFee(orderFee)
      Object.assign(one, { driver: me.id, order_id: orderId, end_time: timeP(now() + 1800) })
      tell(shopById(one.shop)?.user_id, '有司机接了你的货运单', detailOf(one))
      return ok({ orderId }, '接单成功')
    }),
    upOrderInfoFromMer: byMerchant(({ id, shiji_postage, jishufei }, shop) => {
      const one = orderOf(id)
      if (one?.shop !== shop.id) return refuse(missing)
      if (one.status !== agreeing) return refuse(gone)
      const [postage, fee] = [toCents(shiji_postage), toCents(jishufei)]
      if (!(postage > 0 && fee > 0)) return refuse('请填写运费和技术服务费')
      Object.assign(one, { shiji_postage: toYuan(postage), jishufei: toYuan(fee) })
      return ok(null, '修改成功')
    }),
    sjQueren: signedIn(({ id }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== agreeing) return refuse(one ? gone : missing)
      const [postage, fee] = [toCents(one.shiji_postage), toCents(one.jishufei)]
      if (!(postage > 0 && fee > 0)) return refuse('发货方还没有填写运费和技术服务费')
      Object.assign(one, {
        status: underWay,
        sj_ok_time: formatTime(now()),
        shiji_postage_pay_orderid: newFee(postage / 100),
        jishu_pay_orderid: newFee(fee / 100),
      })
      return ok(null, '确认成功')
    }),
    selfOrderRefund: signedIn(({ id }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== agreeing) return refuse(one ? gone : missing)
      if (one.order_id) payBack(Number(one.order_id))
      Object.assign(one, { status: offered, driver: undefined, order_id: undefined, end_time: undefined })
      return ok(null, '取消成功，服务费已退回')
    }),

    zizhuOrderLogUp: signedIn(({ id, descc, content, contentb }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== underWay) return refuse(one ? gone : missing)
      const joined = (paths: unknown) => [paths ?? []].flat().join('|')
      uploads.push({
        id: nextId(uploads),
        order: one.id,
        create_at: formatTime(now()),
        descc: String(descc ?? ''),
        content: joined(content),
        contentb: joined(contentb),
      })
      return ok(null, '上传成功')
    }),
    zizhuOrderLog: signedIn(({ id }, { me }) => {
      const one = orderOf(id)
      if (!one || !isParty(one, me)) return refuse(missing)
      return ok(uploads.filter(({ order }) => order === one.id).map(({ order, ...upload }) => upload))
    }),

    guijiForOrder: signedIn(({ order_id }, { me }) => {
      const one = byFee(order_id)
      if (!one || !isParty(one, me)) return refuse(missing)
      return ok(ways.filter((way) => way.order_id === Number(order_id)).map(({ content }) => ({ content })))
    }),
    upGuiji: signedIn(({ order_id, content }, { me }) => {
      const one = byFee(order_id)
      if (one?.driver !== me.id) return refuse(missing)
      if (one.guiji_status) return refuse(recorded)
      const way = { order_id: Number(order_id), content: String(content) }
      const old = ways.findIndex((known) => known.order_id === way.order_id)
      ways.splice(old < 0 ? ways.length : old, 1, way)
      return ok(null, '上传成功')
    }),
    // The app names the order itself here, though the field is called as above.
    upGuijiEnd: signedIn(({ order_id }, { me }) => {
      const one = drivenBy(me, order_id)
      if (!one || one.status < underWay) return refuse(missing)
      if (one.guiji_status) return refuse(recorded)
      one.guiji_status = 1
      return ok(null, '轨迹已保存')
    }),

    comment: signedIn(({ id, comment_star, comment_descc }, { me }) => {
      const one = orderOf(id)
      if (!one || !isShipper(one, me)) return refuse(missing)
      if (one.status !== signed || one.comment_status) return refuse('这个订单不能评价')
      Object.assign(one, {
        comment_status: 1,
        comment_star: Number(comment_star) || 0,
        comment_descc: String(comment_descc ?? ''),
      })
      return ok(null, '评价成功')
    }),
  },
}
