/*
 * Compares the answers of `whyNot` with a table for five roles, by entry and by state of the
 * animal. An empty string stands for an entry that opens.
 */
import { expect, test } from 'vitest'
import type { FarmRole } from '../roles'
import { whyNot, type ChipEntry } from './entries'

const notYours = '无权限'

/** What each entry says to an animal that waits to be signed for, one that has been, and one that never came by a sale. */
test.each<[auth: string, Record<ChipEntry, [waiting: string, signedFor: string, other: string]>]>([
  [
    '管理员',
    {
      sale: [notYours, '', ''],
      delivery: ['', '已签收', notYours],
      treatment: [notYours, notYours, notYours],
    },
  ],
  [
    '兽医',
    {
      sale: [notYours, notYours, notYours],
      delivery: [notYours, notYours, notYours],
      treatment: [notYours, '', ''],
    },
  ],
  [
    '管理员和兽医',
    {
      sale: [notYours, '', ''],
      delivery: ['', '已签收', notYours],
      treatment: [notYours, '', ''],
    },
  ],
  [
    '游客',
    {
      sale: [notYours, notYours, notYours],
      delivery: [notYours, notYours, notYours],
      treatment: [notYours, notYours, notYours],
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
])('%s at the chip of an animal', (auth, expected) => {
  // Asks with the states 0, 1 and 2, in the order of the tuples above. The reply has code 1 and a
  // message in all cases, which shows that an unknown role alone brings up "请等审核". For 兽医,
  // `treatment` gives '无权限' for 0 and '' for 1 and 2.
  const says = (entry: ChipEntry) =>
    [0, 1, 2].map((xinpianStatus) =>
      whyNot(entry, { code: 1, msg: '请等审核', data: { auth: auth as FarmRole, xinpianStatus } }),
    )
  expect({ sale: says('sale'), delivery: says('delivery'), treatment: says('treatment') }).toEqual(expected)
})
