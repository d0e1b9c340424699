/*
 * Pins down what a notice shows to whom, using plain objects and no server. The table runs
 * `stampOf` and `controlOf` on the same notice, since both depend on status, state and place. The
 * tests after it cover where a row leads, how its address is labelled and which paths count as
 * videos.
 */
import { expect, test } from 'vitest'
import { controlOf, detailOf, isVideo, kinds, rowFacts, stampOf, type Kind, type Place } from './notice'

const again = '审核未通过，重新申请'
/**
 * The position in the list is the status number: 0, 1, 2. States start at 1 instead.
 */
const [reviewed, approved, refused] = [0, 1, 2]
const [shown, down] = [1, 2]

// Neighbouring rows mostly differ in one condition. Under review and taken down among one's own, a
// sale loses its stamp but a price keeps it, because `stampOf` makes an exception for `info_type`
// 3.
test.each<[Kind, status: number, state: number, Place, stamp: string | undefined, control: string | undefined]>([
  ['purchase', approved, shown, 'board', '已通过', undefined],
  ['transport', reviewed, shown, 'board', undefined, undefined],
  ['sale', reviewed, shown, 'own', '审核中', '下架'],
  ['sale', reviewed, down, 'own', undefined, '已下架'],
  ['price', reviewed, down, 'own', '审核中', '已下架'],
  ['sale', approved, shown, 'own', '已通过', '下架'],
  ['transport', approved, down, 'own', '已通过', '已下架'],
  ['sale', refused, shown, 'own', '未通过', again],
  ['sale', refused, down, 'own', '未通过', again],
  ['sale', reviewed, shown, 'owner', '审核中', '下架'],
  ['price', reviewed, down, 'owner', undefined, '已下架'],
  ['sale', approved, down, 'owner', '已通过', '已下架'],
  ['sale', refused, shown, 'owner', '未通过', again],
  ['sale', refused, down, 'owner', undefined, undefined],
  ['sale', approved, shown, 'reader', '已通过', undefined],
  ['sale', refused, shown, 'reader', undefined, undefined],
  ['sale', reviewed, shown, 'older', '审核中', '下架'],
  ['sale', approved, down, 'older', undefined, '已下架'],
  ['sale', refused, shown, 'older', undefined, again],
])('%s of status %i and state %i: %s', (kind, status, state, place, stamp, control) => {
  // `asks` supplies the `info_type` by which `stampOf` knows a price. The status goes in as text
  // and the state as a number, as both forms are accepted.
  const notice = { ...kinds[kind].asks, status: String(status), state }
  expect([stampOf(notice, place), controlOf(notice, place)]).toEqual([stamp, control])
})

test('a notice without a state has neither stamp nor control', () => {
  // `String(undefined)` is no key of `results`, so both functions find no result.
  expect([stampOf({}, 'own'), controlOf({ status: undefined }, 'own')]).toEqual([undefined, undefined])
})

test('rows lead to the page of their kind, and tell the place by the list they stand in', () => {
  const sale = { id: 7, type: 2, area: '江津区', address_detail: '吴家牛场' }
  // `type` goes along for purchases and sales only, so the transport row below expects just the
  // `id`.
  expect(detailOf(sale, 'sale', 11)).toEqual(['pages/buysellcattle/selldetail', { id: 7, type: 2, flag: 11 }])
  expect(detailOf(sale, 'transport')).toEqual(['pages/buysellcattle/yunshudetail', { id: 7 }])
  // Takes the last row, so the address must stay at the end of what `rowFacts` returns for a sale.
  const placeIn = (list: 'board' | 'own') => rowFacts(sale, 'sale', list).at(-1)
  expect([placeIn('board'), placeIn('own')]).toEqual([
    ['发货地址', '江津区吴家牛场'],
    ['交货地址', '江津区吴家牛场'],
  ])
})

test('videos are known by their ending', () => {
  // The ending needs its dot and must close the path, but its case doesn't matter: "/a.b.MOV"
  // passes, "/mov" doesn't.
  expect(['/a.b.MOV', '/a.mp4', '/a.mov.png', '/mov'].map(isVideo)).toEqual([true, true, false, false])
})
