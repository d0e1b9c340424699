import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime, timeP } from '../../../src/common/time.ts'
import {
  freightAgreeing,
  freightOffered,
  freightPublished,
  freightSigned,
  freightUnderWay,
  type FreightOrder,
} from '../../../src/records/freight.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { refundOrder, type Payee } from '../../pay.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { addFee, findFee } from '../../data/fees.ts'
import { freight, orders, uploads, ways, type Freight } from '../../data/freight.ts'
import { drivers } from '../../data/freightPeople.ts'
import { notify } from '../../data/notices.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { platformShopId, findShopById, findShopByOwner } from '../../data/shops.ts'

/** What a driver pays for being shown an order, in yuan. */
const orderFee = 20
/** How long things take that others do, in seconds. */
const moment = 5
/** How long a driver may take to pay his fee, in seconds. */
const timeToPay = 1800
const newFee = (yuan: number, until?: number) => addFee(platformShopId, yuan, until)
const isPaid = (fee: unknown) => Number(findFee(fee)?.status === 2)

/** The goods have arrived; the shipper rates it, or pays first. */
function sign(one: Freight, time: number) {
  Object.assign(one, { status: freightSigned, get_status: 1, get_time: formatTime(time) })
  const paid = one.shiji_postage_status && one.jishufei_status
  tellShipper(
    one,
    paid ? '货签收了，评价一下司机' : '货签收了，运费还没付',
    paid ? detailOf(one) : sentIn(freightSigned),
  )
}
const detailOf = ({ id }: Freight) => `/pages/my/driverorder/driverorderdetail?id=${id}`
/** The shipper's orders in one state, with what he can do about them. */
const sentIn = (status: number) => `/pages/appmerchant/index/order/order-list?status=${status}`
const tellShipper = ({ shop }: Freight, title: string, page: string) => notify(findShopById(shop)?.user_id, title, page)

/** Its driver is out, and others find it again. */
function offerAgain(one: Freight, why: string) {
  Object.assign(one, { status: freightOffered, driver: undefined, order_id: undefined, end_time: undefined })
  tellShipper(one, `${why}，货运单重新等人接`, detailOf(one))
}

/** Who carries the goods gets what is paid for it; the other fees are the platform's. */
export function driverPaidBy(fee: unknown): Payee | undefined {
  const one = orders.find(({ shiji_postage_pay_orderid: id }) => id && Number(id) === Number(fee))
  const driver = drivers.find(({ user_id }) => user_id === one?.driver)
  // The balance is asked for anew there; his wallet shows the one that the app knows.
  return driver && { id: driver.user_id, name: String(driver.staff_name), page: '/pages/appmerchant/index/index3' }
}

/** All of them as they stand now: some things only take time, and what is paid shows at the cashier's. */
export function upToDate() {
  for (const one of orders) {
    if (one.status === freightPublished && one.offered_at <= nowInSeconds()) one.status = freightOffered
    if (one.status === freightOffered && isPaid(one.order_id)) {
      one.status = freightAgreeing
      tellShipper(one, '司机付了服务费，等你定运费', sentIn(freightAgreeing))
    }
    if (one.status === freightOffered && one.driver && !findFee(one.order_id)) offerAgain(one, '司机没有按时付服务费')
    one.shiji_postage_status ||= isPaid(one.shiji_postage_pay_orderid)
    one.jishufei_status ||= isPaid(one.jishu_pay_orderid)
    if (one.status !== freightUnderWay) continue
    if (one.guiji_status && one.shiji_postage_status && one.jishufei_status) one.signed_at ??= nowInSeconds() + moment
    if (!one.signed_at || one.signed_at > nowInSeconds()) continue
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
  ok(paginate(upToDate().filter(fits).toReversed(), page).map(seen))

const isOpen = ({ status, driver }: Freight) => status === freightOffered && !driver
const isShipper = ({ shop }: Freight, me?: Person) => !!me && findShopByOwner(me.id)?.id === shop
const orderOf = (id: unknown) => upToDate().find((one) => one.id === Number(id))
const byFee = (id: unknown) => upToDate().find((one) => one.order_id && one.order_id === Number(id))
/** The driver's own order. */
const drivenBy = (me: Person, id: unknown) => {
  const one = orderOf(id)
  return one?.driver === me.id ? one : undefined
}

/** Who gets the goods is known by his phone. */
const isConsignee = (one: Freight, me?: Person) =>
  !!me?.mobile && one.status >= freightUnderWay && one.get_user_phone === me.mobile

/** All parties of an order that is under way or was carried. */
const isParty = (one: Freight, me?: Person) =>
  isShipper(one, me) || isConsignee(one, me) || (!!me && one.driver === me.id)

const gone = '订单状态已经变了，请刷新'
const missing = '没有找到订单'
const recorded = '这个订单的轨迹已经记录过了'

const ownOrder = requireLogin(({ id }, { me }) => {
  const one = orderOf(id)
  if (one && isParty(one, me)) return ok(seen(one))
  return refuse(one?.driver ? '订单已经被别人接了' : missing)
})

/** For whom the goods are, and who hasn't signed for them yet. */
const toSign = (id: unknown, me: Person) => {
  const one = orderOf(id)
  return one?.status === freightUnderWay && isConsignee(one, me) ? one : undefined
}
export const sendFreightCode = ({ order_id }: Fields, me: Person) =>
  toSign(order_id, me) ? sendSmsCode(me.mobile) : refuse('没有等您签收的货运单')
export function signForFreight({ id, code }: Fields, me: Person) {
  const one = toSign(id, me)
  if (!one) return refuse('没有等您签收的货运单')
  if (!redeemSmsCode(me.mobile, code)) return refuse('验证码不对')
  sign(one, nowInSeconds())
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
const toldIn = (fields: Fields): Record<string, string | undefined> =>
  Object.fromEntries(told.filter((name) => fields[name]).map((name) => [name, String(fields[name])]))
/** Without these no driver can decide. Both forms have them. */
const needed = {
  goods_name: '货物名称',
  send_address: '发货地址',
  get_user_address: '收货地址',
  fahuo_timea: '装货时间',
  postage: '运费',
}

/** Freight orders: merchants publish them, drivers carry them. */
export const freightOrderArea: Area = {
  door: {
    zizhuOrderListForPay: ({ page }) => listed(page, isOpen),
    zizhuOrderForSjList: requireLogin(({ status, page }, { me }) => {
      // The delivery list only knows whether the goods are signed for: 0 or 1.
      const shown = { 0: [freightAgreeing, freightUnderWay], 1: [freightSigned] }[Number(status)] ?? [Number(status)]
      return listed(page, (one) => one.driver === me.id && shown.includes(one.status))
    }),
    zizhuOrderForMerList: requireMerchant(({ status, page }, { id }) =>
      listed(page, (one) => one.shop === id && one.status === Number(status)),
    ),
    zizhuOrderList: requireLogin(({ status, page }, { me }) =>
      listed(
        page,
        (one) => isConsignee(one, me) && one.status === (Number(status) === 3 ? freightSigned : freightUnderWay),
      ),
    ),
    zizhuOrderDetail(fields, context) {
      const one = orderOf(fields.id)
      if (one && isOpen(one)) return ok(seen(one))
      return ownOrder(fields, context)
    },

    upSelfOrderData: requireMerchant((fields, shop) => {
      // The short form only asks for the weight, and in one line for the vehicle.
      const { goods_num, weight, car, cheliangyaoqiu } = fields
      const order = toldIn({ ...fields, goods_num: goods_num || weight, car: car || cheliangyaoqiu })
      const open = Object.entries(needed).filter(([name]) => !order[name]?.trim())
      if (open.length) return refuse(`还没有填写${open.map(([, word]) => word).join('、')}`)
      if (!(toCents(order.postage) > 0)) return refuse('运费请填写数字')
      const one = freight(nextId(orders), shop.id, freightPublished, 0, { pay_type: '', ...order })
      orders.push({ ...one, create_at: formatTime(nowInSeconds()), offered_at: nowInSeconds() + moment })
      return ok(null, '发布成功')
    }),
    sjJiedan: requireLogin(({ id }, { me }) => {
      const one = orderOf(id)
      if (me.record.is_sj !== 2) return refuse('您还不是司机')
      if (!one || !isOpen(one)) return refuse('订单已经被别人接了')
      if (isShipper(one, me)) return refuse('不能接自己发的单')
      const until = nowInSeconds() + timeToPay
      const orderId = newFee(orderFee, until)
      Object.assign(one, { driver: me.id, order_id: orderId, end_time: timeP(until) })
      tellShipper(one, '有司机接了你的货运单', detailOf(one))
      return ok({ orderId }, '接单成功')
    }),
    upOrderInfoFromMer: requireMerchant(({ id, shiji_postage, jishufei }, shop) => {
      const one = orderOf(id)
      if (one?.shop !== shop.id) return refuse(missing)
      if (one.status !== freightAgreeing) return refuse(gone)
      const [postage, fee] = [toCents(shiji_postage), toCents(jishufei)]
      if (!(postage > 0 && fee > 0)) return refuse('请填写运费和技术服务费')
      Object.assign(one, { shiji_postage: toYuan(postage), jishufei: toYuan(fee) })
      notify(one.driver, '发货方定了运费，等你确认', `/pages/my/driverorder/freightDriver?status=${freightAgreeing}`)
      return ok(null, '修改成功')
    }),
    sjQueren: requireLogin(({ id }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== freightAgreeing) return refuse(one ? gone : missing)
      const [postage, fee] = [toCents(one.shiji_postage), toCents(one.jishufei)]
      if (!(postage > 0 && fee > 0)) return refuse('发货方还没有填写运费和技术服务费')
      Object.assign(one, {
        status: freightUnderWay,
        sj_ok_time: formatTime(nowInSeconds()),
        shiji_postage_pay_orderid: newFee(postage / 100),
        jishu_pay_orderid: newFee(fee / 100),
      })
      tellShipper(one, '司机确认了运费，等你付款', sentIn(freightUnderWay))
      const consignee = findPersonByMobile(one.get_user_phone)?.id
      notify(consignee, '有货发给你，到了请签收', `/pages/doorDupplyChain/buyWood/zhizu/zjorderdetail?id=${one.id}`)
      return ok(null, '确认成功')
    }),
    selfOrderRefund: requireLogin(({ id }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== freightAgreeing) return refuse(one ? gone : missing)
      if (one.order_id) refundOrder(Number(one.order_id))
      offerAgain(one, '司机取消了')
      return ok(null, '取消成功，服务费已退回')
    }),

    zizhuOrderLogUp: requireLogin(({ id, descc, content, contentb }, { me }) => {
      const one = drivenBy(me, id)
      if (one?.status !== freightUnderWay) return refuse(one ? gone : missing)
      const joined = (paths: unknown) => [paths ?? []].flat().join('|')
      uploads.push({
        id: nextId(uploads),
        order: one.id,
        create_at: formatTime(nowInSeconds()),
        descc: String(descc ?? ''),
        content: joined(content),
        contentb: joined(contentb),
      })
      return ok(null, '上传成功')
    }),
    zizhuOrderLog: requireLogin(({ id }, { me }) => {
      const one = orderOf(id)
      if (!one || !isParty(one, me)) return refuse(missing)
      return ok(uploads.filter(({ order }) => order === one.id).map(({ order, ...upload }) => upload))
    }),

    guijiForOrder: requireLogin(({ order_id }, { me }) => {
      const one = byFee(order_id)
      if (!one || !isParty(one, me)) return refuse(missing)
      return ok(ways.filter((way) => way.order_id === Number(order_id)).map(({ content }) => ({ content })))
    }),
    upGuiji: requireLogin(({ order_id, content }, { me }) => {
      const one = byFee(order_id)
      if (one?.driver !== me.id) return refuse(missing)
      if (one.guiji_status) return refuse(recorded)
      const way = { order_id: Number(order_id), content: String(content) }
      const old = ways.findIndex((known) => known.order_id === way.order_id)
      ways.splice(old < 0 ? ways.length : old, 1, way)
      return ok(null, '上传成功')
    }),
    // The app names the order itself here, though the field is called as above.
    upGuijiEnd: requireLogin(({ order_id }, { me }) => {
      const one = drivenBy(me, order_id)
      if (!one || one.status < freightUnderWay) return refuse(missing)
      if (one.guiji_status) return refuse(recorded)
      one.guiji_status = 1
      return ok(null, '轨迹已保存')
    }),

    comment: requireLogin(({ id, comment_star, comment_descc }, { me }) => {
      const one = orderOf(id)
      if (!one || !isShipper(one, me)) return refuse(missing)
      if (one.status !== freightSigned || one.comment_status) return refuse('这个订单不能评价')
      Object.assign(one, {
        comment_status: 1,
        comment_star: Number(comment_star) || 0,
        comment_descc: String(comment_descc ?? ''),
      })
      return ok(null, '评价成功')
    }),
  },
  payment: {
    getOrderInfoFromId: requireLogin(({ orderId }) => {
      const fee = findFee(orderId)
      return fee
        ? ok({ ...fee, merInfo: { merchant_name: findShopById(fee.shopId)?.merchant_name } })
        : refuse('付款时间已经过了')
    }),
  },
}
