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
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { doorSupplier, doorSuppliers } from '../../data/doors.ts'
import type { Person } from '../../data/people.ts'
import { deals, getUserOrders, toListRecord, simulateOrderProgress, type StoredDoorOrder } from './orders.ts'
import { isStaff } from './people.ts'

/** The town's day has no midnight, or its figures would be gone in the morning. */
const isToday = (time: unknown) => Number(time) > nowInSeconds() - 24 * 3600
/** What a supplier was paid for; the money of the others went back. */
const keptBy = (shop: number) =>
  deals.filter((one) => one.shop === shop && simulateOrderProgress(one).status !== DoorState.refunded)
const sumOf = (all: StoredDoorOrder[], part: 'deposit' | 'small_balance') =>
  all.reduce((sum, one) => sum + toCents(one[part]), 0)

const supplierOf = (manager: Person) => doorSuppliers.find(({ managers }) => managers.includes(manager.id))
const notManager = '您不是这个供应商的管理人员'

/** Statements that were printed; the next one begins where the last has ended. */
const printed = table('doorStatements', () => [{ id: 1, shop: 3446, from: hoursAgo(24 * 60), to: hoursAgo(24 * 7) }])

function statement(manager: Person, again: boolean) {
  const shop = supplierOf(manager)
  if (!shop) return refuse(notManager)
  const last = printed.findLast((one) => one.shop === shop.id)
  if (again && !last) return refuse('还没有打印过对账单')
  const { id, from, to } = again
    ? last!
    : { id: nextId(printed), from: last?.to ?? hoursAgo(24 * 60), to: nowInSeconds() }
  const within = (time: unknown) => Number(time) > from && Number(time) <= to
  const sold = keptBy(shop.id)
  const deposits = sold.filter((one) => within(one.deposit_time))
  const rests = sold.filter((one) => within(one.small_balance_time))
  const [depositCents, restCents] = [sumOf(deposits, 'deposit'), sumOf(rests, 'small_balance')]
  return ok({
    id,
    merchantName: shop.merchant_name,
    startTime: formatTime(from),
    endTime: formatTime(to),
    depositNum: deposits.length,
    depositMoney: toYuan(depositCents),
    smallNum: rests.length,
    smallMoney: toYuan(restCents),
    all_num: deposits.length + rests.length,
    all_money: toYuan(depositCents + restCents),
    time: formatTime(nowInSeconds()),
    adminName: manager.record.user_nickname,
  })
}

/** Which payments a page of figures is about, by its `type`. */
const kinds: Record<number, { time: 'deposit_time' | 'postage_time' | 'small_balance_time'; paid: boolean }> = {
  1: { time: 'deposit_time', paid: true },
  2: { time: 'postage_time', paid: true },
  3: { time: 'postage_time', paid: false },
  4: { time: 'small_balance_time', paid: false },
  5: { time: 'small_balance_time', paid: true },
}

function census(fields: Fields, me: Person) {
  const type = Number(fields.type) || 1
  const { time, paid } = kinds[type] ?? kinds[1]!
  const dayOf = (one: StoredDoorOrder) => formatTime((paid ? one[time] : one.create_time) ?? 0, 'YYYY-MM-DD')
  const found = getUserOrders(me, fields).filter(
    (one) =>
      one.status > DoorState.toReview &&
      one.status < DoorState.returning &&
      Number(one[time]) > 0 === paid &&
      (!fields.start_time || dayOf(one) >= fields.start_time) &&
      (!fields.end_time || dayOf(one) <= fields.end_time),
  )
  const centsOf = (one: StoredDoorOrder) => {
    if (type >= 4) return toCents(one.small_balance) + toCents(one.postage)
    return toCents(type === 1 ? one.deposit : one.postage)
  }
  const sum = (all: StoredDoorOrder[]) => toYuan(all.reduce((cents, one) => cents + centsOf(one), 0))
  return ok({
    today_money: sum(found.filter((one) => isToday(paid ? one[time] : one.create_time))),
    count: found.length,
    money: sum(found),
    list: found.map((one): PaymentStatisticsRow => ({
      order_number: one.order_number,
      order_pay_way: one.order_pay_way,
      deposit_time: one.deposit_time,
      deposit: one.deposit,
      small_balance: one.small_balance,
      postage: one.postage,
    })),
  })
}

/** What came into somebody's purchase funds from outside. */
const topUps = table('doorTopUps', () =>
  [105, 123].flatMap((person, index) =>
    [30, 26 * 24, 61 * 24].map((hours, place) => ({
      id: index * 10 + place + 1,
      person,
      cents: [5000000, 1200050, 800000][place]!,
      time: hoursAgo(hours),
    })),
  ),
)

function funds({ type, page }: Fields, me: Person): PurchaseFundEntry[] {
  if (Number(type) === 1)
    return paginate(
      topUps
        .filter((one) => one.person === me.id)
        .map(({ id, cents, time }) => ({
          id,
          use_type: 1,
          deposit: toYuan(cents),
          deposit_time: time,
          order_pay_way: '后台充值',
        })),
      page,
    )
  const paid = getUserOrders(me, {}).flatMap((one): (PurchaseFundEntry & { time: number })[] => [
    {
      id: one.id * 2,
      use_type: 1,
      deposit: one.deposit,
      deposit_time: one.deposit_time,
      order_pay_way: `订金·${one.merchant_name}`,
      time: Number(one.deposit_time),
    },
    {
      id: one.id * 2 + 1,
      use_type: 2,
      small_balance: one.small_balance,
      small_balance_time: one.small_balance_time,
      order_pay_wayb: `尾款·${one.merchant_name}`,
      time: Number(one.small_balance_time),
    },
  ])
  return paginate(
    paid.filter(({ time }) => time > 0).toSorted((one, other) => other.time - one.time),
    page,
  )
}

const said: Record<number, [title: string, msg: string]> = {
  1: ['订单已审核', '价格和发货地址已经定好，付了订金就开工。'],
  2: ['订金已收到', '正在备货，好了马上告诉您。'],
  3: ['已发货', '货在路上，到了请当面验收。'],
  4: ['尾款待付', '请在截止日期前付清尾款。'],
  5: ['已发货', '货在路上，到了请当面验收。'],
  6: ['订单已完成', '用得怎么样？欢迎来评价。'],
}
type Notice = DoorNotice & { shop: number; since: number }
const noticesFor = (me: Person, fields: Fields): Notice[] =>
  getUserOrders(me, fields)
    .filter((one) => one.approved && said[one.status])
    .map((one) => {
      const [title, msg] = said[one.status]!
      // `since` lies in the future for orders that stay as they are; show an hour after the order instead.
      const since = Math.min(one.statusSince, Number(one.create_time) + 3600)
      return { order_id: one.id, title, msg, create_at: formatTime(since), shop: one.shop, since }
    })
    .toSorted((one, other) => other.since - one.since)

/** Up to when somebody has read what a supplier wrote. */
const readUntil = table('doorNoticesRead', (): { person: number; shop: number; time: number }[] => [
  { person: 105, shop: 3448, time: hoursAgo(0) },
])

/** What a company has told one supplier for its invoices; 0 stands for all. */
const invoiceData = table('doorInvoices', (): (SupplierInvoiceDetails & { person: number; supplier: number })[] => [
  {
    person: 105,
    supplier: 3447,
    bill_company_name: '青禾县许记木器行',
    bill_company_num: '92510722MA6B3K4X2P',
    bill_company_bank: '青禾农商银行石桥支行',
  },
])
const dataFields = [
  'bill_company_name',
  'bill_company_num',
  'bill_company_bank',
  'bill_company_bank_num',
  'bill_company_add',
  'bill_company_phone',
] as const

/** Who one is for the doors: a supplier's manager with his figures, a dealer with funds, notices and invoices. */
export const doorAccountArea: Area = {
  door: {
    bossMerchantInfo: requireLogin(({ merchant_message_id }, { me }) => {
      if (!isStaff(me.id, 'managers', merchant_message_id)) return refuse(notManager)
      const shop = doorSupplier(merchant_message_id)!
      const sold = keptBy(shop.id)
      const deposits = sumOf(
        sold.filter((one) => isToday(one.deposit_time)),
        'deposit',
      )
      const rests = sumOf(
        sold.filter((one) => isToday(one.small_balance_time)),
        'small_balance',
      )
      return ok({
        merchant_name: shop.merchant_name,
        todayAllMoney: toYuan(deposits + rests),
        todayAllDeposit: toYuan(deposits),
        todayAllSmallBalance: toYuan(rests),
      })
    }),
    todayOrderList: requireLogin(({ merchant_message_id, type, keywords, page }, { me }) => {
      if (!isStaff(me.id, 'managers', merchant_message_id)) return refuse(notManager)
      const [shop, ofRests] = [Number(merchant_message_id), Number(type) === 2]
      const found = (ofRests ? keptBy(shop) : deals.filter((one) => one.shop === shop))
        .filter((one) => isToday(ofRests ? one.small_balance_time : one.create_time))
        .filter((one) => String(one.address_data.phone).includes(String(keywords ?? '').trim()))
        .toSorted((one, other) => Number(other.create_time) - Number(one.create_time))
      return ok(
        paginate(
          found.map((one) => toListRecord(one, 'request')),
          page,
        ),
      )
    }),
    merchantPrintLog: requireLogin(({ type }, { me }) => statement(me, Number(type) === 2)),
    merchantPrintLogP: requireLogin(({ id }, { me }) => {
      const shop = supplierOf(me)
      if (!shop || !Number(id)) return refuse('没有可以打印的对账单')
      const last = printed.findLast((one) => one.shop === shop.id)
      if (!printed.some((one) => one.id === Number(id)))
        printed.push({ id: Number(id), shop: shop.id, from: last?.to ?? hoursAgo(24 * 60), to: nowInSeconds() })
      return ok(null, '已打印')
    }),

    censusDeposit: requireLogin((fields, { me }) => census(fields, me)),
    moneyLog: requireLogin((fields, { me }) => ok(funds(fields, me))),

    userMsg: requireLogin((_fields, { me }) => {
      const all = noticesFor(me, {})
      return ok(
        [...new Set(all.map(({ shop }) => shop))].map((id) => {
          const { merchant_name, merchant_img } = doorSupplier(id)!
          const own = all.filter(({ shop }) => shop === id)
          const read = readUntil.findLast((one) => one.person === me.id && one.shop === id)?.time ?? 0
          const { msg, create_at } = own[0]!
          return {
            id,
            merchant_name,
            merchant_img,
            count: own.filter(({ since }) => since > read).length,
            lastOne: { msg, create_at },
          }
        }),
      )
    }),
    userMsgList: requireLogin((fields, { me }) => {
      const found = noticesFor(me, fields)
      for (const shop of new Set(found.map((one) => one.shop)))
        readUntil.push({ person: me.id, shop, time: nowInSeconds() })
      return ok(found.map(({ order_id, title, msg, create_at }) => ({ order_id, title, msg, create_at })))
    }),

    saleInfo: requireLogin((_fields, { me }) => {
      const shop = doorSuppliers.find(({ salesmen }) => salesmen.includes(me.id))
      if (!shop) return refuse('您不是销售员')
      return ok(null, { merchant_name: shop.merchant_name, staff_name: me.record.user_nickname })
    }),

    bullInfo: requireLogin((_fields, { me }) => {
      const { bill_company_name, bill_company_num, bill_company_bank, ...more } = me.record
      const { bill_company_bankname, bill_company_tel, bill_company_add } = more
      const paying = { bill_company_bank, bill_company_bankname }
      return ok({ bill_company_name, bill_company_num, ...paying, bill_company_tel, bill_company_add })
    }),
    applyBIllForCompanyDetail: requireLogin(({ merchant_id }, { me }) => {
      const found = invoiceData.find((one) => one.person === me.id && one.supplier === (Number(merchant_id) || 0))
      return ok(Object.fromEntries(dataFields.map((name) => [name, found?.[name]])))
    }),
    applyBIllForCompany: requireLogin(({ merchant_id, ...fields }, { me }) => {
      if (!dataFields.every((name) => fields[name])) return refuse('请把开票信息填完整')
      const supplier = Number(merchant_id) || 0
      const data = Object.fromEntries(dataFields.map((name) => [name, String(fields[name])]))
      const found = invoiceData.find((one) => one.person === me.id && one.supplier === supplier)
      if (found) Object.assign(found, data)
      else invoiceData.push({ person: me.id, supplier, ...data })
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
