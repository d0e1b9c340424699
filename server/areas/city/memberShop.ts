import type { MemberOrder } from '../../../src/areas/city/memberShop/orders.ts'
import type { MemberShopProduct, ShopMember } from '../../../src/areas/city/memberShop/shop.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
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

const toMemberRecord = ({ person: _person, cents, ...member }: Member): ShopMember => ({
  ...member,
  integral: cents / 100,
})
const findMemberByPhone = (phone: unknown) => shopMembers.find((member) => member.phone === String(phone))

/** Wraps a request handler that only users with the given role may call. */
const requireRole = <Data, Msg = string, Params = Fields>(
  role: MemberShopRole,
  handler: (params: Params, me: Person) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me }) => {
    if (getMemberShopRole(me) !== role) return refuse('暂无权限')
    return handler(params, me)
  })
/** Wraps a request handler that only members may call. The handler receives the member's record. */
const requireShopMember = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, member: Member) => Reply<Data, Msg>,
) => requireRole(MemberShopRole.member, (params: Params, me) => handler(params, findShopMember(me.id)!))

/** Converts a product to the record that the API returns in lists. */
const toProductRecord = ({ categoryId: _categoryId, content: _content, ...record }: StoredProduct): MemberShopProduct =>
  record

const findCartLine = (member: Member, productId: unknown) =>
  cartLines.find((line) => line.person === member.person && line.productId === Number(productId))
function removeCartLine(line: (typeof cartLines)[number]) {
  cartLines.splice(cartLines.indexOf(line), 1)
}

/** Cancels an order and returns its points to the member. */
function cancelOrderAndRefundPoints(order: StoredMemberOrder, reason: string) {
  order.status = returned
  order.speed.push(createProgressEntry('已取消', reason))
  findShopMember(order.person)!.cents += order.points
}

/** Time that members have to pay the part of an order that their points don't cover. */
const paymentPeriodInSeconds = 600
function cancelOverdueOrders() {
  const now = nowInSeconds()
  for (const order of memberOrders) {
    const isOverdue = order.status === unpaid && now - order.placedAt > paymentPeriodInSeconds
    if (isOverdue) cancelOrderAndRefundPoints(order, '没有付款，积分已返还')
  }
}

/** Returns all orders, with the newest first. Before that, it cancels the orders that members haven't paid in time. */
function getUpToDateOrders() {
  cancelOverdueOrders()
  return memberOrders.toSorted((a, b) => b.placedAt - a.placedAt)
}
const findMemberOrder = (id: unknown) => getUpToDateOrders().find((order) => order.id === Number(id))

const isPickupOrder = ({ type }: StoredMemberOrder) => type === 1

/** Tells the member that an order is ready for pickup, or the delivery staff that an order is ready for delivery. */
function notifyAboutPickedOrder(order: StoredMemberOrder) {
  const orderPage = `/pages/Vantel/user/orderStatus?orderId=${order.id}`
  if (isPickupOrder(order)) return notifyUser(order.person, '会员店的货备好了，可以来取', orderPage)
  for (const [userId, role] of Object.entries(staffRoles)) {
    if (role === MemberShopRole.deliverer) notifyUser(Number(userId), '会员店有货要送', orderPage)
  }
  return undefined
}

/** Converts an order to the record that the API returns to members. */
function toMemberOrderRecord(order: StoredMemberOrder): MemberOrder {
  const { person: _person, short: _short, points: _points, placedAt: _placedAt, speed: _speed, ...record } = order
  return record
}
/** Converts an order to the record that the API returns to staff. It contains details of the member. */
function toStaffOrderRecord(order: StoredMemberOrder): MemberOrder {
  const { name, dname, type } = findShopMember(order.person)!
  return {
    ...toMemberOrderRecord(order),
    uname: name,
    dname,
    utype: type === 1 ? '正式会员' : '普通会员',
    payed: '已付款',
  }
}

registerOrderKind(OrderKind.memberShop, {
  getPriceOrError: ({ orderId }, me) => {
    const order = findMemberOrder(orderId)
    return order?.person === me.id && order.status === unpaid ? order.short : '订单不用再付款'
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
const canOrderProduct = ({ id, num }: RequestedProduct) =>
  findMemberShopProduct(id)?.safe_stock_status === 1 && Number.isInteger(Number(num)) && Number(num) > 0

/** Parses the products of an order request. Returns undefined if there are none or if one of them can't be ordered. */
function parseRequestedProducts(json: unknown) {
  try {
    const requestedProducts = JSON.parse(String(json)) as RequestedProduct[]
    const isValid = requestedProducts.length && requestedProducts.every(canOrderProduct)
    return isValid ? requestedProducts : undefined
  } catch {
    return undefined
  }
}

// The order statuses that each tab shows. The app sends the index of the tab.
const allStatuses = [placed, picked, underWay, finished, returned, unpaid]
const memberTabs = [allStatuses, [placed, picked, underWay, unpaid], [finished], [returned]]
const pickingTabs = [[placed, picked, underWay, finished, returned], [placed], [picked, underWay, finished], [returned]]
const pickupTabs = [allStatuses, [placed, picked], [finished], [returned]]
const deliveryTabs = [allStatuses, [picked], [underWay], [finished]]

/** Types of the queues in which staff process orders. */
const [pickingQueue, pickupQueue, deliveryQueue] = [1, 2, 3] as const
const tabsByQueue: Record<number, number[][]> = {
  [pickingQueue]: pickingTabs,
  [pickupQueue]: pickupTabs,
  [deliveryQueue]: deliveryTabs,
}

function isInStaffQueue(order: StoredMemberOrder, queueType: number) {
  if (queueType === pickingQueue) return true
  return queueType === pickupQueue ? isPickupOrder(order) : !isPickupOrder(order)
}

/** Returns the orders in one tab of a queue. */
function getStaffQueueOrders(queueType: number, tab: unknown) {
  const tabStatuses = tabsByQueue[queueType]?.[Number(tab)] ?? []
  return getUpToDateOrders().filter((order) => isInStaffQueue(order, queueType) && tabStatuses.includes(order.status))
}

/** Returns one page of a queue. Staff search by pickup code, although the app sends the search text as `phone`. */
function getStaffQueuePage(queueType: number, { status: tab, page, phone: searchText = '' }: Fields) {
  const pickupCode = String(searchText).trim()
  const matches = getStaffQueueOrders(queueType, tab).filter((order) => String(order.pick_up_code).includes(pickupCode))
  return ok(paginate(matches, page).map(toStaffOrderRecord))
}

/** Changes the status of an order, unless somebody else has already changed it. */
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
    getUserInfo: requireShopMember((_fields, member) => ok(toMemberRecord(member))),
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
      if (findMemberShopProduct(goodId)?.safe_stock_status !== 1) return refuse('商品已下架')
      const line = findCartLine(member, goodId)
      const isDecrease = Number(type) === 2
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
      const isFullMember = member.type === 1
      const isDelivery = Number(type) === 2
      if (isDelivery && !isFullMember) return refuse('只能自提')

      const order = createMemberShopOrder(
        member,
        nextId(memberOrders),
        isDelivery ? 2 : 1,
        requestedProducts,
        nowInSeconds(),
      )
      const totalCents = order.points
      const usedPoints = Math.min(isFullMember ? member.cents : 0, totalCents)
      order.points = usedPoints
      order.short = totalCents - usedPoints
      member.cents -= usedPoints
      memberOrders.push(order)

      const isFromCart = Number(form) === 1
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
      const memberOrdersInTab = getUpToDateOrders().filter(
        ({ person, status }) => person === member.person && tabStatuses.includes(status),
      )
      return ok(paginate(memberOrdersInTab, page).map(toMemberOrderRecord))
    }),
    orderDetail: requireLogin(({ orderId }, { me }) => {
      const order = findMemberOrder(orderId)
      const isDeliveredByMe =
        getMemberShopRole(me) === MemberShopRole.deliverer &&
        order?.type === 2 &&
        [picked, underWay, finished].includes(order.status)
      const canSeeOrder = isDeliveredByMe || order?.person === me.id
      if (!order || !canSeeOrder) return refuse('订单不存在')
      const { name, phone } = findShopMember(order.person)!
      return ok({
        ...toMemberOrderRecord(order),
        speed: order.speed.toReversed(),
        // Delivery staff also need to know whom they deliver the order to.
        ...(isDeliveredByMe && { user_address: `${name} ${phone} ${order.user_address}` }),
      })
    }),

    pickingOrder: requireRole(MemberShopRole.picker, (fields) =>
      getStaffQueuePage(Number(fields.type) === pickupQueue ? pickupQueue : pickingQueue, fields),
    ),
    getNum: requireLogin(({ userType }, { me }) => {
      const queueType = Number(userType)
      const requiredRole = queueType === deliveryQueue ? MemberShopRole.deliverer : MemberShopRole.picker
      if (getMemberShopRole(me) !== requiredRole) return refuse('暂无权限')
      return ok({
        a: getStaffQueueOrders(queueType, 1).length,
        ...(queueType === deliveryQueue && { b: getStaffQueueOrders(queueType, 2).length }),
      })
    }),
    pickOrderStatus: requireRole(MemberShopRole.picker, ({ orderId }) => {
      const reply = changeMemberOrderStatus(orderId, [placed], picked, '拣货成功', '货已备好')
      if (reply.code === 1) notifyAboutPickedOrder(findMemberOrder(orderId)!)
      return reply
    }),
    ztOrderStatus: requireRole(MemberShopRole.picker, ({ orderId }) =>
      changeMemberOrderStatus(orderId, [placed, picked], finished, '提货成功', '会员已取走'),
    ),
    sendOrder: requireRole(MemberShopRole.deliverer, (fields) => getStaffQueuePage(deliveryQueue, fields)),
    sendOrderStatus: requireRole(MemberShopRole.deliverer, ({ orderId, status }) =>
      Number(status) === underWay
        ? changeMemberOrderStatus(orderId, [picked], underWay, '配送中', '配送员已出发')
        : changeMemberOrderStatus(orderId, [underWay], finished, '已送达', '会员已收到'),
    ),

    getUserInfoFoemPhone: requireRole(MemberShopRole.picker, ({ phone }) => {
      const member = findMemberByPhone(phone)
      return member ? ok(toMemberRecord(member)) : refuse('没有找到会员')
    }),
    reduceIntegral: requireRole(MemberShopRole.picker, ({ phone, integral }) => {
      const member = findMemberByPhone(phone)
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
