import type { AccountLogRecord } from '../../../src/areas/backOffice/withdrawals/replies.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { fullIncomeLabels } from '../../../src/records/bill.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { payments, getPaymentMethodName, type Payment } from '../../pay.ts'
import { redeemSmsCode } from '../../sms.ts'
import { getCommissions } from '../../data/commissions.ts'
import { credits } from '../../data/credits.ts'
import { pickupCards } from '../../data/coupons.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopByOwner, type Shop } from '../../data/shops.ts'
import { day, getShopIncome, getIncomeKind, getShopBalance, received, sum, withdrawals } from '../../data/wallets.ts'

/** Paid in cash to whoever brought the goods: the shop's money, but not to be withdrawn yet. */
const cashOnDelivery: Record<number, number> = { 11: 6850 }

/** Whose wallet is meant: 1 his shop's, 2 his own. Without the field it is the shop's. */
const shopMeant = ({ isMerchants = 1 }: Fields, me: Person) =>
  Number(isMerchants) === 1 ? findShopByOwner(me.id) : undefined

const countsVoucher = (one: Payment) => getIncomeKind(one) === OrderKind.scanToPay && one.subsidy > 0

const shopIncome = (shop: Shop): AccountLogRecord[] =>
  getShopIncome(shop).map((one) => ({
    id: one.orderId,
    create_time: formatTime(one.paidAt),
    // It is called after the voucher that was used.
    order_type: getIncomeKind(one) === OrderKind.scanToPay && !one.subsidy ? 0 : getIncomeKind(one),
    order_pay_way: `${getPaymentMethodName(one)}收款`,
    // The app adds a voucher's part itself.
    now_money: toYuan(countsVoucher(one) ? one.cents : received(one)),
    order_price: toYuan(received(one)),
    subsidy: countsVoucher(one) ? toYuan(one.subsidy) : '',
    use_time: one.paidAt + 3600,
  }))

/** What came to somebody's own balance. */
function ownIncome(me: Person): AccountLogRecord[] {
  const line = (id: number, create_time: string, order_pay_way: string, now_money: string) => ({
    id,
    create_time,
    order_type: 0,
    order_pay_way,
    now_money,
  })
  return [
    ...payments
      .filter((one) => one.personId === me.id && one.refundedAt && Number(one.fields.type) === PayType.balance)
      .map((one) => line(one.orderId, formatTime(one.refundedAt!), '退款到余额', toYuan(one.cents))),
    ...getCommissions(me).map((one) => line(one.id, one.create_time, '分销收益', one.earned)),
    ...payments
      .filter((one) => one.payee?.id === me.id && one.paidAt)
      .map((one) => line(one.orderId, formatTime(one.paidAt), `${getPaymentMethodName(one)}收款`, toYuan(one.cents))),
    ...credits
      .filter(({ user_id }) => user_id === me.id)
      .map(({ id, time, what, cents }) => line(id, formatTime(time), what, toYuan(cents))),
  ].toSorted((one, other) => other.create_time.localeCompare(one.create_time))
}

function incomeFor(fields: Fields, me: Person) {
  const shop = shopMeant(fields, me)
  return shop ? shopIncome(shop) : ownIncome(me)
}

const outgoingOf = (fields: Fields, me: Person) => {
  const shop = shopMeant(fields, me)
  return withdrawals
    .filter((one) => (shop ? one.shopId === shop.id : !one.shopId && one.personId === me.id))
    .toSorted((one, other) => other.time - one.time)
}

/** Most that can go to WeChat on a day, in cents, by the `type` of the request. */
const mostADay: Record<string, number> = { 1: 300_00, 2: 20_000_00 }

/** Takes a bank card for the merchant's money, once the code that was sent to him is right. */
export function keepCard({ mobile, code, ...fields }: Fields, shop: Shop) {
  const { cash_card_no, cash_card_type, cash_holder_name, cash_bank_name } = fields
  if (!/^\d{12,19}$/.test(String(cash_card_no))) return refuse('银行卡号不对，请检查')
  if (!cash_holder_name || !cash_bank_name) return refuse('请填写开户行和姓名')
  if (mobile !== findPersonById(shop.user_id)?.mobile || !redeemSmsCode(mobile, code)) return refuse('验证码不对')
  Object.assign(shop, { cash_card_no, cash_card_type: Number(cash_card_type), cash_holder_name, cash_bank_name })
  return ok(null, '保存成功')
}

/** Withdrawals to WeChat, and of a merchant's whole purse to his bank card. */
export const withdrawalArea: Area = {
  merchant: {
    getRate: () => ok(0.006),
    AccountList: requireLogin((fields, { me }) => {
      if (Number(fields.type) === 1) return ok({ order: paginate(incomeFor(fields, me), fields.page) })
      const rows = outgoingOf(fields, me).map(({ id, time, cents, toCard }) => ({
        id,
        create_time: formatTime(time),
        order_type: OrderKind.withdrawal,
        order_pay_way: toCard ? '银行卡' : '微信',
        now_money: toYuan(cents),
        order_price: toYuan(cents),
      }))
      return ok({ order: paginate(rows, fields.page) })
    }),
    doCash: requireLogin((fields, { me }) => {
      const { money, name, code, mobile, isMerchants = 1, type, openid } = fields
      const shop = shopMeant(fields, me)
      const cents = toCents(money)
      if (Number(isMerchants) === 1 && !shop) return refuse('您还不是商户')
      if (!String(name ?? '').trim()) return refuse('请填写真实姓名')
      // The web names the WeChat that has opened it; everywhere else it is the linked one.
      if (!(openid ?? me.record.openid)) return refuse('没有找到收款的微信')
      if (cents < 200) return refuse('至少提现2元')
      if (cents > (shop ? getShopBalance(shop) : me.cents)) return refuse('余额不足')
      const today = outgoingOf(fields, me).filter(({ toCard, time }) => !toCard && day(time) === day(nowInSeconds()))
      const most = mostADay[Number(type)] ?? 5000_00
      if (cents + sum(today.map((one) => one.cents)) > most) return refuse(`每天最多提现${most / 100}元`)
      if (mobile !== me.mobile || !redeemSmsCode(mobile, code)) return refuse('验证码不对')
      if (!shop) me.cents -= cents
      withdrawals.push({
        id: nextId(withdrawals),
        shopId: shop?.id ?? 0,
        personId: me.id,
        toCard: false,
        time: nowInSeconds(),
        cents,
      })
      return ok(null, '提现成功')
    }),
    getMerMoneyInLog: requireMerchant((_fields, shop) =>
      ok(
        shopIncome(shop).map(({ create_time, order_type, order_pay_way, order_price }) => ({
          create_time,
          title: (fullIncomeLabels as Record<number, string>)[Number(order_type)] ?? order_pay_way,
          money: order_price,
        })),
      ),
    ),
    getCashOrder: requireMerchant((_fields, shop) => ok(toYuan(cashOnDelivery[shop.id] ?? 0))),
    getMerBenjin: requireMerchant((_fields, shop) => {
      const used = pickupCards.filter(({ status, orders }) =>
        orders?.some((id) => status === 1 && payments.some((one) => one.orderId === id && one.shopId === shop.id)),
      )
      return ok({ money: toYuan(sum(used.map(({ coupon_money }) => toCents(coupon_money)))) })
    }),
    merchant_createOrder: requireMerchant((_fields, shop) => {
      const cents = getShopBalance(shop)
      if (!shop.cash_card_no) return refuse('请先绑定银行卡')
      if (cents < 200) return refuse('余额不足2元，不能提现')
      withdrawals.push({
        id: nextId(withdrawals),
        shopId: shop.id,
        personId: shop.user_id,
        toCard: true,
        time: nowInSeconds(),
        cents,
      })
      return ok(null, '提现申请中')
    }),
  },
}
