import {
  DeliveryMethod,
  MemberType,
  OrderSource,
  QuantityChange,
  QueueType,
  SaleStatus,
} from '../../../src/areas/city/memberShop/codes.ts'
import type { MemberOrder } from '../../../src/areas/city/memberShop/orders.ts'
import type { MemberShopProduct, ShopMember } from '../../../src/areas/city/memberShop/shop.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import {
  finished,
  memberOrders,
  createMemberShopOrder,
  picked,
  placed,
  returned,
  createProgressEntry,
  underWay,
  unpaid,
  type StoredMemberOrder,
} from '../../data/memberOrders.ts'
import {
  cartLines,
  categories,
  deductions,
  findShopMember,
  getMemberShopRole,
  findMemberShopProduct,
  MemberShopRole,
  products,
  shopMembers,
  memberShopSettings,
  staffRoles,
  type Member,
  type StoredProduct,
} from '../../data/memberShop.ts'
import { notifyUser } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import { registerOrderKind } from '../../pay.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Converts a member to the record that the API returns, which contains the number of points in `integral`. */
function toShopMemberRecord({ person: _userId, cents, ...record }: Member): ShopMember {
  // One point is worth one yuan, or 100 cents.
  const points = cents / 100
  return { ...record, integral: points }
}

const findShopMemberByPhone = (phone: unknown) => shopMembers.find((member) => member.phone === String(phone))

/** Wraps a request handler so that only users with the given role can call it. */
const requireMemberShopRole = <Data, Msg = string, Params = Fields>(
  role: MemberShopRole,
  handler: (params: Params, me: Person) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me }) => {
    if (getMemberShopRole(me) !== role) return refuse('暂无权限')
    return handler(params, me)
  })

/** Wraps a request handler so that only members can call it. The handler receives the member instead of the user. */
const requireShopMember = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, member: Member) => Reply<Data, Msg>,
) => requireMemberShopRole(MemberShopRole.member, (params: Params, me) => handler(params, findShopMember(me.id)!))

/** Converts a product to the record that the API returns in lists, without the category and the description. */
function toProductRecord(product: StoredProduct): MemberShopProduct {
  const { categoryId: _categoryId, content: _description, ...record } = product
  return record
}

const findCartLine = (member: Member, productId: unknown) =>
  cartLines.find((line) => line.person === member.person && line.productId === Number(productId))

function removeCartLine(line: (typeof cartLines)[number]) {
  cartLines.splice(cartLines.indexOf(line), 1)
}

/** Cancels an order and refunds the points that the member has paid. */
function cancelOrderAndRefundPoints(order: StoredMemberOrder, reason: string) {
  // There is no status for cancelled orders, so they count as returned.
  order.status = returned
  order.speed.push(createProgressEntry('已取消', reason))
  const member = findShopMember(order.person)!
  // The order and the member both store the value of the points in cents.
  member.cents += order.points
}

/** If a member's points don't cover an order, the member has to pay the rest within this time. */
const paymentPeriodInSeconds = 600

function cancelOverdueMemberOrders() {
  const now = nowInSeconds()
  for (const order of memberOrders) {
    const isOverdue = order.status === unpaid && now - order.placedAt > paymentPeriodInSeconds
    if (isOverdue) cancelOrderAndRefundPoints(order, '没有付款，积分已返还')
  }
}

/** Cancels the orders that members haven't paid in time. Then returns all orders, newest first. */
function cancelOverdueAndGetMemberOrders() {
  cancelOverdueMemberOrders()
  return memberOrders.toSorted((a, b) => b.placedAt - a.placedAt)
}
const findMemberOrder = (id: unknown) => cancelOverdueAndGetMemberOrders().find((order) => order.id === Number(id))

const isPickupOrder = ({ type }: StoredMemberOrder) => type === DeliveryMethod.pickup

/** Tells the member that an order is ready for pickup, or the delivery staff that it is ready for delivery. */
function sendOrderReadyNotification(order: StoredMemberOrder) {
  const orderPage = `/pages/Vantel/user/orderStatus?orderId=${order.id}`
  if (isPickupOrder(order)) {
    notifyUser(order.person, '会员店的货备好了，可以来取', orderPage)
    return
  }
  for (const [userId, role] of Object.entries(staffRoles)) {
    if (role === MemberShopRole.deliverer) notifyUser(Number(userId), '会员店有货要送', orderPage)
  }
}

/** Converts an order to the record that the API returns, without the fields that only the server needs. */
function toOrderRecord(order: StoredMemberOrder): MemberOrder {
  const { person: _person, short: _short, points: _points, placedAt: _placedAt, speed: _speed, ...record } = order
  return record
}

/** Converts an order to the record for the staff who handle it, which also contains details about the member. */
function toOrderRecordForStaff(order: StoredMemberOrder): MemberOrder {
  const { name, dname, type } = findShopMember(order.person)!
  return {
    ...toOrderRecord(order),
    uname: name,
    dname,
    utype: type === MemberType.full ? '正式会员' : '普通会员',
    payed: '已付款',
  }
}

registerOrderKind(OrderKind.memberShop, {
  getPriceOrError: ({ orderId }, me) => {
    const order = findMemberOrder(orderId)
    const canPay = order?.person === me.id && order.status === unpaid
    return canPay ? order.short : '订单不用再付款'
  },
  onPaid: ({ orderId }) => {
    const order = findMemberOrder(orderId)!
    order.status = placed
    order.speed.push(createProgressEntry('已付款', '等待拣货'))
    return order.id
  },
})

interface RequestedProduct {
  id: number
  num: number
}

/** Whether the product is on sale and the requested quantity is valid. */
function canOrderProduct({ id, num }: RequestedProduct) {
  const isOnSale = findMemberShopProduct(id)?.safe_stock_status === SaleStatus.onSale
  const quantity = Number(num)
  return isOnSale && Number.isInteger(quantity) && quantity > 0
}

/** Parses the products of an order request. Returns undefined if the list is empty or a product can't be ordered. */
function parseRequestedProducts(json: unknown) {
  try {
    const requestedProducts = JSON.parse(String(json)) as RequestedProduct[]
    const isValid = requestedProducts.length > 0 && requestedProducts.every(canOrderProduct)
    return isValid ? requestedProducts : undefined
  } catch {
    return undefined
  }
}

// For each list of orders, these arrays contain the order statuses in each tab. The app requests a tab by its index.
const allStatuses = [placed, picked, underWay, finished, returned, unpaid]
const memberTabs = [allStatuses, [placed, picked, underWay, unpaid], [finished], [returned]]
const pickingTabs = [[placed, picked, underWay, finished, returned], [placed], [picked, underWay, finished], [returned]]
const pickupTabs = [allStatuses, [placed, picked], [finished], [returned]]
const deliveryTabs = [allStatuses, [picked], [underWay], [finished]]

const tabsByQueue: Record<number, number[][]> = {
  [QueueType.picking]: pickingTabs,
  [QueueType.pickup]: pickupTabs,
  [QueueType.delivery]: deliveryTabs,
}

function isOrderInStaffQueue(order: StoredMemberOrder, queueType: number) {
  // The picking queue contains all orders, regardless of the delivery method.
  if (queueType === QueueType.picking) return true
  if (queueType === QueueType.pickup) return isPickupOrder(order)
  return !isPickupOrder(order)
}

/** Returns the orders in one tab of a staff queue. */
function getStaffQueueOrders(queueType: number, tabIndex: unknown) {
  const tabStatuses = tabsByQueue[queueType]?.[Number(tabIndex)] ?? []
  return cancelOverdueAndGetMemberOrders().filter(
    (order) => isOrderInStaffQueue(order, queueType) && tabStatuses.includes(order.status),
  )
}

/**
 * Returns the orders on one page of a staff queue. The app sends the tab's index as `status`, and the pickup code that
 * staff search for as `phone`.
 */
function createStaffQueueReply(queueType: number, { status: tabIndex, page, phone = '' }: Fields) {
  const searchedCode = String(phone).trim()
  const orders = getStaffQueueOrders(queueType, tabIndex)
  const matches = orders.filter(({ pick_up_code }) => String(pick_up_code).includes(searchedCode))
  return ok(paginate(matches, page).map(toOrderRecordForStaff))
}

/**
 * Changes the status of an order and adds a step to its timeline. Returns the reply, which is an error if the order no
 * longer has one of the expected statuses.
 */
function changeMemberOrderStatus(
  orderId: unknown,
  expectedStatuses: readonly number[],
  newStatus: number,
  stepTitle: string,
  stepText: string,
) {
  const order = findMemberOrder(orderId)
  if (!order || !expectedStatuses.includes(order.status)) return refuse('订单状态已经变了')
  order.status = newStatus
  order.speed.push(createProgressEntry(stepTitle, stepText))
  return ok(null, stepTitle)
}

/** Request handlers for the shop that a trade union runs for its members. */
export const memberShopArea: Area = {
  vantel: {
    checkUserType: requireLogin((_fields, { me }) => {
      const role = getMemberShopRole(me)
      const messages = {
        [MemberShopRole.member]: '欢迎会员',
        [MemberShopRole.picker]: '欢迎拣货员',
        [MemberShopRole.deliverer]: '欢迎配送员',
        [MemberShopRole.stranger]: '您还不是会员',
      }
      return ok({ type: role }, messages[role])
    }),
    getUserInfo: requireShopMember((_fields, member) => ok(toShopMemberRecord(member))),
    getPhone: requireShopMember(() => ok({ phone: '0771-6812300' })),
    getSite: requireShopMember(() => ok(null, memberShopSettings)),

    getCate: requireShopMember(() => ok(categories)),
    indexGoods: requireShopMember(({ page }) => ok(paginate(products, page).map(toProductRecord))),
    getGoodsFormCate: requireShopMember(({ page, cateId }) => {
      const matches = products.filter(({ categoryId }) => categoryId === Number(cateId))
      return ok(paginate(matches, page).map(toProductRecord))
    }),
    getGoodsFormSearch: requireShopMember(({ page, FullName = '' }) => {
      const searchText = String(FullName).trim()
      const matches = products.filter((product) => product.FullName!.includes(searchText))
      return ok(paginate(matches, page).map(toProductRecord))
    }),
    goodsDetail: requireShopMember(({ goodId }) => {
      const product = findMemberShopProduct(goodId)
      return product ? ok({ ...toProductRecord(product), content: product.content }) : refuse('商品不存在')
    }),
    myCar: requireShopMember((_fields, member) => {
      const memberLines = cartLines.filter(({ person }) => person === member.person)
      return ok(
        memberLines.map(({ productId, quantity }) => ({
          ...toProductRecord(findMemberShopProduct(productId)!),
          good_num: quantity,
        })),
      )
    }),
    addCar: requireShopMember(({ goodId, type }, member) => {
      if (findMemberShopProduct(goodId)?.safe_stock_status !== SaleStatus.onSale) return refuse('商品已下架')
      const line = findCartLine(member, goodId)
      const isDecrease = Number(type) === QuantityChange.oneFewer
      if (isDecrease) {
        if (!line || line.quantity < 2) return refuse('数量不能再少了')
        line.quantity--
      } else if (line) {
        line.quantity++
      } else {
        cartLines.unshift({ person: member.person, productId: Number(goodId), quantity: 1 })
      }
      return ok()
    }),
    delCar: requireShopMember(({ goodId }, member) => {
      const line = findCartLine(member, goodId)
      if (!line) return refuse('购物车里没有这件商品')
      removeCartLine(line)
      return ok()
    }),

    makeOrder: requireShopMember(({ type, form, orderData }, member) => {
      const requestedProducts = parseRequestedProducts(orderData)
      if (!requestedProducts) return refuse('有商品已下架，请重新选择')
      const isFullMember = member.type === MemberType.full
      const isDelivery = Number(type) === DeliveryMethod.delivery
      if (isDelivery && !isFullMember) return refuse('只能自提')

      const order = createMemberShopOrder(
        member,
        nextId(),
        isDelivery ? DeliveryMethod.delivery : DeliveryMethod.pickup,
        requestedProducts,
        nowInSeconds(),
      )
      const totalCents = order.points
      const usedPoints = Math.min(isFullMember ? member.cents : 0, totalCents)
      order.points = usedPoints
      order.short = totalCents - usedPoints
      member.cents -= usedPoints
      memberOrders.push(order)

      const isFromCart = Number(form) === OrderSource.cart
      if (isFromCart) {
        for (const { id } of requestedProducts) {
          const line = findCartLine(member, id)
          if (line) removeCartLine(line)
        }
      }
      if (!order.short) return ok(null, '下单成功')
      order.status = unpaid
      order.speed = [createProgressEntry('已下单', '等待付款')]
      return { code: 2, msg: '积分不足', data: { money: order.short / 100, orderId: order.id } }
    }),
    cancel: requireShopMember(({ orderId }, member) => {
      const order = findMemberOrder(orderId)
      if (order?.person !== member.person || order.status !== unpaid) return refuse('订单不能取消')
      cancelOrderAndRefundPoints(order, '会员取消了订单，积分已返还')
      return ok(null, '取消成功')
    }),
    getUserOrder: requireShopMember(({ status: tab, page }, member) => {
      const tabStatuses = memberTabs[Number(tab)] ?? allStatuses
      const memberOrdersInTab = cancelOverdueAndGetMemberOrders().filter(
        ({ person, status }) => person === member.person && tabStatuses.includes(status),
      )
      return ok(paginate(memberOrdersInTab, page).map(toOrderRecord))
    }),
    orderDetail: requireLogin(({ orderId }, { me }) => {
      const order = findMemberOrder(orderId)
      const isDeliveredByMe =
        getMemberShopRole(me) === MemberShopRole.deliverer &&
        order?.type === DeliveryMethod.delivery &&
        [picked, underWay, finished].includes(order.status)
      const canSeeOrder = isDeliveredByMe || order?.person === me.id
      if (!order || !canSeeOrder) return refuse('订单不存在')
      const { name, phone } = findShopMember(order.person)!
      return ok({
        ...toOrderRecord(order),
        speed: order.speed.toReversed(),
        // The delivery staff also need the member's name and phone number.
        ...(isDeliveredByMe && { user_address: `${name} ${phone} ${order.user_address}` }),
      })
    }),

    pickingOrder: requireMemberShopRole(MemberShopRole.picker, (fields) =>
      createStaffQueueReply(Number(fields.type) === QueueType.pickup ? QueueType.pickup : QueueType.picking, fields),
    ),
    getNum: requireLogin(({ userType }, { me }) => {
      const queueType = Number(userType)
      const requiredRole = queueType === QueueType.delivery ? MemberShopRole.deliverer : MemberShopRole.picker
      if (getMemberShopRole(me) !== requiredRole) return refuse('暂无权限')
      return ok({
        a: getStaffQueueOrders(queueType, 1).length,
        ...(queueType === QueueType.delivery && { b: getStaffQueueOrders(queueType, 2).length }),
      })
    }),
    pickOrderStatus: requireMemberShopRole(MemberShopRole.picker, ({ orderId }) => {
      const reply = changeMemberOrderStatus(orderId, [placed], picked, '拣货成功', '货已备好')
      if (reply.code === 1) sendOrderReadyNotification(findMemberOrder(orderId)!)
      return reply
    }),
    ztOrderStatus: requireMemberShopRole(MemberShopRole.picker, ({ orderId }) =>
      changeMemberOrderStatus(orderId, [placed, picked], finished, '提货成功', '会员已取走'),
    ),
    sendOrder: requireMemberShopRole(MemberShopRole.deliverer, (fields) =>
      createStaffQueueReply(QueueType.delivery, fields),
    ),
    sendOrderStatus: requireMemberShopRole(MemberShopRole.deliverer, ({ orderId, status }) =>
      Number(status) === underWay
        ? changeMemberOrderStatus(orderId, [picked], underWay, '配送中', '配送员已出发')
        : changeMemberOrderStatus(orderId, [underWay], finished, '已送达', '会员已收到'),
    ),

    getUserInfoFoemPhone: requireMemberShopRole(MemberShopRole.picker, ({ phone }) => {
      const member = findShopMemberByPhone(phone)
      return member ? ok(toShopMemberRecord(member)) : refuse('没有找到会员')
    }),
    reduceIntegral: requireMemberShopRole(MemberShopRole.picker, ({ phone, integral }) => {
      const member = findShopMemberByPhone(phone)
      const cents = toCents(integral)
      if (!member || cents <= 0) return refuse('请输入扣除的积分')
      if (member.cents < cents) return refuse('积分不足！')
      member.cents -= cents
      deductions.unshift({ person: member.person, create_at: formatTime(nowInSeconds()), integral: cents / 100 })
      return ok(null, '扣除成功')
    }),
    integralList: requireShopMember((_fields, member) => {
      const memberDeductions = deductions.filter(({ person }) => person === member.person)
      return ok(memberDeductions.map(({ create_at, integral }) => ({ create_at, integral })))
    }),
  },
}
