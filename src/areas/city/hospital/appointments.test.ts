import { expect, test } from 'vitest'
import { deedsFor, standsIn, stateFor } from './appointments'

const unpaid = { status: 1, row_type: 1 }
const billed = { ...unpaid, order_number: 'GH1' }
const paid = { ...billed, row_type: '2' }
const queue = { ...paid, room_number: 2, room_sort: '12' }

test.each([
  [unpaid, '暂无排号', ['取消预约'], '', ['确认缴费'], undefined],
  [billed, '暂无排号', [], '', ['确认缴费'], 1],
  [paid, '暂无排号', [], '', ['加入就诊'], 1],
  [{ ...queue, status: '3' }, '2室 12号', [], '待就诊', ['叫号', '就诊'], 3],
  [{ ...queue, status: 4 }, '2室 12号', [], '就诊中', ['已确诊'], 3],
  [{ ...queue, status: 2 }, '已确诊', ['立即评价'], '已完成', [], 2],
  [{ ...unpaid, status: 5 }, '已取消', [], '', [], undefined],
])('%o reads %s with %j; for the doctor "%s" with %j, in tab %s', (booking, ...then) => {
  const texts = (side: 'patient' | 'doctor') => deedsFor(side, booking).map(({ text }) => text)
  expect([
    stateFor('patient', booking).text,
    texts('patient'),
    stateFor('doctor', booking).text,
    texts('doctor'),
    [1, 3, 2].find((tab) => standsIn(tab, booking)),
  ]).toEqual(then)
})
