/*
 * Checks which texts an order shows to the buyer and to the firm in each state.
 */
import { expect, test } from 'vitest'
import { sideOf } from './orders'

// Each list starts with the state text, empty if there is none, followed by the button texts in
// display order. The string '2' must act like the number 2.
test.each([
  [0, ['已取消'], ['已取消']],
  [1, ['', '取消订单', '去支付'], ['待支付']],
  [2, ['已支付', '申请退款'], ['', '去服务']],
  [3, ['服务中', '申请退款'], ['服务中', '确认完成']],
  [4, ['', '申请退款', '待确认'], ['待用户确认']],
  [5, ['', '去评价'], ['待评价']],
  [6, ['已评价'], ['已评价']],
  [7, ['退款中'], ['', '退款申请']],
  [8, ['已退款'], ['已退款']],
  ['2', ['已支付', '申请退款'], ['', '去服务']],
  [9, [''], ['']],
  [undefined, [''], ['']],
])('an order of state %s tells the buyer %j and the firm %j', (status, buyer, firm) => {
  const shown = (who: 'buyer' | 'firm') => {
    const { state, deeds } = sideOf({ status }, who)
    return [state, ...deeds.map(([, text]) => text)]
  }
  expect([shown('buyer'), shown('firm')]).toEqual([buyer, firm])
})
