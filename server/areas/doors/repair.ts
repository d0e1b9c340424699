import type { OwnRepairFirm, RepairFirm, RepairMaster, RepairOrder } from '../../../src/areas/doors/repair/repair.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { RepairState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import type { RepairApplication } from '../../../src/records/staff.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { registerOrderKind } from '../../pay.ts'
import { getDoorPicturePath, getPicturePath } from '../../pictures/paths.ts'
import { notify, notifyAboutDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopByOwner } from '../../data/shops.ts'
import { deals } from './orders.ts'

const [underReview, approved, refused] = [0, 1, 2]

/** A firm begins as somebody's application. */
interface Firm extends Pick<RepairFirm, 'merchant_img' | 'merchant_phone'> {
  id: number
  person: number
  status: number
  merchant_name: string
  master: RepairMaster
}

const region = { province: '重庆市', city: '重庆市' }
const firms = table('doorRepairFirms', (): Firm[] => [
  {
    id: 301,
    person: 124,
    status: approved,
    merchant_name: '石磊门窗维修',
    merchant_img: getPicturePath('toolbox', 'teal'),
    merchant_phone: '13800000024',
    master: {
      ...region,
      area: '江北区',
      repairName: '石磊',
      repairSex: '男',
      repairAge: '41',
      repairPhone: '13800000024',
      repairYear: '16',
      repairTime: '周一至周日(8:00-19:00)',
      repairDescc: '木门补漆、换锁、调合页，当天能修好的不过夜',
    },
  },
  {
    id: 302,
    person: 0,
    status: approved,
    merchant_name: '石桥五金快修',
    merchant_img: null,
    merchant_phone: '0771-6813021',
    master: { ...region, area: '渝北区' },
  },
  {
    id: 303,
    person: 114,
    status: refused,
    merchant_name: '田家修门铺',
    merchant_img: null,
    merchant_phone: '13800000014',
    master: { ...region, area: '江津区' },
  },
])
const firmOf = (me: Person) => firms.find((one) => one.person === me.id && one.status === approved)
const areaOf = ({ province, city, area }: RepairMaster) => [province, city, area].filter(Boolean).join('/')

/** Which repairs a buyer's tab shows. */
const buyerTabs: Record<number, RepairState[]> = {
  1: [RepairState.booked, RepairState.accepted, RepairState.turnedDown],
  2: [RepairState.repaired],
  3: [RepairState.paid],
}
/** What the order of doors says meanwhile: one repair at a time, and another when that was refused. */
const orderSays = { running: 1, repaired: 2, again: 3 }

interface Repair extends RepairOrder {
  id: number
  order_id: number
  status: RepairState
  buyer: number
  firm: number
  repair_img: string[]
  end_img: string[]
  price: string
  /** In Unix seconds. */
  repaired_at: number
  paid_at: number
  way: string
}

const repair = (
  id: number,
  order_id: number,
  buyer: number,
  status: RepairState,
  hours: number,
  repair_descc: string,
  more: Partial<Repair> = {},
): Repair => {
  const isDone = status === RepairState.repaired || status === RepairState.paid
  return {
    id,
    order_id,
    buyer,
    status,
    repair_descc,
    firm: 301,
    repair_time: `${formatTime(hoursAgo(hours - 30), 'YYYY-MM-DD')}(周${'日一二三四五六'[new Date(hoursAgo(hours - 30) * 1000).getDay()]})`,
    repair_timeb: '9:00-11:00',
    repair_address: '青禾县石桥镇木器巷 3 号',
    repair_img: [getDoorPicturePath('panels', 'walnut')],
    end_img: isDone ? [getPicturePath('hammer', 'teal'), getDoorPicturePath('panels', 'walnut')] : [],
    price: '',
    repaired_at: isDone ? hoursAgo(hours - 32) : 0,
    paid_at: status === RepairState.paid ? hoursAgo(hours - 40) : 0,
    way: status === RepairState.paid ? '微信' : '',
    ...more,
  }
}
const repairs = table('doorRepairs', (): Repair[] => [
  repair(92001, 91009, 105, RepairState.paid, 24 * 40, '门锁打不开，钥匙插进去转不动', { price: '80.00' }),
  repair(92002, 91016, 102, RepairState.paid, 72, '卷帘门卡在半路', {
    repair_address: '青禾县桑溪镇老槐树粮油铺',
    price: '260.00',
  }),
  repair(92003, 91010, 105, RepairState.repaired, 50, '大门漆面磕掉一块，要补漆', {
    price: '180.50',
    repair_timeb: '13:00-15:00',
  }),
  repair(92004, 91006, 105, RepairState.turnedDown, 40, '护墙板起翘'),
  repair(92005, 91007, 105, RepairState.accepted, 20, '门扇下沉，关门蹭地'),
  repair(92006, 91008, 105, RepairState.booked, 3, '合页响，有两副松了', {
    repair_img: [getPicturePath('nut-and-bolt', 'sand'), getDoorPicturePath('panels', 'walnut')],
  }),
  repair(92007, 91012, 123, RepairState.booked, 2, '库房两扇门的锁要换', {
    repair_address: '青禾县石桥镇物流园 2 号楼',
  }),
])
const repairOf = (id: unknown) => repairs.find((one) => one.id === Number(id))

function tellOrder({ order_id }: Repair, repair_status: number) {
  const order = deals.find(({ id }) => id === order_id)
  if (order) order.repair_status = repair_status
}

/** `tab` is the place of the buyer's tab in which it stands now: what he can do there goes by it. */
const tellBuyer = ({ id, buyer }: Repair, title: string, tab: number) =>
  notify(buyer, title, `/pages/doorDupplyChain/require/orderdetail?id=${id}&current=${tab}`)

/** A repair as one of both sees it. */
function seen(one: Repair, as: 'buyer' | 'firm'): RepairOrder {
  const { buyer, firm, repaired_at, paid_at, way, ...order } = one
  const person = findPersonById(buyer)
  return {
    ...order,
    end_time: formatTime(repaired_at),
    first_img: order.repair_img[0],
    merchant_name:
      as === 'buyer'
        ? firms.find(({ id }) => id === firm)?.merchant_name
        : (findShopByOwner(buyer)?.merchant_name ?? person?.record.user_nickname),
    mobile: person?.mobile,
  }
}
const newestFirst = (all: Repair[]) => all.toSorted((one, other) => other.id - one.id)
const pictures = (given: unknown) =>
  String(given ?? '')
    .split('|')
    .filter(Boolean)

registerOrderKind(OrderKind.doorRepair, {
  price({ order_id }, me) {
    const one = repairOf(order_id)
    if (one?.buyer !== me.id) return '没有找到这个维修单'
    return one.status === RepairState.repaired ? toCents(one.price) : '这笔款不用付了'
  },
  paid({ order_id, type }) {
    const one = repairOf(order_id)!
    Object.assign(one, {
      status: RepairState.paid,
      paid_at: nowInSeconds(),
      way: Number(type) === PayType.balance ? '余额' : '微信',
    })
    return one.id
  },
  payee({ order_id }) {
    const { person, merchant_name } = firms.find(({ id }) => id === repairOf(order_id)?.firm)!
    return { id: person, name: merchant_name, page: '/pages/doorDupplyChain/require/statistica?type=1' }
  },
})

const notFirm = '您还不是维修商家'
/** For a firm, about one of its repairs in that state. */
const ofFirm = (from: RepairState, act: (one: Repair, fields: Fields) => string | undefined) =>
  requireLogin((fields, { me }) => {
    const one = repairOf(fields.id)
    if (!one || one.firm !== firmOf(me)?.id) return refuse('没有找到这个维修单')
    const fault = one.status === from ? act(one, fields) : '维修单的状态已经变了，请刷新'
    return fault ? refuse(fault) : ok(null, '提交成功')
  })

const inMonth = (one: Repair, { year, month }: Fields) =>
  !year || formatTime(one.paid_at || one.repaired_at, 'YYYY-MM') === `${year}-${String(month).padStart(2, '0')}`
const sumOf = (all: Repair[]) => toYuan(all.reduce((cents, { price }) => cents + toCents(price), 0))

/** The operator's answer to somebody who wants to repair doors. */
export function decideRepairer({ id, status }: Fields) {
  const firm = firms.find((one) => one.id === Number(id) && one.status === underReview)
  if (!firm) return refuse('这份申请不在审核中')
  firm.status = Number(status) === approved ? approved : refused
  const yes = firm.status === approved
  notifyAboutDecision(firm.person, '维修商家申请', yes, `/pages/doorDupplyChain/require/${yes ? 'center' : 'apply'}`)
  return ok(null, yes ? '已通过' : '已拒绝')
}

const masterFields = [
  'repairName',
  'repairSex',
  'repairIds',
  'repairAge',
  'repairPhone',
  'repairYear',
  'repairTime',
  'repairDescc',
  'repairImg',
  'province',
  'city',
  'area',
]

/** Doors that were delivered are repaired by firms. */
export const doorRepairArea: Area = {
  doorRepair: {
    getRepairMer: requireLogin(() =>
      ok(
        firms
          .filter(({ status }) => status === approved)
          .map(({ id, merchant_name, merchant_img, merchant_phone, master }) => ({
            id,
            merchant_name,
            merchant_img,
            merchant_phone,
            repairInfo: { area: areaOf(master), repairTime: master.repairTime, repairDescc: master.repairDescc },
          })),
      ),
    ),
    makeOrder: requireLogin((fields, { me }) => {
      const order = deals.find((one) => one.id === Number(fields.order_id) && one.buyer === me.id)
      if (!order) return refuse('没有找到这个订单')
      if (![0, orderSays.again].includes(Number(order.repair_status))) return refuse('这个订单已经在维修了')
      const firm = firms.find((one) => one.id === Number(fields.merchant_message_id) && one.status === approved)
      if (!firm) return refuse('请选择维修公司')
      const { repair_descc, repair_time, repair_timeb, repair_address } = fields
      const repair_img = pictures(fields.repair_img)
      if (!(repair_descc && repair_time && repair_timeb && repair_address && repair_img.length))
        return refuse('请把维修信息填完整')
      const told = { repair_time, repair_timeb, repair_address, repair_img, firm: firm.id }
      const one = repair(nextId(repairs), order.id, me.id, RepairState.booked, 0, String(repair_descc), told)
      repairs.push(one)
      tellOrder(one, orderSays.running)
      notify(firm.person, '有人约你上门维修', `/pages/doorDupplyChain/require/recOrder?current=${RepairState.booked}`)
      return ok(null, '提交成功')
    }),
    merOrderList: requireLogin(({ type, page }, { me }) => {
      const own = repairs.filter((one) => one.buyer === me.id && buyerTabs[Number(type)]?.includes(one.status))
      return ok(paginate(newestFirst(own), page).map((one) => seen(one, 'buyer')))
    }),
    repairOrderDetail: requireLogin(({ id }, { me }) => {
      const one = repairOf(id)
      if (one?.buyer === me.id) return ok(seen(one, 'buyer'))
      return one && one.firm === firmOf(me)?.id ? ok(seen(one, 'firm')) : refuse('没有找到这个维修单')
    }),

    checkRepairAuth: requireLogin((_fields, { me }) => {
      const firm = firms.find(({ person }) => person === me.id)
      if (!firm || firm.status === approved) return ok({ auth: Number(Boolean(firm)) })
      const { province, city, area } = firm.master
      const info: RepairApplication = { status: firm.status, nickname: firm.merchant_name, province, city, area }
      return ok({ auth: 0, info })
    }),
    repairApply: requireLogin(({ nickname, province, city, area }, { me, request }) => {
      if (!nickname || !province) return refuse('请把申请填完整')
      const old = firms.find(({ person }) => person === me.id)
      if (old && old.status !== refused)
        return refuse(old.status === approved ? '您已经是维修商家了' : '申请正在审核中')
      const told = { merchant_name: String(nickname), master: { province, city, area }, status: underReview }
      const firm = old ?? {
        ...told,
        id: nextId(firms),
        person: me.id,
        merchant_img: null,
        merchant_phone: me.mobile,
      }
      if (old) Object.assign(old, told)
      else firms.push(firm)
      logApprovalLinks(request, `${nickname} applies to repair doors`, `repairer?id=${firm.id}`, approved, refused)
      return ok(null, '提交成功')
    }),

    repairMerInfo: requireLogin((_fields, { me }) => {
      const firm = firmOf(me)
      if (!firm) return refuse(notFirm)
      const own = repairs.filter((one) => one.firm === firm.id)
      const info: OwnRepairFirm = {
        merchant_name: firm.merchant_name,
        merchant_img: firm.merchant_img,
        staff_name: firm.master.repairName || me.record.user_nickname,
        staff_phone: firm.merchant_phone,
        getOrderMoney: sumOf(own.filter(({ status }) => status === RepairState.paid)),
        willOrderMoney: sumOf(own.filter(({ status }) => status === RepairState.repaired)),
        repair_info: firm.master,
      }
      return ok(info)
    }),
    repairInfoEdit: requireLogin(({ key, value }, { me }) => {
      const firm = firmOf(me)
      if (!firm || !masterFields.includes(String(key))) return refuse(firm ? '不能修改' : notFirm)
      Object.assign(firm.master, { [key]: String(value ?? '') })
      return ok(null, '修改成功')
    }),

    repairOrderList: requireLogin((fields, { me }) => {
      const firm = firmOf(me)
      if (!firm) return refuse(notFirm)
      const own = repairs.filter((one) => one.firm === firm.id && one.status === Number(fields.status))
      const asked = newestFirst(own.filter((one) => inMonth(one, fields)))
      return ok(paginate(asked, fields.page).map((one) => seen(one, 'firm')))
    }),
    repairOrderListMoney: requireLogin((fields, { me }) => {
      const firm = firmOf(me)
      if (!firm) return refuse(notFirm)
      const own = repairs.filter((one) => one.firm === firm.id && one.status === Number(fields.status))
      return ok(Number(sumOf(own.filter((one) => inMonth(one, fields)))))
    }),
    acceptOrder: ofFirm(RepairState.booked, (one) => {
      one.status = RepairState.accepted
      tellBuyer(one, '维修师傅接单了，会按时上门', 0)
      return undefined
    }),
    refuseOrder: ofFirm(RepairState.booked, (one) => {
      one.status = RepairState.turnedDown
      tellOrder(one, orderSays.again)
      tellBuyer(one, '维修师傅接不了这单，换一家试试', 0)
      return undefined
    }),
    repairOrderOk: ofFirm(RepairState.accepted, (one, { price, end_img }) => {
      const shown = pictures(end_img)
      if (!shown.length) return '未上传图片'
      if (!(toCents(price) > 0)) return '未填写价格'
      Object.assign(one, {
        status: RepairState.repaired,
        price: toYuan(toCents(price)),
        end_img: shown,
        repaired_at: nowInSeconds(),
      })
      tellOrder(one, orderSays.repaired)
      tellBuyer(one, '修好了，等你付款', 1)
      return undefined
    }),
    censusBalance: requireLogin(({ type, start_time, end_time }, { me }) => {
      const firm = firmOf(me)
      if (!firm) return refuse(notFirm)
      const timeOf = (one: Repair) => one.paid_at || one.repaired_at
      const dayOf = (one: Repair) => formatTime(timeOf(one), 'YYYY-MM-DD')
      const wanted = Number(type) === 2 ? RepairState.repaired : RepairState.paid
      const own = repairs.filter((one) => one.firm === firm.id && one.status === wanted)
      const found = own.filter(
        (one) => (!start_time || dayOf(one) >= start_time) && (!end_time || dayOf(one) <= end_time),
      )
      return ok({
        today_money: sumOf(own.filter((one) => dayOf(one) === formatTime(nowInSeconds(), 'YYYY-MM-DD'))),
        count: found.length,
        money: sumOf(found),
        list: newestFirst(found).map((one) => ({
          order_num: `QHWX2612${one.id}`,
          order_pay_way: one.way || '待支付',
          end_time: formatTime(timeOf(one)),
          price: one.price,
        })),
      })
    }),
  },
}
