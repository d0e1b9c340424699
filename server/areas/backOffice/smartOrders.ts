/*
 * Runs the life of a smart order and manages the employees who can take such orders. An order
 * moves from open to taken (`doGetOrder`), priced (`talkMoney`), paid (the `onPaid` callback) and
 * done (`doComment`), and each step checks the current state before it changes the order. The
 * handlers share the `smartOrders` and `employees` arrays and change their entries in place.
 * Customers, merchants and employees see the same orders through different tabs and visibility
 * rules. After a step that concerns the other side, that side gets a notice with a link to the
 * order or its list.
 */
import type { Employee, ServiceType, SmartOrder } from '../../../src/areas/backOffice/smartOrders/replies.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { SmartOrderState } from '../../../src/records/smartOrderState.ts'
import { ok, okWithCode200, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonById, findPersonByMobile, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { startPayment, registerOrderKind } from '../../pay.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { hoursAgo, nextId, table } from '../../tables.ts'
import { getMembershipQrCodePath } from '../offers/members.ts'

/** Services that customers can request with a smart order, a job that merchants and their employees can take. */
const serviceTypes: ServiceType[] = [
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
    name: '上门维修',
    thumb: getPicturePath('hammer-and-wrench', 'blue'),
    content: '家电、门锁、水管都能修。说清楚是什么牌子、哪里坏了，师傅好带配件。',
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
].map((serviceType) => ({
  ...serviceType,
  content: `<p>${serviceType.content}</p><p>发布后，附近的店会来接单。</p>`,
}))

/**
 * Converts the ID because requests may send it as text: '3' finds the same service as 3. Text that
 * isn't a number becomes NaN, which equals nothing, so the result is undefined.
 */
const findServiceType = (serviceTypeId: unknown) => serviceTypes.find(({ id }) => id === Number(serviceTypeId))

/**
 * `merchant_message_id` (the shop) and `takerId` (the person) are set together when somebody takes
 * the order. The merchant's list goes by the shop, the employee's list by the person.
 */
interface StoredSmartOrder extends SmartOrder {
  id: number
  user_id: number
  order_status: SmartOrderState
  /** ID of the user who took the order: a merchant or an employee. */
  takerId?: number
}

/** Creates a smart order. By default, nobody has taken the order yet. `otherFields` overrides the default fields. */
function createSmartOrder(
  id: number,
  customerId: number,
  serviceTypeId: number,
  description: string,
  serviceTime: string,
  otherFields: Partial<StoredSmartOrder>,
): StoredSmartOrder {
  // The customer must exist, or this line throws. The account's nickname and mobile number are
  // only defaults: `createOrder` replaces them with the contact details of the chosen address.
  const { record, mobile } = findPersonById(customerId)!
  return {
    id,
    user_id: customerId,
    order_number: `QHZN2612${id}`,
    classify_name: findServiceType(serviceTypeId)!.name,
    order_message: description,
    order_price: '',
    order_status: SmartOrderState.open,
    run_time: serviceTime,
    user_name: record.user_nickname,
    user_phone: mobile,
    merchant_message_id: '',
    merchant_name: '',
    order_pay_way: '',
    ...otherFields,
  }
}

/** Returns the order fields that say which shop has taken an order, and which owner or employee did it. */
const createOrderTakerFields = (shopId: number, takerId: number) => ({
  merchant_message_id: shopId,
  merchant_name: findShopById(shopId)!.merchant_name,
  takerId,
})

/** Returns the service time of a sample order. `daysFromToday` is -1 for yesterday and 1 for tomorrow. */
function formatSampleServiceTime(daysFromToday: number, time: string) {
  // `hoursAgo` counts backwards, so the sign is flipped in the next step. For tomorrow, 24 * 1 =
  // 24 becomes `hoursAgo(-24)`. For four days ago, -96 becomes `hoursAgo(96)`.
  const hoursFromNow = 24 * daysFromToday
  const date = formatTime(hoursAgo(-hoursFromNow), 'YYYY-MM-DD')
  return `${date} ${time}`
}

/**
 * Each address belongs to one sample customer: school to 108, home to 101 and farm to 103. They
 * are spread into `otherFields`, so keep the keys equal to the order's field names.
 */
const schoolAddress = { address: '青禾县桑溪镇学堂路', detailed_address: '镇中学教师楼 302' }
const homeAddress = { address: '青禾县桑溪镇', detailed_address: '槐树街 20 号二楼' }
const farmAddress = { address: '青禾县桑溪镇南坡 6 组', detailed_address: '牛场门口' }

/**
 * Customer 101 has one order in each state, from 8001 (open) to 8005 (done), so every customer tab
 * has content. Keep the oldest order first: new orders are pushed to the end, and the lists
 * reverse this sequence.
 */
const smartOrders = table('smartOrders', (): StoredSmartOrder[] => [
  createSmartOrder(
    8001,
    101,
    2,
    '两室一厅，擦窗户、洗油烟机，家里有只猫',
    formatSampleServiceTime(1, '14:00'),
    homeAddress,
  ),
  createSmartOrder(8002, 101, 1, '到镇卫生院取药，单子放在门口鞋柜上', formatSampleServiceTime(0, '18:00'), {
    ...homeAddress,
    ...createOrderTakerFields(11, 102),
    order_status: SmartOrderState.taken,
  }),
  createSmartOrder(8003, 101, 3, '洗衣机脱水时响得厉害，用了六年', formatSampleServiceTime(1, '09:30'), {
    ...homeAddress,
    ...createOrderTakerFields(11, 102),
    order_status: SmartOrderState.priced,
    order_price: '80.00',
  }),
  createSmartOrder(8004, 101, 4, '一张旧沙发搬到楼下，没有电梯', formatSampleServiceTime(-1, '10:00'), {
    ...homeAddress,
    ...createOrderTakerFields(11, 102),
    order_status: SmartOrderState.paid,
    order_price: '60.00',
    order_pay_way: PayType.weChat,
  }),
  createSmartOrder(8005, 101, 6, '两分地的红薯，挖出来装袋', formatSampleServiceTime(-4, '08:00'), {
    ...homeAddress,
    ...createOrderTakerFields(11, 102),
    order_status: SmartOrderState.done,
    order_price: '150.00',
    order_pay_way: PayType.alipay,
  }),
  createSmartOrder(
    8006,
    108,
    7,
    '四点半在镇小学门口接一年级的女儿，送到教师楼',
    formatSampleServiceTime(1, '16:30'),
    schoolAddress,
  ),
  createSmartOrder(8007, 103, 6, '三亩青贮玉米，帮着收一天，管午饭', formatSampleServiceTime(2, '07:00'), farmAddress),
  createSmartOrder(8008, 108, 5, '陪我妈去县医院复查，早上七点出门', formatSampleServiceTime(1, '07:00'), {
    ...schoolAddress,
    ...createOrderTakerFields(11, 101),
    order_status: SmartOrderState.taken,
  }),
  createSmartOrder(8009, 103, 1, '从农资店带两袋饲料上来', formatSampleServiceTime(0, '19:00'), {
    ...farmAddress,
    ...createOrderTakerFields(11, 101),
    order_status: SmartOrderState.priced,
    order_price: '25.00',
  }),
  createSmartOrder(8010, 108, 2, '搬家前把旧房子打扫干净', formatSampleServiceTime(-1, '13:00'), {
    ...schoolAddress,
    ...createOrderTakerFields(11, 101),
    order_status: SmartOrderState.paid,
    order_price: '120.00',
    order_pay_way: PayType.weChat,
  }),
])
/**
 * Doesn't check who is asking. Callers must compare `user_id` or `takerId` with the current user
 * before they show or change the order.
 */
export const findSmartOrder = (orderId: unknown) => smartOrders.find(({ id }) => id === Number(orderId))

/**
 * `merchant_message_id` is the ID of the shop that employs this person, the same value that orders
 * store for the shop that took them.
 */
interface StoredEmployee extends Employee {
  id: number
  merchant_message_id: number
}
/**
 * An employee is tied to a user account only by `phone`. There is no user ID here, so a different
 * phone number means a different user.
 */
const employees = table('staff', (): StoredEmployee[] => [
  { id: 1, merchant_message_id: 11, staff_name: '小满', phone: '13800000001', staff_auth: '1,2' },
  { id: 2, merchant_message_id: 11, staff_name: '何老师', phone: '13800000008', staff_auth: '2' },
])

/** Returns the employee with the user's phone number, or undefined if the user doesn't work for a shop. */
const findEmployeeByUser = (user: Person) => employees.find(({ phone }) => phone === user.mobile)

/** Returns an employee of the merchant's shop, or undefined if the employee works for another shop. */
function findEmployeeOfMerchant(merchant: Person, employeeId: unknown) {
  // A user without a shop gets undefined here. That equals no employee's shop ID, so the search
  // below finds nobody.
  const shopId = findShopByOwner(merchant.id)?.id
  return employees.find(({ id, merchant_message_id }) => id === Number(employeeId) && merchant_message_id === shopId)
}

/** Order states in each tab of the three order lists. The app sends the keys of the tabs as `type`. */
const statesByTab = {
  customer: {
    1: [SmartOrderState.open],
    3: [SmartOrderState.taken, SmartOrderState.priced],
    5: [SmartOrderState.paid, SmartOrderState.done],
  },
  merchant: {
    3: [SmartOrderState.open, SmartOrderState.taken, SmartOrderState.priced],
    5: [SmartOrderState.paid, SmartOrderState.done],
  },
  employee: {
    2: [SmartOrderState.open, SmartOrderState.taken],
    3: [SmartOrderState.priced],
    4: [SmartOrderState.paid],
    5: [SmartOrderState.done],
  },
} as Record<string, Record<number, SmartOrderState[]>>

/** Returns the visible orders in one tab of an order list, newest first. */
function getSmartOrdersForTab(
  list: 'customer' | 'merchant' | 'employee',
  tab: unknown,
  isVisible: (order: StoredSmartOrder) => boolean,
) {
  // An unknown or missing tab selects no states and gives an empty list, not an error.
  const states = statesByTab[list]![Number(tab)] ?? []
  // Orders are stored in the sequence in which they were added, so reversing the filtered copy
  // puts the newest first without touching the table.
  return smartOrders.filter((order) => states.includes(order.order_status) && isVisible(order)).toReversed()
}

/**
 * Whether a merchant or employee can see a smart order. Open orders are visible to everybody except the customer who
 * posted the order. Other orders are only visible if `hasTakenOrder` is true.
 */
function canMerchantOrEmployeeSeeOrder(user: Person, order: StoredSmartOrder, hasTakenOrder: boolean) {
  const isOpen = order.order_status === SmartOrderState.open
  const hasPostedOrder = order.user_id === user.id
  // For example, open order 8006 from customer 108 is visible to others but not to 108, who can't
  // take it either. Once an order is taken, it disappears for everybody for whom `hasTakenOrder`
  // is false.
  return isOpen ? !hasPostedOrder : hasTakenOrder
}

const statusChangedMessage = '订单状态已经变了，请刷新'

const getSmartOrderUrlForCustomer = ({ id }: StoredSmartOrder) => `/pages/my/smart_order/smart_order_detail?id=${id}`

/** Returns the URL of the list that shows an order to the merchant or employee who has taken it. */
function getSmartOrderUrlForTaker({ takerId, order_status }: StoredSmartOrder) {
  // `takerId` can belong to an owner or an employee, so owning a shop decides. `doGetOrder` gives
  // ownership the same precedence.
  const isTakenByMerchant = takerId && findShopByOwner(takerId)
  // `type` selects the tab. For employees, the tabs have the same numbers as the order states.
  if (!isTakenByMerchant) return `/pages/staff/smart_order/list?type=${order_status}`
  // Merchants only have two tabs.
  const [unpaidTab, paidTab] = [3, 5]
  // The numbers must match the merchant tabs in `statesByTab`: a priced order opens tab 3 and a
  // paid one tab 5.
  return `/pages/appmerchant/grap/grap?type=${order_status === SmartOrderState.paid ? paidTab : unpaidTab}`
}

/** Returns the customer's order, or undefined if it has no price yet or has already been paid. */
function findPayableSmartOrder(orderId: unknown, customer: Person) {
  const order = findSmartOrder(orderId)
  // If no order was found, the first comparison is false and the second one isn't evaluated.
  const isPayable = order?.user_id === customer.id && order.order_status === SmartOrderState.priced
  return isPayable ? order : undefined
}
// Connects smart orders to the shared payment code, which `dopay` starts. The price is in cents,
// and a string in its place is the error message for the customer.
registerOrderKind(OrderKind.smartOrder, {
  // Reads the price from the stored order, not from the request, so the customer can't choose the
  // amount here. A falsy amount, including 0, also gives the message.
  getPriceOrError: ({ orderid }, me) => toCents(findPayableSmartOrder(orderid, me)?.order_price) || '订单不用付款',
  onPaid({ orderid }, me) {
    // Requires that the order is still priced and belongs to `me`. The lookup must come before the
    // state changes, because a paid order is no longer payable.
    const order = findPayableSmartOrder(orderid, me)!
    order.order_status = SmartOrderState.paid
    order.order_pay_way = PayType.weChat
    // The link depends on `order_status`, so the state must already be paid. Otherwise the notice
    // would open the tab for unpaid orders.
    notifyUser(order.takerId, '客户付款了，按约好的时间上门', getSmartOrderUrlForTaker(order))
    return order.id
  },
  // Uses the plain lookup because the shop must also be found after payment, when
  // `findPayableSmartOrder` returns undefined.
  getShopId: ({ orderid }) => findSmartOrder(orderid)?.merchant_message_id,
})

/** API methods for smart orders, and for the employees of merchants. */
export const smartOrderArea: Area = {
  auto_setOrder: {
    // Leaves out the HTML `content`, which `getClassDetail` returns for a single service.
    getOrderlist: () => ok(serviceTypes.map(({ content, ...summary }) => summary)),
    getClassDetail({ id }) {
      const serviceType = findServiceType(id)
      return serviceType ? ok(serviceType) : refuse('没有这项服务')
    },
    createOrder: requireLogin(({ cateid, addressId, time, description }, { me }) => {
      // Searches by user and address ID together, so an address that isn't found for this user
      // makes the order incomplete.
      const address = findAddress(me.id, addressId)
      const serviceType = findServiceType(cateid)
      if (!serviceType || !address || !description || !time) return refuse('订单内容不完整')
      // Copies the address fields into the order instead of storing the address ID, so the order
      // can be shown without another lookup.
      const order = createSmartOrder(nextId(), me.id, Number(serviceType.id), String(description), String(time), {
        user_name: address.nickname,
        user_phone: address.phone,
        address: address.address,
        detailed_address: address.detailed_address,
      })
      smartOrders.push(order)
      // `location` is longitude first, then latitude. A missing coordinate becomes empty text, so
      // an address with neither gives ','.
      return ok({ orderid: order.id, location: `${address.lng ?? ''},${address.lat ?? ''}` }, '下单成功')
    }),
    notice: requireLogin(({ orderid }) => (findSmartOrder(orderid) ? ok() : refuse('没有找到订单'))),

    getOrderCenterList: requireLogin(({ page, type, is_business }, { me }) => {
      // A missing `is_business` becomes NaN and a 0 stays 0, so both select the customer's own
      // orders.
      if (!Number(is_business)) {
        const myOrders = getSmartOrdersForTab('customer', type, ({ user_id }) => user_id === me.id)
        return ok(paginate(myOrders, page))
      }
      const shop = findShopByOwner(me.id)
      if (!shop) return refuse('您还不是商户')
      // Compares the shop, so the owner also sees orders that employees took. Order 8002, taken by
      // user 102 for shop 11, is in that shop's list.
      const shopOrders = getSmartOrdersForTab('merchant', type, (order) =>
        canMerchantOrEmployeeSeeOrder(me, order, order.merchant_message_id === shop.id),
      )
      return ok(paginate(shopOrders, page))
    }),
    getStaffOrder: requireLogin(({ page, type }, { me }) => {
      if (!findEmployeeByUser(me)) return refuse('您还不是店员')
      // Compares the person, not the shop, so employees don't see orders that their colleagues
      // have taken.
      const employeeOrders = getSmartOrdersForTab('employee', type, (order) =>
        canMerchantOrEmployeeSeeOrder(me, order, order.takerId === me.id),
      )
      return ok(paginate(employeeOrders, page))
    }),
    getOrderDetail: requireLogin(({ orderid }, { me }) => {
      const order = findSmartOrder(orderid)
      // Gives the same answer for a missing order and for somebody else's order, so the reply
      // doesn't reveal which IDs exist.
      return order?.user_id === me.id ? okWithCode200(order) : refuse('没有找到订单')
    }),
    delOrderItem: requireLogin(({ orderid }, { me }) => {
      const order = findSmartOrder(orderid)
      if (order?.user_id !== me.id) return refuse('没有找到订单')
      // Customers can cancel only until somebody takes the order, since the taker may already be
      // relying on it.
      if (order.order_status !== SmartOrderState.open) return refuse(statusChangedMessage)
      smartOrders.splice(smartOrders.indexOf(order), 1)
      return ok(null, '取消成功')
    }),
    doGetOrder: requireLogin(({ orderid }, { me }) => {
      const order = findSmartOrder(orderid)
      // An owner takes the order for their own shop. Others take it for the shop that employs
      // them, and users with neither are refused.
      const shopId = findShopByOwner(me.id)?.id ?? findEmployeeByUser(me)?.merchant_message_id
      if (!shopId) return refuse('您还不是店员')
      // Also covers an order that no longer exists, for example because the customer has cancelled
      // it.
      if (order?.order_status !== SmartOrderState.open) return refuse('已经被别人抢了')
      if (order.user_id === me.id) return refuse('不能接自己发的单')
      // Nothing is awaited between the state check and this change, so if two people try to take
      // the same order, the second finds it taken.
      Object.assign(order, createOrderTakerFields(shopId, me.id), { order_status: SmartOrderState.taken })
      notifyUser(order.user_id, '有店接了你的单，商量好价格就能付款', getSmartOrderUrlForCustomer(order))
      return ok(null, '抢单成功')
    }),
    talkMoney: requireLogin(({ orderid, price, is_business }, { me }) => {
      const order = findSmartOrder(orderid)
      // Both the customer and the user who has taken the order can set the price. Customers don't send `is_business`.
      const isCustomer = is_business === undefined
      // The presence of `is_business` picks the expected person, whatever its value. An order that
      // nobody has taken has no `takerId`, so it can't match a user.
      if (!order || (isCustomer ? order.user_id : order.takerId) !== me.id) return refuse('没有找到订单')
      // In the taken state, either side can set the first price. After that, only the customer can
      // change it, and a second offer from the taker is refused.
      const canChangePrice = isCustomer && order.order_status === SmartOrderState.priced
      if (order.order_status !== SmartOrderState.taken && !canChangePrice) return refuse(statusChangedMessage)
      // Written as a negated comparison so that NaN is refused too. `toCents(price) <= 0` would
      // let it through.
      if (!(toCents(price) > 0)) return refuse('价格不对')
      // Going through cents and back stores the price in the format of `toYuan`, however the user
      // typed it.
      order.order_price = toYuan(toCents(price))
      // Must come before the notice, because the taker's link is built from the new state.
      order.order_status = SmartOrderState.priced
      if (isCustomer) notifyUser(order.takerId, `客户定了价 ${order.order_price} 元`, getSmartOrderUrlForTaker(order))
      else
        notifyUser(order.user_id, `接单的店报价 ${order.order_price} 元，等你付款`, getSmartOrderUrlForCustomer(order))
      return ok(null, '设置成功')
    }),
    dopay: requireLogin(({ orderid, paytype }, { me }) =>
      startPayment(me, OrderKind.smartOrder, { orderid, type: paytype }),
    ),
    doComment: requireLogin(({ orderid, discuss_content, discuss_star }, { me }) => {
      const order = findSmartOrder(orderid)
      // Only paid orders can be reviewed. The review moves the order to done, so a second one is
      // refused here.
      if (order?.user_id !== me.id || order.order_status !== SmartOrderState.paid) return refuse('这个订单不能评价')
      // A rating of 0 or one that isn't a number counts as missing.
      if (!discuss_content || !Number(discuss_star)) return refuse('请写下评价')
      order.order_status = SmartOrderState.done
      return ok(null, '评价成功')
    }),

    loginStaff: requireLogin((_fields, { me }) => {
      const employee = findEmployeeByUser(me)
      // Not being an employee is a normal answer here, so the reply is a success with an empty
      // object.
      if (!employee) return ok({})
      const { merchant_message_id, staff_auth } = employee
      return ok({ merchant_message_id, staff_auth, code_img: getMembershipQrCodePath(merchant_message_id, me.id) })
    }),
    getStaffList: requireLogin((_fields, { me }) => {
      const shop = findShopByOwner(me.id)
      if (!shop) return refuse('您还不是商户')
      return ok(employees.filter(({ merchant_message_id }) => merchant_message_id === shop.id))
    }),
    getStaffDetail: requireLogin(({ staffid }, { me }) => {
      const employee = findEmployeeOfMerchant(me, staffid)
      return employee ? ok(employee) : refuse('没有找到这个员工')
    }),
    doAddStaff: requireLogin(({ id, staff_name, phone, staff_auth }, { me }) => {
      const shop = findShopByOwner(me.id)
      if (!shop) return refuse('您还不是商户')
      // An `id` means an edit, no `id` a new employee. The lookup is limited to the merchant's own
      // shop, so employees of other shops can't be edited.
      const existingEmployee = id ? findEmployeeOfMerchant(me, id) : undefined
      if (id && !existingEmployee) return refuse('没有找到这个员工')
      if (!staff_name) return refuse('请输入员工姓名')
      // Employees are recognized by the mobile number of their account, so a number without an
      // account could never be matched to a user.
      if (!findPersonByMobile(phone)) return refuse('这个手机号还没有注册')
      // Searches the employees of all shops, so a person can work for only one. The edited
      // employee is excluded, or saving without a new phone number would fail.
      const isPhoneTaken = employees.some((employee) => employee.phone === phone && employee !== existingEmployee)
      if (isPhoneTaken) return refuse('他已经是店员了')
      const employeeFields = {
        staff_name: String(staff_name),
        phone: String(phone),
        staff_auth: String(staff_auth ?? ''),
      }
      // An edit keeps the employee's `id` and shop, because `employeeFields` contains neither.
      if (existingEmployee) Object.assign(existingEmployee, employeeFields)
      else employees.push({ id: nextId(), merchant_message_id: shop.id, ...employeeFields })
      return ok(null, existingEmployee ? '修改成功' : '添加成功')
    }),
    doDeleteStaff: requireLogin(({ id }, { me }) => {
      const employee = findEmployeeOfMerchant(me, id)
      if (!employee) return refuse('没有找到这个员工')
      // Removes only the employee entry. Orders that this person took keep their `takerId` and
      // stay in the shop's list.
      employees.splice(employees.indexOf(employee), 1)
      return ok(null, '删除成功')
    }),
  },
}
