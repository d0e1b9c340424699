/*
 * Keeps repair companies and their repair orders in in-memory tables and serves the API methods
 * that buyers and companies use on them. A repair starts as booked, and the company then turns it
 * down or accepts it, marks it repaired with photos and a price, and the payment handler
 * registered here sets it to paid. Booking, refusing and finishing a repair also update
 * `repair_status` of the door order, which decides whether the buyer may book again. Company
 * methods first look up the caller's approved company, so an application gives no access until
 * `decideRepairCompanyApplication` approves it.
 */
import type {
  OwnRepairCompany,
  RepairCompany,
  RepairOrder,
  RepairTechnician,
} from '../../../src/areas/doors/repair/repair.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { RepairState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import type { RepairApplication } from '../../../src/records/staff.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { doorOrders } from '../../data/doorOrders.ts'
import { notifyUser, notifyApplicantOfDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopByOwner } from '../../data/shops.ts'
import { registerOrderKind } from '../../pay.ts'
import { getDoorPicturePath, getPicturePath } from '../../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

/** Values of a repair company's `status`. */
const [underReview, approved, refused] = [0, 1, 2]

/** A repair company, or an application that the operator hasn't approved. */
interface Company extends Pick<RepairCompany, 'merchant_img' | 'merchant_phone'> {
  id: number
  ownerId: number
  status: number
  merchant_name: string
  /**
   * Replaced as a whole when a refused applicant applies again, but edited key by key in
   * `repairInfoEdit`.
   */
  technician: RepairTechnician
}

const region = { province: '重庆市', city: '重庆市' }
const companies = table('doorRepairFirms', (): Company[] => [
  {
    id: 302,
    ownerId: 0,
    status: approved,
    merchant_name: '石桥五金快修',
    merchant_img: null,
    merchant_phone: '0771-6813021',
    technician: { ...region, area: '渝北区' },
  },
  {
    id: 301,
    ownerId: 124,
    status: approved,
    merchant_name: '石磊门窗维修',
    merchant_img: getPicturePath('toolbox', 'teal'),
    merchant_phone: '13800000024',
    technician: {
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
    id: 303,
    ownerId: 114,
    status: refused,
    merchant_name: '田家修门铺',
    merchant_img: null,
    merchant_phone: '13800000014',
    technician: { ...region, area: '江津区' },
  },
])
/**
 * Refused and pending applicants give undefined here, so they count as having no company. Callers
 * that compare `?.id` with a repair's `companyId` rely on this: undefined never equals a numeric
 * id.
 */
const findApprovedRepairCompany = (owner: Person) =>
  companies.find((company) => company.ownerId === owner.id && company.status === approved)
/**
 * Skips missing parts, so a technician without an area gives 重庆市/重庆市 with no trailing slash.
 */
const formatServiceRegion = ({ province, city, area }: RepairTechnician) =>
  [province, city, area].filter(Boolean).join('/')

/** Repair statuses in each tab of the buyer's order list. The app sends the tab's key as `type`. */
const buyerTabStatuses: Record<number, RepairState[]> = {
  1: [RepairState.booked, RepairState.accepted, RepairState.turnedDown],
  2: [RepairState.repaired],
  3: [RepairState.paid],
}

/** Values of `repair_status` in a door order. After a refusal, the buyer can book another repair. */
const doorOrderRepairStatus = { none: 0, inProgress: 1, repaired: 2, refused: 3 }

/** A repair order with the data that only the server needs. */
interface Repair extends RepairOrder {
  id: number
  order_id: number
  status: RepairState
  buyerId: number
  companyId: number
  repair_img: string[]
  /**
   * Empty until `repairOrderOk` stores the photos of the finished work.
   */
  end_img: string[]
  /**
   * Amount in yuan as text, empty until the company finishes the repair. Sums and payments convert
   * it to cents first.
   */
  price: string
  /** Unix time in seconds, or 0 before the repair is finished. */
  repairedAt: number
  /** Unix time in seconds, or 0 before the buyer has paid. */
  paidAt: number
  /**
   * Empty until the buyer has paid. `censusBalance` relies on this to show 待支付 for unpaid repairs.
   */
  paymentMethod: string
}

/** Formats a Unix time as a date with its weekday: 2026-03-05(周四). */
function formatDateWithWeekday(unixTime: number) {
  // `getDay` returns 0 for Sunday, so the string must start with 日. For 2026-03-05 it returns 4,
  // which picks 四.
  const weekdaysFromSunday = '日一二三四五六'
  const date = new Date(unixTime * 1000)
  return `${formatTime(unixTime, 'YYYY-MM-DD')}(周${weekdaysFromSunday[date.getDay()]})`
}

/**
 * Builds both the sample repairs and real bookings. `otherValues` is spread last, so it replaces
 * any default, including the sample company 301, address and visit time. A real booking must
 * therefore pass all of these itself, as `makeOrder` does.
 */
function createRepairOrder(
  id: number,
  order_id: number,
  buyerId: number,
  status: RepairState,
  hoursSinceBooking: number,
  repair_descc: string,
  otherValues: Partial<Repair> = {},
): Repair {
  const isPaid = status === RepairState.paid
  // A paid repair is also a finished one, so it needs the result photos and the finish time too.
  const isFinished = status === RepairState.repaired || isPaid
  // In the sample data, a repair starts 30 hours after the booking and takes two hours. The buyer pays 8 hours after
  // the repair.
  const hoursSinceStart = hoursSinceBooking - 30
  // With 72 hours since the booking, the repair started 42 hours ago, was finished 40 hours ago
  // and was paid 32 hours ago. With 3 hours, the start is -27 hours ago, which puts the visit 27
  // hours in the future.
  return {
    id,
    order_id,
    buyerId,
    status,
    repair_descc,
    companyId: 301,
    repair_time: formatDateWithWeekday(hoursAgo(hoursSinceStart)),
    repair_timeb: '9:00-11:00',
    repair_address: '青禾县石桥镇木器巷 3 号',
    repair_img: [getDoorPicturePath('panels', 'walnut')],
    end_img: isFinished ? [getPicturePath('hammer', 'teal'), getDoorPicturePath('panels', 'walnut')] : [],
    price: '',
    repairedAt: isFinished ? hoursAgo(hoursSinceStart - 2) : 0,
    paidAt: isPaid ? hoursAgo(hoursSinceStart - 10) : 0,
    paymentMethod: isPaid ? '微信' : '',
    ...otherValues,
  }
}
/**
 * No entry sets `companyId`, so all sample repairs belong to company 301, whose owner is user 124.
 * The fifth argument is the age of the booking in hours, and it must be large enough for the
 * status: a repaired order needs more than 32 and a paid one more than 40, or its times would lie
 * in the future.
 */
export const repairs = table('doorRepairs', (): Repair[] => [
  createRepairOrder(92001, 91009, 105, RepairState.paid, 24 * 40, '门锁打不开，钥匙插进去转不动', { price: '80.00' }),
  createRepairOrder(92002, 91016, 102, RepairState.paid, 72, '卷帘门卡在半路', {
    repair_address: '青禾县桑溪镇老槐树粮油铺',
    price: '260.00',
  }),
  createRepairOrder(92003, 91010, 105, RepairState.repaired, 50, '大门漆面磕掉一块，要补漆', {
    price: '180.50',
    repair_timeb: '13:00-15:00',
  }),
  createRepairOrder(92004, 91006, 105, RepairState.turnedDown, 40, '护墙板起翘'),
  createRepairOrder(92005, 91007, 105, RepairState.accepted, 20, '门扇下沉，关门蹭地'),
  createRepairOrder(92006, 91008, 105, RepairState.booked, 3, '合页响，有两副松了', {
    repair_img: [getPicturePath('nut-and-bolt', 'sand'), getDoorPicturePath('panels', 'walnut')],
  }),
  createRepairOrder(92007, 91012, 123, RepairState.booked, 2, '库房两扇门的锁要换', {
    repair_address: '青禾县石桥镇物流园 2 号楼',
  }),
])
/**
 * Accepts the id as text or number. A missing or malformed id becomes NaN, which equals nothing,
 * so the result is undefined.
 */
export const findRepairOrder = (id: unknown) => repairs.find((repair) => repair.id === Number(id))

function updateDoorOrderRepairStatus({ order_id: doorOrderId }: Repair, repairStatus: number) {
  const doorOrder = doorOrders.find(({ id }) => id === doorOrderId)
  // Does nothing if the door order doesn't exist, so the repair itself can still change its
  // status.
  if (doorOrder) doorOrder.repair_status = repairStatus
}

/** Notifies the buyer about a repair. `tab` is the tab that contains the repair in the buyer's order list. */
const notifyRepairBuyer = ({ id, buyerId }: Repair, title: string, tab: number) =>
  notifyUser(buyerId, title, `/pages/doorDupplyChain/require/orderdetail?id=${id}&current=${tab}`)

/** Returns the repair data that the app receives. Buyers see the company's name, and companies the buyer's name. */
function getRepairOrderFor(viewer: 'buyer' | 'company', repair: Repair): RepairOrder {
  // Leave out the data that only the server needs.
  const { buyerId, companyId, repairedAt, paidAt, paymentMethod, ...order } = repair
  const buyer = findPersonById(buyerId)
  const companyName = companies.find(({ id }) => id === companyId)?.merchant_name
  // Prefers the name of the buyer's shop and falls back to the nickname for buyers without one.
  const buyerName = findShopByOwner(buyerId)?.merchant_name ?? buyer?.record.user_nickname
  // `merchant_name` always names the other side, so its meaning depends on the viewer. `mobile` is
  // the buyer's number for both viewers.
  return {
    ...order,
    end_time: formatTime(repairedAt),
    first_img: order.repair_img[0],
    merchant_name: viewer === 'buyer' ? companyName : buyerName,
    mobile: buyer?.mobile,
  }
}
/** Sorts repairs from newest to oldest. Newer repairs have higher ids. */
const sortRepairsNewestFirst = (unsortedRepairs: Repair[]) => unsortedRepairs.toSorted((a, b) => b.id - a.id)

/**
 * Splits a list such as `a.png||b.png` into two paths. The filter is needed because splitting an
 * empty string gives one empty entry; with it, a missing value yields an empty array, and callers
 * can test `length`.
 */
const splitPicturePaths = (joinedPaths: unknown) =>
  String(joinedPaths ?? '')
    .split('|')
    .filter(Boolean)

// Connects repairs to the shared payment code, which finds these handlers by order kind.
// `order_id` is the repair's id here, not the id of the door order.
registerOrderKind(OrderKind.doorRepair, {
  getPriceOrError({ order_id }, me) {
    const repair = findRepairOrder(order_id)
    // Also covers an unknown id, because the missing repair's `buyerId` is undefined and differs
    // from the user's id.
    if (repair?.buyerId !== me.id) return '没有找到这个维修单'
    // A number is the price in cents and a string is an error message. Only repaired orders can be
    // paid: earlier ones have no price yet, and paid ones must not be charged twice.
    return repair.status === RepairState.repaired ? toCents(repair.price) : '这笔款不用付了'
  },
  onPaid({ order_id, type }) {
    // Requires an existing repair, since an unknown id would throw on the next line. The door
    // order isn't touched, so its `repair_status` stays at repaired after the payment.
    const repair = findRepairOrder(order_id)!
    repair.status = RepairState.paid
    repair.paidAt = nowInSeconds()
    repair.paymentMethod = Number(type) === PayType.balance ? '余额' : '微信'
    return repair.id
  },
  findPayee({ order_id }) {
    const repair = findRepairOrder(order_id)
    const company = companies.find(({ id }) => id === repair?.companyId)!
    return {
      id: company.ownerId,
      name: company.merchant_name,
      page: '/pages/doorDupplyChain/require/statistica?type=1',
    }
  },
})

const notRepairCompanyMessage = '您还不是维修商家'

/**
 * Creates an API method that lets a repair company update one of its orders. The method refuses orders that don't have
 * the required status. `updateRepair` returns an error message if the request is invalid.
 */
const createRepairUpdateMethod = (
  requiredStatus: RepairState,
  updateRepair: (repair: Repair, fields: Fields) => string | undefined,
) =>
  requireLogin((fields, { me }) => {
    const repair = findRepairOrder(fields.id)
    // A user without an approved company has an undefined id here and is refused like someone who
    // asks for another company's repair.
    if (!repair || repair.companyId !== findApprovedRepairCompany(me)?.id) return refuse('没有找到这个维修单')
    // Makes repeated requests harmless. After `acceptOrder` succeeds once, the repair is no longer
    // booked, so a second `acceptOrder` or a late `refuseOrder` is refused.
    if (repair.status !== requiredStatus) return refuse('维修单的状态已经变了，请刷新')
    // An error only changes the reply and undoes nothing, so `updateRepair` has to finish its
    // checks before it modifies the repair.
    const error = updateRepair(repair, fields)
    return error ? refuse(error) : ok(null, '提交成功')
  })

/** Returns when the buyer paid for the repair or, if it is still unpaid, when it was finished. */
const getPaymentOrFinishTime = ({ paidAt, repairedAt }: Repair) => paidAt || repairedAt

/** Returns a company's repairs with the requested status. If the request names a month, returns only that month's. */
function getCompanyRepairs(company: Company, { status, year, month }: Fields) {
  // Pads the month to match the `YYYY-MM` format: year 2026 and month 3 give 2026-03. Without a
  // year, the month is ignored and the repairs of all months are returned.
  const requestedMonth = year ? `${year}-${String(month).padStart(2, '0')}` : undefined
  const companyRepairs = repairs.filter((repair) => repair.companyId === company.id && repair.status === Number(status))
  if (!requestedMonth) return companyRepairs
  return companyRepairs.filter((repair) => formatTime(getPaymentOrFinishTime(repair), 'YYYY-MM') === requestedMonth)
}
/**
 * Adds whole cents, because adding yuan as fractions would collect rounding errors. Prices of
 * 80.00 and 260.00 become 8000 + 26000 = 34000 cents, or 340 yuan. An empty list gives zero.
 */
const getTotalRepairPriceInYuan = (pricedRepairs: Repair[]) =>
  toYuan(pricedRepairs.reduce((cents, { price }) => cents + toCents(price), 0))

/** Approves or refuses an application to become a repair company, as the operator does in production. */
export function decideRepairCompanyApplication({ id, status }: Fields) {
  // Finds only applications under review, so a decision can't be repeated or reversed by calling
  // this again.
  const company = companies.find((applicant) => applicant.id === Number(id) && applicant.status === underReview)
  if (!company) return refuse('这份申请不在审核中')
  // Any status other than approved counts as a refusal.
  const isApproved = Number(status) === approved
  company.status = isApproved ? approved : refused
  const nextPage = `/pages/doorDupplyChain/require/${isApproved ? 'center' : 'apply'}`
  notifyApplicantOfDecision(company.ownerId, '维修商家申请', isApproved, nextPage)
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/** Fields that the company can edit in its technician's profile. */
const editableTechnicianFields = [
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

/** API methods for booking door repairs, and for the companies that repair the doors. */
export const doorRepairArea: Area = {
  doorRepair: {
    getRepairMer: requireLogin(() => {
      const approvedCompanies = companies.filter(({ status }) => status === approved)
      return ok(
        approvedCompanies.map(({ id, merchant_name, merchant_img, merchant_phone, technician }) => ({
          id,
          merchant_name,
          merchant_img,
          merchant_phone,
          repairInfo: {
            area: formatServiceRegion(technician),
            repairTime: technician.repairTime,
            repairDescc: technician.repairDescc,
          },
        })),
      )
    }),
    makeOrder: requireLogin((fields, { me }) => {
      const doorOrder = doorOrders.find((deal) => deal.id === Number(fields.order_id) && deal.buyer === me.id)
      if (!doorOrder) return refuse('没有找到这个订单')
      const repairStatus = Number(doorOrder.repair_status)
      // A finished repair blocks further bookings for the same door order just like one in
      // progress. Only a refusal opens it again.
      const canBookRepair =
        repairStatus === doorOrderRepairStatus.none || repairStatus === doorOrderRepairStatus.refused
      if (!canBookRepair) return refuse('这个订单已经在维修了')

      // Checks the status too, because the table also holds refused and pending applicants.
      const company = companies.find(
        ({ id, status }) => id === Number(fields.merchant_message_id) && status === approved,
      )
      if (!company) return refuse('请选择维修公司')

      const { repair_descc, repair_time, repair_timeb, repair_address } = fields
      const repair_img = splitPicturePaths(fields.repair_img)
      // Tests the length of `repair_img` because an empty array is truthy. At least one picture is
      // required.
      const isComplete = repair_descc && repair_time && repair_timeb && repair_address && repair_img.length
      if (!isComplete) return refuse('请把维修信息填完整')

      // The age of 0 hours has no effect on the stored data: a booked repair has no finish or
      // payment time, and the computed visit time is replaced by the buyer's choice.
      const repair = createRepairOrder(nextId(), doorOrder.id, me.id, RepairState.booked, 0, String(repair_descc), {
        repair_time,
        repair_timeb,
        repair_address,
        repair_img,
        companyId: company.id,
      })
      repairs.push(repair)
      // Blocks a second booking for this door order until the company refuses this one.
      updateDoorOrderRepairStatus(repair, doorOrderRepairStatus.inProgress)
      const newOrdersPage = `/pages/doorDupplyChain/require/recOrder?current=${RepairState.booked}`
      notifyUser(company.ownerId, '有人约你上门维修', newOrdersPage)
      return ok(null, '提交成功')
    }),
    merOrderList: requireLogin(({ type, page }, { me }) => {
      // An unknown `type` has no entry in `buyerTabStatuses`, so the optional chaining yields an
      // empty list instead of an error.
      const tabRepairs = repairs.filter(
        ({ buyerId, status }) => buyerId === me.id && buyerTabStatuses[Number(type)]?.includes(status),
      )
      return ok(paginate(sortRepairsNewestFirst(tabRepairs), page).map((repair) => getRepairOrderFor('buyer', repair)))
    }),
    repairOrderDetail: requireLogin(({ id }, { me }) => {
      const repair = findRepairOrder(id)
      if (!repair) return refuse('没有找到这个维修单')
      if (repair.buyerId === me.id) return ok(getRepairOrderFor('buyer', repair))
      // A user can be a buyer and own a company, so the buyer's view is tried first and the
      // company's view second.
      if (repair.companyId === findApprovedRepairCompany(me)?.id) return ok(getRepairOrderFor('company', repair))
      return refuse('没有找到这个维修单')
    }),

    checkRepairAuth: requireLogin((_fields, { me }) => {
      // Looks the company up by owner whatever its status, so that the app can show a pending or
      // refused application with its values. `info` is left out if the user has never applied.
      const company = companies.find(({ ownerId }) => ownerId === me.id)
      if (!company) return ok({ auth: 0 })
      if (company.status === approved) return ok({ auth: 1 })
      const { province, city, area } = company.technician
      const info: RepairApplication = { status: company.status, nickname: company.merchant_name, province, city, area }
      return ok({ auth: 0, info })
    }),
    repairApply: requireLogin(({ nickname, province, city, area }, { me, request }) => {
      if (!nickname || !province) return refuse('请把申请填完整')
      const previousCompany = companies.find(({ ownerId }) => ownerId === me.id)
      if (previousCompany?.status === approved) return refuse('您已经是维修商家了')
      if (previousCompany?.status === underReview) return refuse('申请正在审核中')

      // Holds just the values that a new application replaces. The status is part of it, so a
      // refused applicant goes back under review.
      const application = {
        merchant_name: String(nickname),
        technician: { province, city, area },
        status: underReview,
      }
      const company = previousCompany ?? {
        ...application,
        id: nextId(),
        ownerId: me.id,
        merchant_img: null,
        merchant_phone: me.mobile,
      }
      // Updates a refused application in place, which keeps its id, picture and phone number and
      // leaves one entry per owner. User 114, for example, applies again under id 303. `company`
      // is the same object then, so the approval links below carry the right id.
      if (previousCompany) Object.assign(previousCompany, application)
      else companies.push(company)
      logApprovalLinks(request, `${nickname} applies to repair doors`, `repairer?id=${company.id}`, approved, refused)
      return ok(null, '提交成功')
    }),

    repairMerInfo: requireLogin((_fields, { me }) => {
      const company = findApprovedRepairCompany(me)
      if (!company) return refuse(notRepairCompanyMessage)
      const info: OwnRepairCompany = {
        merchant_name: company.merchant_name,
        merchant_img: company.merchant_img,
        staff_name: company.technician.repairName || me.record.user_nickname,
        staff_phone: company.merchant_phone,
        getOrderMoney: getTotalRepairPriceInYuan(getCompanyRepairs(company, { status: RepairState.paid })),
        willOrderMoney: getTotalRepairPriceInYuan(getCompanyRepairs(company, { status: RepairState.repaired })),
        repair_info: company.technician,
      }
      return ok(info)
    }),
    repairInfoEdit: requireLogin(({ key, value }, { me }) => {
      const company = findApprovedRepairCompany(me)
      if (!company) return refuse(notRepairCompanyMessage)
      // The key comes from the request and is written straight into the technician's profile, so
      // this list is what limits the fields a company can change.
      if (!editableTechnicianFields.includes(String(key))) return refuse('不能修改')
      Object.assign(company.technician, { [key]: String(value ?? '') })
      return ok(null, '修改成功')
    }),

    repairOrderList: requireLogin((fields, { me }) => {
      const company = findApprovedRepairCompany(me)
      if (!company) return refuse(notRepairCompanyMessage)
      const companyRepairs = sortRepairsNewestFirst(getCompanyRepairs(company, fields))
      return ok(paginate(companyRepairs, fields.page).map((repair) => getRepairOrderFor('company', repair)))
    }),
    repairOrderListMoney: requireLogin((fields, { me }) => {
      const company = findApprovedRepairCompany(me)
      if (!company) return refuse(notRepairCompanyMessage)
      // Converts the total to a number, unlike `repairMerInfo` and `censusBalance`, which pass on
      // the result of `toYuan` unchanged.
      return ok(Number(getTotalRepairPriceInYuan(getCompanyRepairs(company, fields))))
    }),
    acceptOrder: createRepairUpdateMethod(RepairState.booked, (repair) => {
      repair.status = RepairState.accepted
      // The tab is counted from 0, while the keys of `buyerTabStatuses` start at 1. Tab 0
      // therefore matches key 1, which holds booked, accepted and refused repairs.
      notifyRepairBuyer(repair, '维修师傅接单了，会按时上门', 0)
      return undefined
    }),
    refuseOrder: createRepairUpdateMethod(RepairState.booked, (repair) => {
      repair.status = RepairState.turnedDown
      // Lets the buyer book another repair for the door order. The refused one stays in the table
      // and in the buyer's list.
      updateDoorOrderRepairStatus(repair, doorOrderRepairStatus.refused)
      notifyRepairBuyer(repair, '维修师傅接不了这单，换一家试试', 0)
      return undefined
    }),
    repairOrderOk: createRepairUpdateMethod(RepairState.accepted, (repair, { price, end_img }) => {
      const resultPhotos = splitPicturePaths(end_img)
      if (!resultPhotos.length) return '未上传图片'
      const hasPrice = toCents(price) > 0
      if (!hasPrice) return '未填写价格'
      repair.status = RepairState.repaired
      // Converting to cents and back stores the price in the format of `toYuan`, whatever notation
      // the company typed.
      repair.price = toYuan(toCents(price))
      repair.end_img = resultPhotos
      repair.repairedAt = nowInSeconds()
      updateDoorOrderRepairStatus(repair, doorOrderRepairStatus.repaired)
      notifyRepairBuyer(repair, '修好了，等你付款', 1)
      return undefined
    }),
    censusBalance: requireLogin(({ type, start_time: firstDay, end_time: lastDay }, { me }) => {
      const company = findApprovedRepairCompany(me)
      if (!company) return refuse(notRepairCompanyMessage)
      // `type` is 1 for paid and 2 for unpaid repairs.
      const status = Number(type) === 2 ? RepairState.repaired : RepairState.paid
      // Unfinished repairs are never included, so each one here has a finish or payment time to
      // compare.
      const allRepairs = getCompanyRepairs(company, { status })

      const getDay = (repair: Repair) => formatTime(getPaymentOrFinishTime(repair), 'YYYY-MM-DD')
      const today = formatTime(nowInSeconds(), 'YYYY-MM-DD')
      const todaysRepairs = allRepairs.filter((repair) => getDay(repair) === today)
      const repairsInPeriod = allRepairs.filter((repair) => {
        const day = getDay(repair)
        // Compares the days as text, which matches calendar order because `YYYY-MM-DD` has fixed
        // widths. Both limits are inclusive, and a missing one leaves that side open. From
        // 2026-03-01 to 2026-03-05, a repair paid on the 5th still counts.
        return (!firstDay || day >= firstDay) && (!lastDay || day <= lastDay)
      })
      // `today_money` ignores the requested period, while `count`, `money` and `list` all describe
      // the same filtered repairs.
      return ok({
        today_money: getTotalRepairPriceInYuan(todaysRepairs),
        count: repairsInPeriod.length,
        money: getTotalRepairPriceInYuan(repairsInPeriod),
        list: sortRepairsNewestFirst(repairsInPeriod).map((repair) => ({
          order_num: `QHWX2612${repair.id}`,
          order_pay_way: repair.paymentMethod || '待支付',
          end_time: formatTime(getPaymentOrFinishTime(repair)),
          price: repair.price,
        })),
      })
    }),
  },
}
