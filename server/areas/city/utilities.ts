import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { registerOrderKind } from '../../pay.ts'
import { meters } from '../../data/meters.ts'
import { addPaidOrder } from '../../data/orders.ts'

/** By the household's number or that of its card. */
const meterOf = ({ merchant_id, house_number }: Fields) => {
  const typed = String(house_number ?? '').trim()
  return meters.find(
    ({ company, number, card }) => company === Number(merchant_id) && typed && [number, card].includes(typed),
  )
}

registerOrderKind(OrderKind.utilities, {
  price(fields) {
    const owed = meterOf(fields)?.owed
    if (!owed) return '没有要缴的费用'
    return owed === toCents(fields.money) ? owed : '账单已经变了，请重新查询'
  },
  paid(fields, me, cents) {
    Object.assign(meterOf(fields)!, { owed: 0, before: 0 })
    return addPaidOrder(me.id, OrderKind.utilities, Number(fields.merchant_id), cents)
  },
})

/** Bills for water and gas. */
export const utilityArea: Area = {
  user: {
    water: requireLogin((fields) => {
      const meter = meterOf(fields)
      if (!meter) return refuse('没有查到这个户号')
      const { name, address, phone, kind, number, month, used, owed, before } = meter
      return ok({
        member: {
          用户名称: name,
          用户地址: address,
          用户电话: phone,
          用户性质: kind,
          用户余额: toYuan(owed ? 0 : before),
        },
        result: !owed,
        msg: owed
          ? {
              用户编号: number,
              欠费月份: month,
              用量: used,
              上次余额: toYuan(before),
              本次余额: toYuan(-owed),
              总欠费: toYuan(owed),
            }
          : null,
      })
    }),
  },
}
