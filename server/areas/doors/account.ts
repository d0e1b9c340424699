/*
 * Builds the replies for the account pages from in-memory tables: a supplier's income, a buyer's
 * payment statistics and purchase fund, messages from suppliers, and invoice details. Orders pass
 * through `simulateOrderProgress` on most paths, so merely reading a page can change an order's
 * status. Amounts are added in cents and converted to yuan for the reply. Three tables carry state
 * between calls: `merchantPrintLogP` records a statement, which moves the start of the next
 * `merchantPrintLog`; `userMsgList` records reading times, which lower the unread counts in
 * `userMsg`; and `applyBIllForCompany` saves what `applyBIllForCompanyDetail` returns.
 */
import type {
  PaymentStatisticsRow,
  DoorNotice,
  PurchaseFundEntry,
  SupplierInvoiceDetails,
} from '../../../src/areas/doors/account/replies.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { DoorState } from '../../../src/records/doorState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { doorOrders, type StoredDoorOrder } from '../../data/doorOrders.ts'
import { findDoorSupplier, doorSuppliers } from '../../data/doors.ts'
import type { Person } from '../../data/people.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { getUserOrders, toOrderListRecord, simulateOrderProgress } from './orders.ts'
import { isStaffOfSupplier } from './people.ts'

type PaymentField = 'deposit' | 'small_balance'

/** Today's statistics cover the last 24 hours. Otherwise, they would be empty every morning. */
const isWithinLast24Hours = (time: unknown) => Number(time) > nowInSeconds() - 24 * 3600
/**
 * Adds whole cents, because summing decimal yuan amounts would collect rounding errors. For
 * example, deposits of 600.00 and 888.50 become 60000 + 88850 = 148850, and the caller converts
 * that once with `toYuan`.
 */
const sumPaymentsInCents = (orders: StoredDoorOrder[], field: PaymentField) =>
  orders.reduce((sum, order) => sum + toCents(order[field]), 0)

/** Returns a supplier's orders without the refunded ones, which don't count as income. */
function getUnrefundedOrders(shopId: number) {
  // Progress has to be simulated before the status is checked. This step can turn a returning
  // order into a refunded one, which would otherwise still be counted. Orders whose refund is
  // merely requested stay in the result.
  const shopOrders = doorOrders.filter((order) => order.shop === shopId).map(simulateOrderProgress)
  return shopOrders.filter(({ status }) => status !== DoorState.refunded)
}

/**
 * Someone who manages several suppliers gets the first one in the table. The statement methods use
 * this lookup because they take no supplier id from the request.
 */
const findSupplierManagedBy = (manager: Person) => doorSuppliers.find(({ managers }) => managers.includes(manager.id))
const notManagerError = '您不是这个供应商的管理人员'

/**
 * The income statements that suppliers have printed. Each covers the payments between the Unix times `from` and `to`.
 */
const printedStatements = table('doorStatements', () => [
  { id: 1, shop: 3446, from: hoursAgo(24 * 60), to: hoursAgo(24 * 7) },
])
/**
 * Relies on statements being appended in the order they are printed, so the last match is the
 * newest.
 */
const findLastPrintedStatement = (shopId: number) =>
  printedStatements.findLast((statement) => statement.shop === shopId)

/**
 * Returns when a supplier's next statement starts: at the end of the previous statement or, if there is none, 60 days
 * ago.
 */
function getNextStatementStartTime(shopId: number) {
  const hoursInFirstStatement = 60 * 24
  return findLastPrintedStatement(shopId)?.to ?? hoursAgo(hoursInFirstStatement)
}

/**
 * Returns a new income statement for the supplier that the manager works for. For a reprint, returns the last printed
 * statement.
 */
function getIncomeStatement(manager: Person, isReprint: boolean) {
  // The supplier comes from the logged-in manager, not from the request, so a manager can't ask
  // for another supplier's statement here.
  const supplier = findSupplierManagedBy(manager)
  if (!supplier) return refuse(notManagerError)
  const lastStatement = findLastPrintedStatement(supplier.id)
  if (isReprint && !lastStatement) return refuse('还没有打印过对账单')

  // Nothing is saved at this point. The new id goes to the app, and the statement only enters the
  // table when `merchantPrintLogP` is called with that id. Until then, repeated calls start from
  // the same time.
  const newStatement = {
    id: nextId(),
    from: getNextStatementStartTime(supplier.id),
    to: nowInSeconds(),
  }
  // The `!` holds because a reprint without an earlier statement was refused above. A reprint
  // reuses only the id and the period; the totals are calculated again from the current orders, so
  // a later refund lowers them.
  const { id, from, to } = isReprint ? lastStatement! : newStatement
  // The start is exclusive and the end inclusive, because one statement starts exactly where the
  // previous one ends. With periods 100 to 200 and 200 to 300, a payment at 200 falls only into
  // the first. A payment that hasn't been made has the time 0 and falls into neither.
  const isInPeriod = (time: unknown) => Number(time) > from && Number(time) <= to
  const orders = getUnrefundedOrders(supplier.id)
  // The two lists are filtered separately, so an order with both payments in the period is in
  // both. `all_num` therefore counts payments, not orders.
  const ordersWithDeposit = orders.filter((order) => isInPeriod(order.deposit_time))
  const ordersWithFinalPayment = orders.filter((order) => isInPeriod(order.small_balance_time))
  const depositCents = sumPaymentsInCents(ordersWithDeposit, 'deposit')
  const finalPaymentCents = sumPaymentsInCents(ordersWithFinalPayment, 'small_balance')
  return ok({
    id,
    merchantName: supplier.merchant_name,
    startTime: formatTime(from),
    endTime: formatTime(to),
    depositNum: ordersWithDeposit.length,
    depositMoney: toYuan(depositCents),
    smallNum: ordersWithFinalPayment.length,
    smallMoney: toYuan(finalPaymentCents),
    all_num: ordersWithDeposit.length + ordersWithFinalPayment.length,
    all_money: toYuan(depositCents + finalPaymentCents),
    time: formatTime(nowInSeconds()),
    adminName: manager.record.user_nickname,
  })
}

/**
 * Describes one kind of statistics by the payment it looks at and by whether that payment has been
 * made. Types 2 and 3 share a time field and differ only in `isPaid`, as do types 5 and 4.
 */
interface StatisticsType {
  /**
   * The field that tells whether the payment was made: a time above 0 means paid. For completed
   * payments it also supplies the date for the filters.
   */
  timeField: 'deposit_time' | 'postage_time' | 'small_balance_time'
  /** Whether the statistics cover completed payments instead of outstanding ones. */
  isPaid: boolean
}
/** The kinds of payment statistics, keyed by the `type` that the app sends. */
const statisticsTypes: Record<number, StatisticsType> = {
  1: { timeField: 'deposit_time', isPaid: true },
  2: { timeField: 'postage_time', isPaid: true },
  3: { timeField: 'postage_time', isPaid: false },
  4: { timeField: 'small_balance_time', isPaid: false },
  5: { timeField: 'small_balance_time', isPaid: true },
}

/** Returns totals for one type of the user's payments, and a list of these payments. */
function getPaymentStatistics(fields: Fields, me: Person) {
  // A missing, zero or non-numeric type becomes 1, the deposits that have been paid.
  const type = Number(fields.type) || 1
  const { timeField, isPaid } = statisticsTypes[type] ?? statisticsTypes[1]!
  // Outstanding payments have no payment time, so use the time of the order instead.
  const getTime = (order: StoredDoorOrder) => (isPaid ? order[timeField] : order.create_time)

  // Compares dates as text, which works because year, month and day come in that order and are
  // zero-padded: month 09 sorts before month 10. Both limits are inclusive, and a missing or empty
  // limit leaves that side open.
  function isInDateRange(order: StoredDoorOrder) {
    const date = formatTime(getTime(order) ?? 0, 'YYYY-MM-DD')
    return (!fields.start_time || date >= fields.start_time) && (!fields.end_time || date <= fields.end_time)
  }
  const orders = getUserOrders(me, fields).filter((order) => {
    // Both limits are exclusive. This leaves out requests that await review, as well as orders
    // whose refund was requested or accepted, since those have a status of `returning` or higher.
    const isActive = order.status > DoorState.toReview && order.status < DoorState.returning
    const hasBeenPaid = Number(order[timeField]) > 0
    return isActive && hasBeenPaid === isPaid && isInDateRange(order)
  })

  // Types 4 and 5 combine the final payment with the shipping fee. A final payment of 888.50 and a
  // fee of 50.00 give 88850 + 5000 = 93850 cents. Type 1 takes the deposit, and types 2 and 3 take
  // the shipping fee alone.
  function getAmountInCents(order: StoredDoorOrder) {
    const isFinalPayment = type >= 4
    if (isFinalPayment) return toCents(order.small_balance) + toCents(order.postage)
    return toCents(type === 1 ? order.deposit : order.postage)
  }
  const sumInYuan = (summedOrders: StoredDoorOrder[]) =>
    toYuan(summedOrders.reduce((cents, order) => cents + getAmountInCents(order), 0))
  // For outstanding payments, `today_money` covers the orders placed in the last 24 hours, because
  // `getTime` returns the order time for them.
  return ok({
    today_money: sumInYuan(orders.filter((order) => isWithinLast24Hours(getTime(order)))),
    count: orders.length,
    money: sumInYuan(orders),
    list: orders.map((order): PaymentStatisticsRow => ({
      order_number: order.order_number,
      order_pay_way: order.order_pay_way,
      deposit_time: order.deposit_time,
      deposit: order.deposit,
      small_balance: order.small_balance,
      postage: order.postage,
    })),
  })
}

/** Amounts that dealers have paid into their purchase funds, a wallet for buying doors. */
const topUps = table('doorTopUps', () =>
  [105, 123].flatMap((person, personIndex) =>
    [
      { hours: 30, cents: 5000000 },
      { hours: 26 * 24, cents: 1200050 },
      { hours: 61 * 24, cents: 800000 },
    ].map(({ hours, cents }, index) => ({
      id: personIndex * 10 + index + 1,
      person,
      cents,
      time: hoursAgo(hours),
    })),
  ),
)

/** Returns one page of the top-ups (type 1) or order payments (any other type) in a dealer's purchase funds. */
const getPurchaseFundHistory = ({ type, page }: Fields, me: Person): PurchaseFundEntry[] =>
  paginate(Number(type) === 1 ? getTopUpEntries(me) : getOrderPaymentEntries(me), page)

/**
 * Keeps the order of the table, which lists each dealer's newest top-up first. Nothing is sorted
 * here, so a row appended for a newer top-up would appear last.
 */
const getTopUpEntries = (me: Person): PurchaseFundEntry[] =>
  topUps
    .filter((topUp) => topUp.person === me.id)
    .map(({ id, cents, time }) => ({
      id,
      use_type: 1,
      deposit: toYuan(cents),
      deposit_time: time,
      order_pay_way: '后台充值',
    }))

/** Returns the deposits and final payments for the user's orders, newest first. */
function getOrderPaymentEntries(me: Person): PurchaseFundEntry[] {
  // Each order yields two entries with different field names for the deposit and the final
  // payment. Doubling the order id keeps the entry ids distinct: order 91017 gives 182034 and
  // 182035. The extra `time` gives both kinds one common field to filter and sort by.
  const entries = getUserOrders(me, {}).flatMap((order): (PurchaseFundEntry & { time: number })[] => [
    {
      id: order.id * 2,
      use_type: 1,
      deposit: order.deposit,
      deposit_time: order.deposit_time,
      order_pay_way: `订金·${order.merchant_name}`,
      time: Number(order.deposit_time),
    },
    {
      id: order.id * 2 + 1,
      use_type: 2,
      small_balance: order.small_balance,
      small_balance_time: order.small_balance_time,
      order_pay_wayb: `尾款·${order.merchant_name}`,
      time: Number(order.small_balance_time),
    },
  ])
  // Drops payments that haven't been made, whose time is 0. A missing time becomes NaN and is
  // dropped too, which matters because NaN would upset the sorting below.
  const madePayments = entries.filter(({ time }) => time > 0)
  return madePayments.toSorted((first, second) => second.time - first.time)
}

/** The supplier's message to the buyer for each order status. */
const messagesByStatus: Record<number, [title: string, msg: string]> = {
  1: ['订单已审核', '价格和发货地址已经定好，付了订金就开工。'],
  2: ['订金已收到', '正在备货，好了马上告诉您。'],
  3: ['已发货', '货在路上，到了请当面验收。'],
  4: ['尾款待付', '请在截止日期前付清尾款。'],
  5: ['已发货', '货在路上，到了请当面验收。'],
  6: ['订单已完成', '用得怎么样？欢迎来评价。'],
}
/**
 * A message plus two fields for internal use: `shop` groups messages into threads, and `sentAt`
 * serves for sorting and for comparison with reading times. `userMsgList` leaves both out of its
 * reply.
 */
interface SupplierMessage extends DoorNotice {
  /** Id of the supplier's shop. */
  shop: number
  /** Unix time of the message. */
  sentAt: number
}

/**
 * Returns the suppliers' messages to a buyer, newest first. Each order has one message, which depends on the order's
 * status.
 */
function getSupplierMessages(me: Person, fields: Fields): SupplierMessage[] {
  // Requests that aren't approved yet have no message, nor do statuses without an entry in
  // `messagesByStatus`, such as a requested refund.
  const ordersWithMessage = getUserOrders(me, fields).filter(
    (order) => order.approved && messagesByStatus[order.status],
  )
  const messages = ordersWithMessage.map((order) => {
    // The `!` relies on the filter above, which keeps only statuses that have an entry.
    const [title, msg] = messagesByStatus[order.status]!
    // Some sample orders have a status change in the far future, so date a message one hour after the order at the
    // latest.
    const sentAt = Math.min(order.statusSince, Number(order.create_time) + 3600)
    // `create_at` is text for display, while `sentAt` stays in seconds for calculations. An order
    // created at 1000 whose status changed at 9000 gets min(9000, 4600) = 4600.
    return { order_id: order.id, title, msg, create_at: formatTime(sentAt), shop: order.shop, sentAt }
  })
  return messages.toSorted((first, second) => second.sentAt - first.sentAt)
}

/** The times at which users opened a supplier's messages. Only the last entry per user and supplier counts. */
const messageReadTimes = table('doorNoticesRead', (): { person: number; shop: number; time: number }[] => [
  { person: 105, shop: 3448, time: hoursAgo(0) },
])

/** Invoice details that users have given to a supplier, or to all suppliers if `supplier` is 0. */
const invoiceDetails = table('doorInvoices', (): (SupplierInvoiceDetails & { person: number; supplier: number })[] => [
  {
    person: 105,
    supplier: 3447,
    bill_company_name: '青禾县许记木器行',
    bill_company_num: '92510722MA6B3K4X2P',
    bill_company_bank: '青禾农商银行石桥支行',
  },
])
/**
 * Matches the supplier id exactly, so a search for one supplier doesn't fall back to the details
 * saved under 0. It returns the stored row itself, which lets `applyBIllForCompany` update it in
 * place.
 */
const findInvoiceDetails = (me: Person, supplierId: number) =>
  invoiceDetails.find((details) => details.person === me.id && details.supplier === supplierId)
/**
 * This list decides which fields are returned, required and saved. A name added here becomes
 * mandatory for every new submission, while rows saved earlier may lack it.
 */
const invoiceFields = [
  'bill_company_name',
  'bill_company_num',
  'bill_company_bank',
  'bill_company_bank_num',
  'bill_company_add',
  'bill_company_phone',
] as const

/** API methods for the account pages of dealers, salesmen and the suppliers' managers. */
export const doorAccountArea: Area = {
  door: {
    bossMerchantInfo: requireLogin(({ merchant_message_id }, { me }) => {
      // Check the manager before reading any income. The `!` on the next line also depends on this
      // check having matched an existing supplier.
      if (!isStaffOfSupplier(me.id, 'managers', merchant_message_id)) return refuse(notManagerError)
      const supplier = findDoorSupplier(merchant_message_id)!
      const orders = getUnrefundedOrders(supplier.id)
      // Each payment is judged by its own time. If the deposit was paid last week and the final
      // payment an hour ago, only the final payment counts.
      const ordersWithDeposit = orders.filter((order) => isWithinLast24Hours(order.deposit_time))
      const ordersWithFinalPayment = orders.filter((order) => isWithinLast24Hours(order.small_balance_time))
      const depositCents = sumPaymentsInCents(ordersWithDeposit, 'deposit')
      const finalPaymentCents = sumPaymentsInCents(ordersWithFinalPayment, 'small_balance')
      return ok({
        merchant_name: supplier.merchant_name,
        todayAllMoney: toYuan(depositCents + finalPaymentCents),
        todayAllDeposit: toYuan(depositCents),
        todayAllSmallBalance: toYuan(finalPaymentCents),
      })
    }),
    todayOrderList: requireLogin(({ merchant_message_id, type, keywords, page }, { me }) => {
      if (!isStaffOfSupplier(me.id, 'managers', merchant_message_id)) return refuse(notManagerError)
      const shopId = Number(merchant_message_id)
      // Type 2 lists orders by when the final payment arrived and leaves out refunded ones. Any
      // other type lists orders by when they were placed, including refunded ones.
      const showsFinalPayments = Number(type) === 2
      const shopOrders = showsFinalPayments
        ? getUnrefundedOrders(shopId)
        : doorOrders.filter((order) => order.shop === shopId)

      // Part of a phone number is enough for a match. Without keywords this is an empty string,
      // which every phone number contains, so no order is filtered out.
      const phone = String(keywords ?? '').trim()
      const orders = shopOrders
        .filter((order) => isWithinLast24Hours(showsFinalPayments ? order.small_balance_time : order.create_time))
        .filter((order) => String(order.address_data.phone).includes(phone))
        .toSorted((first, second) => Number(second.create_time) - Number(first.create_time))
      // The 'request' format puts the id of the request in `id`, not the order's own id.
      const rows = orders.map((order) => toOrderListRecord(order, 'request'))
      return ok(paginate(rows, page))
    }),
    merchantPrintLog: requireLogin(({ type }, { me }) => getIncomeStatement(me, Number(type) === 2)),
    merchantPrintLogP: requireLogin(({ id }, { me }) => {
      const supplier = findSupplierManagedBy(me)
      const statementId = Number(id)
      // A missing or non-numeric id becomes 0 or NaN, and both are refused here, so no statement
      // is stored without a usable id.
      if (!supplier || !statementId) return refuse('没有可以打印的对账单')
      // An id that is already in the table means the statement was recorded before. Skipping the
      // insertion keeps a repeated call from adding a second row and moving the start of the next
      // statement.
      const isReprint = printedStatements.some((statement) => statement.id === statementId)
      if (!isReprint) {
        // Must be read before the push. Afterwards, the new row would itself be the last
        // statement, and its own end would be returned as the start.
        const from = getNextStatementStartTime(supplier.id)
        printedStatements.push({ id: statementId, shop: supplier.id, from, to: nowInSeconds() })
      }
      return ok(null, '已打印')
    }),

    censusDeposit: requireLogin((fields, { me }) => getPaymentStatistics(fields, me)),
    moneyLog: requireLogin((fields, { me }) => ok(getPurchaseFundHistory(fields, me))),

    userMsg: requireLogin((_fields, { me }) => {
      const allMessages = getSupplierMessages(me, {})
      // A Set keeps insertion order and the messages are sorted newest first, so the threads are
      // ordered by their latest message.
      const shopIds = [...new Set(allMessages.map(({ shop }) => shop))]
      const threads = shopIds.map((shopId) => {
        const { merchant_name, merchant_img } = findDoorSupplier(shopId)!
        const messages = allMessages.filter(({ shop }) => shop === shopId)
        // Reading times are appended, so the last match is the most recent one. Without a match
        // the time falls back to 0, and all messages in the thread count as unread.
        const lastReading = messageReadTimes.findLast(({ person, shop }) => person === me.id && shop === shopId)
        const readTime = lastReading?.time ?? 0
        // The list can't be empty, because the shop id was taken from these messages. Filtering
        // kept their order, so the first is the newest.
        const { msg, create_at } = messages[0]!
        return {
          id: shopId,
          merchant_name,
          merchant_img,
          count: messages.filter(({ sentAt }) => sentAt > readTime).length,
          lastOne: { msg, create_at },
        }
      })
      return ok(threads)
    }),
    userMsgList: requireLogin((fields, { me }) => {
      const messages = getSupplierMessages(me, fields)
      const shopIds = new Set(messages.map(({ shop }) => shop))
      // Marks only suppliers with a message in this reply as read, so opening one supplier's
      // thread leaves the others unread. Rows are added rather than replaced, which is why
      // `userMsg` looks for the last one.
      for (const shop of shopIds) messageReadTimes.push({ person: me.id, shop, time: nowInSeconds() })
      return ok(messages.map(({ order_id, title, msg, create_at }) => ({ order_id, title, msg, create_at })))
    }),

    saleInfo: requireLogin((_fields, { me }) => {
      const employer = doorSuppliers.find(({ salesmen }) => salesmen.includes(me.id))
      if (!employer) return refuse('您不是销售员')
      // The names are passed as the second argument, where other methods pass a message text, and
      // the data stays null.
      return ok(null, { merchant_name: employer.merchant_name, staff_name: me.record.user_nickname })
    }),

    bullInfo: requireLogin((_fields, { me }) => {
      // These details come from the user's own record and are separate from the `invoiceDetails`
      // table. Some names differ as well: `bill_company_tel` here, but `bill_company_phone` there.
      const { bill_company_name, bill_company_num, bill_company_bank } = me.record
      const { bill_company_bankname, bill_company_tel, bill_company_add } = me.record
      return ok({
        bill_company_name,
        bill_company_num,
        bill_company_bank,
        bill_company_bankname,
        bill_company_tel,
        bill_company_add,
      })
    }),
    applyBIllForCompanyDetail: requireLogin(({ merchant_id }, { me }) => {
      // A missing or non-numeric supplier id becomes 0, the key for details that apply to all
      // suppliers. Saving uses the same conversion, so both methods find the same row.
      const savedDetails = findInvoiceDetails(me, Number(merchant_id) || 0)
      // The object has all six names even if nothing was saved; the values are then undefined.
      return ok(Object.fromEntries(invoiceFields.map((name) => [name, savedDetails?.[name]])))
    }),
    applyBIllForCompany: requireLogin(({ merchant_id, ...fields }, { me }) => {
      // All six fields must be filled in. The check runs before anything is written, so an
      // incomplete form leaves the saved details unchanged.
      if (!invoiceFields.every((name) => fields[name])) return refuse('请把开票信息填完整')
      const supplierId = Number(merchant_id) || 0
      const newDetails = Object.fromEntries(invoiceFields.map((name) => [name, String(fields[name])]))
      const savedDetails = findInvoiceDetails(me, supplierId)
      // Updating the existing row keeps one row per user and supplier. This matters because
      // `findInvoiceDetails` returns the first match, so an appended newer row would never be
      // found.
      if (savedDetails) Object.assign(savedDetails, newDetails)
      else invoiceDetails.push({ person: me.id, supplier: supplierId, ...newDetails })
      return ok(null, '保存成功')
    }),
    loan: requireLogin(({ money }) =>
      toCents(money) > 0 ? ok(null, '已提交，客服会联系您') : refuse('请输入贷款金额'),
    ),
  },
  user: {
    applyLoanZx: requireLogin(({ loan_money }) =>
      toCents(loan_money) > 0 ? ok(null, '已提交，客服会联系您') : refuse('请输入申请金额'),
    ),
  },
}
