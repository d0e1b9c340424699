import type { ServiceKind, SmartOrder, StaffMember } from '../../../src/areas/backOffice/smartOrders/replies.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { SmartOrderState } from '../../../src/records/smartOrderState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, okWithCode200, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { memberCode } from '../offers/members.ts'
import { hoursAgo, nextId, table } from '../../tables.ts'
import { pay, registerOrderKind } from '../../pay.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'
import { notify } from '../../data/notices.ts'
import { findPersonById, findPersonByMobile, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'

/** Services that people order with a few words. */
const kinds: ServiceKind[] = [
  {
    id: 1,
    name: '跑腿代办',
    thumb: getPicturePath('motor-scooter', 'red'),
    content: '买药、取件、排队、交费，镇上的事都能托人办。',
  },
  {
    id: 2,
    name: '上门保洁',
    thumb: getPicturePath('broom', 'teal'),
    content: '扫地、擦窗、洗油烟机。工具他们自己带。',
  },
  {
    id: 3,
    name: '家电维修',
    thumb: getPicturePath('hammer-and-wrench', 'blue'),
    content: '说清楚是什么牌子、哪里坏了，师傅好带配件。',
  },
  { id: 4, name: '搬东西', thumb: getPicturePath('package', 'amber'), content: '写上有几件、几楼、有没有电梯。' },
  {
    id: 5,
    name: '老人陪诊',
    thumb: getPicturePath('stethoscope', 'pink'),
    content: '陪着挂号、看诊、取药，再送回家。',
  },
  { id: 6, name: '农活帮手', thumb: getPicturePath('tractor', 'green'), content: '插秧、收玉米、打药。写上有几亩地。' },
  { id: 7, name: '接送孩子', thumb: getPicturePath('backpack', 'violet'), content: '写上学校、班级和放学的时间。' },
  { id: 8, name: '做席', thumb: getPicturePath('pot-of-food', 'red'), content: '写上几桌、哪天开席，菜单当面商量。' },
].map(({ content, ...kind }) => ({ ...kind, content: `<p>${content}</p><p>发布后，附近的店会来接单。</p>` }))

interface Job extends SmartOrder {
  id: number
  user_id: number
  order_status: SmartOrderState
  /** Who took it, the merchant himself or one of his staff. */
  taker?: number
}

function job(id: number, user_id: number, kind: number, order_message: string, run_time: string, more: Partial<Job>) {
  const { record, mobile } = findPersonById(user_id)!
  return {
    id,
    user_id,
    order_number: `QHZN2612${id}`,
    classify_name: kinds.find((one) => one.id === kind)!.name,
    order_message,
    order_price: '',
    order_status: SmartOrderState.open,
    run_time,
    user_name: record.user_nickname,
    user_phone: mobile,
    merchant_message_id: '',
    merchant_name: '',
    order_pay_way: '',
    ...more,
  } satisfies Job
}

const by = (shopId: number, taker: number) => ({
  merchant_message_id: shopId,
  merchant_name: findShopById(shopId)!.merchant_name,
  taker,
})
/** So many days from today, at this time. */
const at = (days: number, time: string) => `${formatTime(hoursAgo(-24 * days), 'YYYY-MM-DD')} ${time}`
const school = { address: '青禾县桑溪镇学堂路', detailed_address: '镇中学教师楼 302' }
const street = { address: '青禾县桑溪镇', detailed_address: '槐树街 20 号二楼' }
const pasture = { address: '青禾县桑溪镇南坡 6 组', detailed_address: '牛场门口' }

const jobs = table('smartOrders', (): Job[] => [
  job(8001, 101, 2, '两室一厅，擦窗户、洗油烟机，家里有只猫', at(1, '14:00'), street),
  job(8002, 101, 1, '到镇卫生院取药，单子放在门口鞋柜上', at(0, '18:00'), {
    ...street,
    ...by(11, 102),
    order_status: SmartOrderState.taken,
  }),
  job(8003, 101, 3, '洗衣机脱水时响得厉害，用了六年', at(1, '09:30'), {
    ...street,
    ...by(11, 102),
    order_status: SmartOrderState.priced,
    order_price: '80.00',
  }),
  job(8004, 101, 4, '一张旧沙发搬到楼下，没有电梯', at(-1, '10:00'), {
    ...street,
    ...by(11, 102),
    order_status: SmartOrderState.paid,
    order_price: '60.00',
    order_pay_way: PayType.weChat,
  }),
  job(8005, 101, 6, '两分地的红薯，挖出来装袋', at(-4, '08:00'), {
    ...street,
    ...by(11, 102),
    order_status: SmartOrderState.done,
    order_price: '150.00',
    order_pay_way: PayType.alipay,
  }),
  job(8006, 108, 7, '四点半在镇小学门口接一年级的女儿，送到教师楼', at(1, '16:30'), school),
  job(8007, 103, 6, '三亩青贮玉米，帮着收一天，管午饭', at(2, '07:00'), pasture),
  job(8008, 108, 5, '陪我妈去县医院复查，早上七点出门', at(1, '07:00'), {
    ...school,
    ...by(11, 101),
    order_status: SmartOrderState.taken,
  }),
  job(8009, 103, 1, '从农资店带两袋饲料上来', at(0, '19:00'), {
    ...pasture,
    ...by(11, 101),
    order_status: SmartOrderState.priced,
    order_price: '25.00',
  }),
  job(8010, 108, 2, '搬家前把旧房子打扫干净', at(-1, '13:00'), {
    ...school,
    ...by(11, 101),
    order_status: SmartOrderState.paid,
    order_price: '120.00',
    order_pay_way: PayType.weChat,
  }),
])
export const smartOrder = (id: unknown) => jobs.find((one) => one.id === Number(id))

interface Member extends StaffMember {
  id: number
  merchant_message_id: number
}
const staff = table('staff', (): Member[] => [
  { id: 1, merchant_message_id: 11, staff_name: '小满', phone: '13800000001', staff_auth: '1,2' },
  { id: 2, merchant_message_id: 11, staff_name: '何老师', phone: '13800000008', staff_auth: '2' },
])
const memberOf = (me: Person) => staff.find(({ phone }) => phone === me.mobile)
const ownMember = (me: Person, id: unknown) =>
  staff.find((one) => one.id === Number(id) && one.merchant_message_id === findShopByOwner(me.id)?.id)

/** Which states stand under a tab; its number names only one of them. */
const tabs = {
  user: {
    1: [SmartOrderState.open],
    3: [SmartOrderState.taken, SmartOrderState.priced],
    5: [SmartOrderState.paid, SmartOrderState.done],
  },
  merchant: {
    3: [SmartOrderState.open, SmartOrderState.taken, SmartOrderState.priced],
    5: [SmartOrderState.paid, SmartOrderState.done],
  },
  staff: {
    2: [SmartOrderState.open, SmartOrderState.taken],
    3: [SmartOrderState.priced],
    4: [SmartOrderState.paid],
    5: [SmartOrderState.done],
  },
} as Record<string, Record<number, SmartOrderState[]>>

function listFor(role: 'user' | 'merchant' | 'staff', tab: unknown, isMine: (one: Job) => boolean) {
  const shown = tabs[role]![Number(tab)] ?? []
  return jobs.filter((one) => shown.includes(one.order_status) && isMine(one)).toReversed()
}
/** What nobody has taken yet is there for all but who posted it. */
const orOpen = (me: Person, isMine: (one: Job) => boolean) => (one: Job) =>
  one.order_status === SmartOrderState.open ? one.user_id !== me.id : isMine(one)

const gone = '订单状态已经变了，请刷新'

const detailOf = ({ id }: Job) => `/pages/my/smart_order/smart_order_detail?id=${id}`
/** Where he who took it finds it: a merchant in his own hall, his staff in theirs. */
const hallOf = ({ taker, order_status }: Job) =>
  taker && findShopByOwner(taker)
    ? `/pages/appmerchant/grap/grap?type=${order_status === SmartOrderState.paid ? 5 : 3}`
    : `/pages/staff/smart_order/list?type=${order_status}`

/** Paid by its number, once there is a price. */
const payableJob = (id: unknown, me: Person) => {
  const found = smartOrder(id)
  return found?.user_id === me.id && found.order_status === SmartOrderState.priced ? found : undefined
}
registerOrderKind(OrderKind.smartOrder, {
  price: ({ orderid }, me) => toCents(payableJob(orderid, me)?.order_price) || '订单不用付款',
  paid({ orderid }, me) {
    const found = payableJob(orderid, me)!
    Object.assign(found, { order_status: SmartOrderState.paid, order_pay_way: PayType.weChat })
    notify(found.taker, '客户付款了，按约好的时间上门', hallOf(found))
    return found.id
  },
  shop: ({ orderid }) => smartOrder(orderid)?.merchant_message_id,
})

/** Jobs that people post in a few words, and the staff of merchants. */
export const smartOrderArea: Area = {
  auto_setOrder: {
    getOrderlist: () => ok(kinds.map(({ content, ...kind }) => kind)),
    getClassDetail({ id }) {
      const kind = kinds.find((one) => one.id === Number(id))
      return kind ? ok(kind) : refuse('没有这项服务')
    },
    createOrder: requireLogin(({ cateid, addressId, time, description }, { me }) => {
      const address = findAddress(me.id, addressId)
      const kind = kinds.find((one) => one.id === Number(cateid))
      if (!kind || !address || !description || !time) return refuse('订单内容不完整')
      const { nickname: user_name, phone: user_phone, address: place, detailed_address, lng, lat } = address
      const where = { user_name, user_phone, address: place, detailed_address }
      const one = job(nextId(jobs), me.id, Number(kind.id), String(description), String(time), where)
      jobs.push(one)
      return ok({ orderid: one.id, location: `${lng ?? ''},${lat ?? ''}` }, '下单成功')
    }),
    notice: requireLogin(({ orderid }) => (smartOrder(orderid) ? ok() : refuse('没有找到订单'))),

    getOrderCenterList: requireLogin(({ page, type, is_business }, { me }) => {
      if (!Number(is_business))
        return ok(
          paginate(
            listFor('user', type, ({ user_id }) => user_id === me.id),
            page,
          ),
        )
      const shop = findShopByOwner(me.id)
      if (!shop) return refuse('您还不是商户')
      const isMine = orOpen(me, (one) => one.merchant_message_id === shop.id)
      return ok(paginate(listFor('merchant', type, isMine), page))
    }),
    getStaffOrder: requireLogin(({ page, type }, { me }) => {
      if (!memberOf(me)) return refuse('您还不是店员')
      return ok(
        paginate(
          listFor(
            'staff',
            type,
            orOpen(me, ({ taker }) => taker === me.id),
          ),
          page,
        ),
      )
    }),
    getOrderDetail: requireLogin(({ orderid }, { me }) => {
      const one = smartOrder(orderid)
      return one?.user_id === me.id ? okWithCode200(one) : refuse('没有找到订单')
    }),
    delOrderItem: requireLogin(({ orderid }, { me }) => {
      const one = smartOrder(orderid)
      if (one?.user_id !== me.id) return refuse('没有找到订单')
      if (one.order_status !== SmartOrderState.open) return refuse(gone)
      jobs.splice(jobs.indexOf(one), 1)
      return ok(null, '取消成功')
    }),
    doGetOrder: requireLogin(({ orderid }, { me }) => {
      const one = smartOrder(orderid)
      const shopId = findShopByOwner(me.id)?.id ?? memberOf(me)?.merchant_message_id
      if (!shopId) return refuse('您还不是店员')
      if (one?.order_status !== SmartOrderState.open) return refuse('已经被别人抢了')
      if (one.user_id === me.id) return refuse('不能接自己发的单')
      Object.assign(one, by(shopId, me.id), { order_status: SmartOrderState.taken })
      notify(one.user_id, '有店接了你的单，商量好价格就能付款', detailOf(one))
      return ok(null, '抢单成功')
    }),
    // Who posted the job leaves `is_business` out; who took it doesn't.
    talkMoney: requireLogin(({ orderid, price, is_business }, { me }) => {
      const one = smartOrder(orderid)
      const posted = is_business === undefined
      if (!one || (posted ? one.user_id : one.taker) !== me.id) return refuse('没有找到订单')
      if (one.order_status !== SmartOrderState.taken && !(posted && one.order_status === SmartOrderState.priced))
        return refuse(gone)
      if (!(toCents(price) > 0)) return refuse('价格不对')
      Object.assign(one, { order_price: toYuan(toCents(price)), order_status: SmartOrderState.priced })
      if (posted) notify(one.taker, `客户定了价 ${one.order_price} 元`, hallOf(one))
      else notify(one.user_id, `接单的店报价 ${one.order_price} 元，等你付款`, detailOf(one))
      return ok(null, '设置成功')
    }),
    dopay: requireLogin(({ orderid, paytype }, { me }) => pay(me, OrderKind.smartOrder, { orderid, type: paytype })),
    doComment: requireLogin(({ orderid, discuss_content, discuss_star }, { me }) => {
      const one = smartOrder(orderid)
      if (one?.user_id !== me.id || one.order_status !== SmartOrderState.paid) return refuse('这个订单不能评价')
      if (!discuss_content || !Number(discuss_star)) return refuse('请写下评价')
      one.order_status = SmartOrderState.done
      return ok(null, '评价成功')
    }),

    loginStaff: requireLogin((_fields, { me }) => {
      const { merchant_message_id, staff_auth } = memberOf(me) ?? {}
      if (!merchant_message_id) return ok({})
      return ok({ merchant_message_id, staff_auth, code_img: memberCode(Number(merchant_message_id), me.id) })
    }),
    getStaffList: requireLogin((_fields, { me }) => {
      const shop = findShopByOwner(me.id)
      return shop ? ok(staff.filter((one) => one.merchant_message_id === shop.id)) : refuse('您还不是商户')
    }),
    getStaffDetail: requireLogin(({ staffid }, { me }) => {
      const one = ownMember(me, staffid)
      return one ? ok(one) : refuse('没有找到这个员工')
    }),
    doAddStaff: requireLogin(({ id, staff_name, phone, staff_auth }, { me }) => {
      const shop = findShopByOwner(me.id)
      if (!shop) return refuse('您还不是商户')
      const old = id ? ownMember(me, id) : undefined
      if (id && !old) return refuse('没有找到这个员工')
      if (!staff_name) return refuse('请输入员工姓名')
      if (!findPersonByMobile(phone)) return refuse('这个手机号还没有注册')
      if (staff.some((one) => one.phone === phone && one !== old)) return refuse('他已经是店员了')
      const told = { staff_name: String(staff_name), phone: String(phone), staff_auth: String(staff_auth ?? '') }
      if (old) Object.assign(old, told)
      else staff.push({ id: nextId(staff), merchant_message_id: shop.id, ...told })
      return ok(null, old ? '修改成功' : '添加成功')
    }),
    doDeleteStaff: requireLogin(({ id }, { me }) => {
      const one = ownMember(me, id)
      if (!one) return refuse('没有找到这个员工')
      staff.splice(staff.indexOf(one), 1)
      return ok(null, '删除成功')
    }),
  },
}
