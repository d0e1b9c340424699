/*
 * Lets users look up a water or gas bill and pay it. The lookup and both payment callbacks find
 * the meter through findUtilityMeter, so they need the same merchant_id and house_number. The
 * price is checked against the meter before payment, and onPaid then clears the debt on that same
 * meter, so the next lookup reports nothing due.
 */
import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { meters } from '../../data/meters.ts'
import { addPaidOrder } from '../../data/orders.ts'
import { registerOrderKind } from '../../pay.ts'

/** Finds a customer's water or gas meter. `house_number` contains the customer number or the card number. */
function findUtilityMeter({ merchant_id, house_number }: Fields) {
  const enteredNumber = String(house_number ?? '').trim()
  if (!enteredNumber) return undefined
  return meters.find(({ companyId, customerNumber, cardNumber }) => {
    // The company has to match as well, so a number entered for the wrong company finds nothing.
    const matchesNumber = enteredNumber === customerNumber || enteredNumber === cardNumber
    return matchesNumber && companyId === Number(merchant_id)
  })
}

registerOrderKind(OrderKind.utilities, {
  getPriceOrError(fields) {
    // An unknown meter gives undefined and a paid one gives 0, and both end in the same message.
    const amountDue = findUtilityMeter(fields)?.amountDueInCents
    if (!amountDue) return '没有要缴的费用'
    // The client sends the amount it has shown to the user, in yuan. If the meter's amount has
    // changed since then, the payment is refused, so nobody pays a sum they haven't seen.
    const isUpToDate = amountDue === toCents(fields.money)
    return isUpToDate ? amountDue : '账单已经变了，请重新查询'
  },
  onPaid(fields, me, cents) {
    // The assertion relies on getPriceOrError having found a meter for the same fields.
    Object.assign(findUtilityMeter(fields)!, { amountDueInCents: 0, previousBalanceInCents: 0 })
    return addPaidOrder(me.id, OrderKind.utilities, Number(fields.merchant_id), cents)
  },
})

/** Water and gas bills. */
export const utilityArea: Area = {
  user: {
    water: requireLogin((fields) => {
      const meter = findUtilityMeter(fields)
      if (!meter) return refuse('没有查到这个户号')
      const { amountDueInCents, previousBalanceInCents } = meter
      const bill = {
        用户编号: meter.customerNumber,
        欠费月份: meter.billingMonth,
        用量: meter.consumption,
        上次余额: toYuan(previousBalanceInCents),
        本次余额: toYuan(-amountDueInCents),
        总欠费: toYuan(amountDueInCents),
      }
      // `result` is true when nothing is due, and `msg` is then null instead of a bill. While
      // money is owed, the member's balance is shown as 0, and the bill has the debt as a negative
      // current balance.
      return ok({
        member: {
          用户名称: meter.name,
          用户地址: meter.address,
          用户电话: meter.phone,
          用户性质: meter.customerType,
          用户余额: toYuan(amountDueInCents ? 0 : previousBalanceInCents),
        },
        result: !amountDueInCents,
        msg: amountDueInCents ? bill : null,
      })
    }),
  },
}
