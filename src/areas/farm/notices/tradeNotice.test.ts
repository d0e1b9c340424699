/*
 * Pins down what a trade notice shows in each view: its review stamp, its owner button, the detail
 * page it opens, the label of its address row, and which attached paths count as videos. The main
 * table feeds one notice to both the stamp and the button function, so each row fixes the pair of
 * results for one combination of kind, status, state and view.
 */
import { expect, test } from 'vitest'
import {
  findOwnerActionLabel,
  findReviewStamp,
  getNoticeCardRows,
  getNoticeDetailPage,
  isVideoPath,
  noticeKinds,
  type NoticeKind,
  type NoticeView,
} from './tradeNotice'

const publishAgain = '审核未通过，重新申请'
const [underReview, approved, rejected] = [0, 1, 2]
/**
 * Written out instead of taken from `NoticeState`, so a changed constant there makes rows fail.
 */
const [onBoard, takenDown] = [1, 2]

// Some rows differ in one column to isolate a rule. Under review and taken down in `ownList`, a
// sale loses its stamp but a price keeps it. A rejected sale that was taken down keeps stamp and
// button in `ownList`, but loses both in `ownerDetail`.
test.each<
  [NoticeKind, status: number, state: number, NoticeView, stamp: string | undefined, ownerAction: string | undefined]
>([
  ['purchase', approved, onBoard, 'publicList', '已通过', undefined],
  ['transport', underReview, onBoard, 'publicList', undefined, undefined],
  ['sale', underReview, onBoard, 'ownList', '审核中', '下架'],
  ['sale', underReview, takenDown, 'ownList', undefined, '已下架'],
  ['price', underReview, takenDown, 'ownList', '审核中', '已下架'],
  ['sale', approved, onBoard, 'ownList', '已通过', '下架'],
  ['transport', approved, takenDown, 'ownList', '已通过', '已下架'],
  ['sale', rejected, onBoard, 'ownList', '未通过', publishAgain],
  ['sale', rejected, takenDown, 'ownList', '未通过', publishAgain],
  ['sale', underReview, onBoard, 'ownerDetail', '审核中', '下架'],
  ['price', underReview, takenDown, 'ownerDetail', undefined, '已下架'],
  ['sale', approved, takenDown, 'ownerDetail', '已通过', '已下架'],
  ['sale', rejected, onBoard, 'ownerDetail', '未通过', publishAgain],
  ['sale', rejected, takenDown, 'ownerDetail', undefined, undefined],
  ['sale', approved, onBoard, 'readerDetail', '已通过', undefined],
  ['sale', rejected, onBoard, 'readerDetail', undefined, undefined],
  ['sale', underReview, onBoard, 'legacyDetail', '审核中', '下架'],
  ['sale', approved, takenDown, 'legacyDetail', undefined, '已下架'],
  ['sale', rejected, onBoard, 'legacyDetail', undefined, publishAgain],
])('chooses stamp and button for %s with status %i and state %i in %s', (kind, status, state, view, stamp, action) => {
  // The kind's filter supplies `info_type`, which the stamp rule needs to recognize a price.
  const notice = { ...noticeKinds[kind].filter, status: String(status), state }
  expect([findReviewStamp(notice, view), findOwnerActionLabel(notice, view)]).toEqual([stamp, action])
})

test('shows neither stamp nor button on a notice without a status', () => {
  // `String(undefined)` is no key of the status map, so both functions find no stamp and return
  // undefined, even in an owner's view.
  expect([findReviewStamp({}, 'ownList'), findOwnerActionLabel({ status: undefined }, 'ownList')]).toEqual([
    undefined,
    undefined,
  ])
})

test('opens the detail page for the kind of notice, and labels the address to suit the list', () => {
  const sale = { id: 7, type: 2, area: '江津区', address_detail: '吴家牛场' }
  expect(getNoticeDetailPage(sale, 'sale', 11)).toEqual([
    'pages/buysellcattle/selldetail',
    { id: 7, type: 2, flag: 11 },
  ])
  // The kind wins over the notice's own type here, and the query carries neither `type` nor
  // `flag`.
  expect(getNoticeDetailPage(sale, 'transport')).toEqual(['pages/buysellcattle/yunshudetail', { id: 7 }])
  // Relies on the address being the last row of a sale's card.
  const getAddressRow = (list: 'publicList' | 'ownList') => getNoticeCardRows(sale, 'sale', list).at(-1)
  expect([getAddressRow('publicList'), getAddressRow('ownList')]).toEqual([
    ['发货地址', '江津区吴家牛场'],
    ['交货地址', '江津区吴家牛场'],
  ])
})

test('recognizes videos by their file extension', () => {
  // The extension must end the path, in upper or lower case, so `/a.mov.png` is a picture.
  expect(['/a.b.MOV', '/a.mp4', '/a.mov.png', '/mov'].map(isVideoPath)).toEqual([true, true, false, false])
})
