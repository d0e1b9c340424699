import { expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { keepCart, wantedGoods } from './snapshot'
import { estimate, periodsFor } from './terms'

test.each([
  ['dealer', 1, [30, 60, 90, 180], 180],
  ['dealer', '3', [5, 10, 15, 20, 25, 30], 30],
  ['factory', 1, [0, 30, 60, 90, 180], undefined],
  ['factory', 8, [5, 10, 15, 20, 25, 30], undefined],
  ['salesman', 3, [1, 5, 10, 15, 20, 25, 30], 30],
] as const)('a %s may take so long at a supplier of type %s', (road, type, days, usual) => {
  expect(periodsFor(road, type)).toEqual({ days, usual })
})

test('an order takes what was ticked in a cart, and the deposit is cut to the cent', () => {
  const list = [
    { id: 1, norm_id: 11, price: '100', start_num: 0.125, good_num: 3, inventory: '无限大' },
    { id: 2, norm_id: 12, price: 50.5, start_num: 10, good_num: 1, inventory: 4 },
  ]
  keepCart({ list }, list.slice(0, 1))
  const { lines } = wantedGoods({})
  expect(lines.map(({ norm_id, count, stock }) => [norm_id, count, stock])).toEqual([[11, 3, 99999999]])
  expect(estimate('dealer', lines)).toEqual({ total: 30_000, deposit: 37, freight: 0, rest: 29_963 })

  // The early mall keeps a cart of another kind in the same place.
  storage.set('doorDupplyChaincarInfo', [{ storeName: '木门店', goodsList: [{ goodsNum: 1, selected: true }] }])
  expect(wantedGoods({}).lines).toEqual([])
})
