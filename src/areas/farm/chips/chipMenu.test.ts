/*
 * Runs `findChipMenuError` for each combination of five roles, three menu entries and three
 * delivery statuses, and compares the messages with a table. An empty string means that the entry
 * opens.
 */
import { expect, test } from 'vitest'
import type { FarmRole } from '../roles'
import { findChipMenuError, type ChipMenuEntry } from './chipMenu'

const denied = '无权限'

/** Error messages for an animal that is still being delivered, one that has arrived, and one that was never sold. */
test.each<[auth: string, Record<ChipMenuEntry, [inDelivery: string, delivered: string, neverSold: string]>]>([
  [
    '管理员',
    {
      sale: [denied, '', ''],
      delivery: ['', '已签收', denied],
      treatment: [denied, denied, denied],
    },
  ],
  [
    '兽医',
    {
      sale: [denied, denied, denied],
      delivery: [denied, denied, denied],
      treatment: [denied, '', ''],
    },
  ],
  [
    '管理员和兽医',
    {
      sale: [denied, '', ''],
      delivery: ['', '已签收', denied],
      treatment: [denied, '', ''],
    },
  ],
  [
    '游客',
    {
      sale: [denied, denied, denied],
      delivery: [denied, denied, denied],
      treatment: [denied, denied, denied],
    },
  ],
  [
    '审核中',
    {
      sale: ['请等审核', '请等审核', '请等审核'],
      delivery: ['请等审核', '请等审核', '请等审核'],
      treatment: ['请等审核', '请等审核', '请等审核'],
    },
  ],
])('checks the role %s and the delivery status before it opens an entry of the chip menu', (auth, expected) => {
  // The statuses 0, 1 and 2 match the positions in the table's tuples. For 管理员, `delivery` gives
  // '' for 0, '已签收' for 1 and '无权限' for 2. Each reply carries the message "请等审核", but only the
  // role 审核中, which isn't a farm role, gets to see it.
  const getErrors = (entry: ChipMenuEntry) =>
    [0, 1, 2].map((xinpianStatus) =>
      findChipMenuError(entry, { code: 1, msg: '请等审核', data: { auth: auth as FarmRole, xinpianStatus } }),
    )
  expect({ sale: getErrors('sale'), delivery: getErrors('delivery'), treatment: getErrors('treatment') }).toEqual(
    expected,
  )
})
