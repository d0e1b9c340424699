import type { AccountLogRecord } from '../../../src/areas/backOffice/withdrawals/replies.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { fullIncomeLabels } from '../../../src/records/bill.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { getCommissions } from '../../data/commissions.ts'
import { pickupCards } from '../../data/coupons.ts'
import { credits } from '../../data/credits.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopByOwner, type Shop } from '../../data/shops.ts'
import {
  formatIsoDate,
  getCreditedPayments,
  getPaymentOrderType,
  getShopBalance,
  getCreditedCents,
  sumCents,
  withdrawals,
} from '../../data/wallets.ts'
import { payments, getPaymentMethodName, type Payment } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Sample cash payments on delivery, in cents, keyed by shop ID. Shops can't withdraw this money yet. */
const cashOnDelivery: Record<number, number> = { 11: 6850 }

/** Smallest amount that a user can withdraw, in cents. */
const minWithdrawal = 200

/** Order type for which the app has no label. The app shows `order_pay_way` as the title of such records. */
const unlabelledOrderType = 0

/**
 * Returns the user's shop if a request is about the shop's wallet, or undefined if it's about the personal wallet.
 * `isMerchants` is 1 for the shop's wallet, which is also the default.
 */
const findShopOfWallet = ({ isMerchants = 1 }: Fields, me: Person) =>
  Number(isMerchants) === 1 ? findShopByOwner(me.id) : undefined

function toShopIncomeRecord(payment: Payment): AccountLogRecord {
  const orderType = getPaymentOrderType(payment)
  const isScanToPay = orderType === OrderKind.scanToPay
  const hasCityVoucher = isScanToPay && payment.subsidy > 0
  const creditedYuan = toYuan(getCreditedCents(payment))
  return {
    id: payment.orderId,
    create_time: formatTime(payment.paidAt),
    // The app labels all `scanToPay` records as payments with a city voucher, so only use this type with a voucher.
    order_type: isScanToPay && !hasCityVoucher ? unlabelledOrderType : orderType,
    order_pay_way: `${getPaymentMethodName(payment)}收款`,
    // If the customer used a city voucher, the app adds `subsidy` to `now_money`.
    now_money: hasCityVoucher ? toYuan(payment.cents) : creditedYuan,
    order_price: creditedYuan,
    subsidy: hasCityVoucher ? toYuan(payment.subsidy) : '',
    // In the sample data, customers use their coupons an hour after buying them.
    use_time: payment.paidAt + 3600,
  }
}
const getShopIncomeRecords = (shop: Shop) => getCreditedPayments(shop).map(toShopIncomeRecord)

/** Creates a record of money that was credited to a user's personal balance. */
const createPersonalIncomeRecord = (
  id: number,
  create_time: string,
  title: string,
  yuan: string,
): AccountLogRecord & { create_time: string } => ({
  id,
  create_time,
  order_type: unlabelledOrderType,
  order_pay_way: title,
  now_money: yuan,
})

/** Returns everything that was credited to a user's personal balance, newest first. */
function getPersonalIncomeRecords(user: Person): AccountLogRecord[] {
  const refunds = payments
    .filter(({ personId, refundedAt, fields }) => {
      const isPaidFromBalance = Number(fields.type) === PayType.balance
      return personId === user.id && refundedAt && isPaidFromBalance
    })
    .map(({ orderId, refundedAt, cents }) =>
      createPersonalIncomeRecord(orderId, formatTime(refundedAt!), '退款到余额', toYuan(cents)),
    )
  const commissions = getCommissions(user).map(({ id, create_time, earned }) =>
    createPersonalIncomeRecord(id, create_time, '分销收益', earned),
  )
  const receivedPayments = payments
    .filter(({ payee, paidAt }) => payee?.id === user.id && paidAt)
    .map((payment) =>
      createPersonalIncomeRecord(
        payment.orderId,
        formatTime(payment.paidAt),
        `${getPaymentMethodName(payment)}收款`,
        toYuan(payment.cents),
      ),
    )
  const otherCredits = credits
    .filter(({ user_id }) => user_id === user.id)
    .map(({ id, time, title, cents }) => createPersonalIncomeRecord(id, formatTime(time), title, toYuan(cents)))
  return [...refunds, ...commissions, ...receivedPayments, ...otherCredits].toSorted((a, b) =>
    b.create_time.localeCompare(a.create_time),
  )
}

/** Returns the withdrawals from the requested wallet, newest first. */
function getWithdrawalsFromWallet(fields: Fields, me: Person) {
  const shop = findShopOfWallet(fields, me)
  // `shopId` is 0 if the money came from a personal wallet.
  const walletWithdrawals = shop
    ? withdrawals.filter(({ shopId }) => shopId === shop.id)
    : withdrawals.filter(({ shopId, personId }) => shopId === 0 && personId === me.id)
  return walletWithdrawals.toSorted((a, b) => b.time - a.time)
}

/** Daily limits for withdrawals to WeChat, in cents. The request's `type` is 1 in the app and 2 on the website. */
const dailyLimits: Record<string, number> = { 1: 300_00, 2: 20_000_00 }
const defaultDailyLimit = 5000_00

/** Saves the bank card that receives a merchant's withdrawals. The SMS code (`code`) confirms the change. */
export function saveBankCard({ mobile, code, ...fields }: Fields, shop: Shop) {
  const { cash_card_no, cash_card_type, cash_holder_name, cash_bank_name } = fields
  if (!/^\d{12,19}$/.test(String(cash_card_no))) return refuse('银行卡号不对，请检查')
  if (!cash_holder_name || !cash_bank_name) return refuse('请填写开户行和姓名')
  if (mobile !== findPersonById(shop.user_id)?.mobile || !redeemSmsCode(mobile, code)) return refuse('验证码不对')
  Object.assign(shop, { cash_card_no, cash_card_type: Number(cash_card_type), cash_holder_name, cash_bank_name })
  return ok(null, '保存成功')
}

/** API methods for wallets. All users can withdraw money to WeChat. Merchants can also withdraw it to a bank card. */
export const withdrawalArea: Area = {
  merchant: {
    getRate: () => ok(0.006),
    AccountList: requireLogin((fields, { me }) => {
      const wantsIncome = Number(fields.type) === 1
      if (wantsIncome) {
        const shop = findShopOfWallet(fields, me)
        const incomeRecords = shop ? getShopIncomeRecords(shop) : getPersonalIncomeRecords(me)
        return ok({ order: paginate(incomeRecords, fields.page) })
      }
      const withdrawalRecords = getWithdrawalsFromWallet(fields, me).map(({ id, time, cents, isToBankCard }) => ({
        id,
        create_time: formatTime(time),
        order_type: OrderKind.withdrawal,
        order_pay_way: isToBankCard ? '银行卡' : '微信',
        now_money: toYuan(cents),
        order_price: toYuan(cents),
      }))
      return ok({ order: paginate(withdrawalRecords, fields.page) })
    }),
    doCash: requireLogin((fields, { me }) => {
      const { money, name, code, mobile, isMerchants = 1, type, openid } = fields
      const shop = findShopOfWallet(fields, me)
      const cents = toCents(money)
      if (Number(isMerchants) === 1 && !shop) return refuse('您还不是商户')
      if (!String(name ?? '').trim()) return refuse('请填写真实姓名')
      // The website sends the `openid` of the current WeChat account. The app withdraws to the linked account instead.
      if (!(openid ?? me.record.openid)) return refuse('没有找到收款的微信')
      if (cents < minWithdrawal) return refuse('至少提现2元')
      if (cents > (shop ? getShopBalance(shop) : me.cents)) return refuse('余额不足')
      const today = formatIsoDate(nowInSeconds())
      const todaysWithdrawals = getWithdrawalsFromWallet(fields, me).filter(
        ({ isToBankCard, time }) => !isToBankCard && formatIsoDate(time) === today,
      )
      const dailyLimit = dailyLimits[Number(type)] ?? defaultDailyLimit
      const centsWithdrawnToday = sumCents(todaysWithdrawals.map((withdrawal) => withdrawal.cents))
      if (cents + centsWithdrawnToday > dailyLimit) return refuse(`每天最多提现${dailyLimit / 100}元`)
      if (mobile !== me.mobile || !redeemSmsCode(mobile, code)) return refuse('验证码不对')
      // Only the personal balance is stored. The shop's balance is calculated from its payments and withdrawals.
      if (!shop) me.cents -= cents
      withdrawals.push({
        id: nextId(),
        shopId: shop?.id ?? 0,
        personId: me.id,
        isToBankCard: false,
        time: nowInSeconds(),
        cents,
      })
      return ok(null, '提现成功')
    }),
    getMerMoneyInLog: requireMerchant((_fields, shop) =>
      ok(
        getShopIncomeRecords(shop).map(({ create_time, order_type, order_pay_way, order_price }) => ({
          create_time,
          title: (fullIncomeLabels as Record<number, string>)[Number(order_type)] ?? order_pay_way,
          money: order_price,
        })),
      ),
    ),
    getCashOrder: requireMerchant((_fields, shop) => ok(toYuan(cashOnDelivery[shop.id] ?? 0))),
    getMerBenjin: requireMerchant((_fields, shop) => {
      const shopOrderIds = payments.filter(({ shopId }) => shopId === shop.id).map(({ orderId }) => orderId)
      const redeemedCards = pickupCards.filter(
        ({ status, orders = [] }) => status === 1 && orders.some((id) => shopOrderIds.includes(id)),
      )
      return ok({ money: toYuan(sumCents(redeemedCards.map(({ coupon_money }) => toCents(coupon_money)))) })
    }),
    merchant_createOrder: requireMerchant((_fields, shop) => {
      const cents = getShopBalance(shop)
      if (!shop.cash_card_no) return refuse('请先绑定银行卡')
      if (cents < minWithdrawal) return refuse('余额不足2元，不能提现')
      withdrawals.push({
        id: nextId(),
        shopId: shop.id,
        personId: shop.user_id,
        isToBankCard: true,
        time: nowInSeconds(),
        cents,
      })
      return ok(null, '提现申请中')
    }),
  },
}
