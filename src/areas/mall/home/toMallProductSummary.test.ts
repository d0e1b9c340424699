/*
 * Runs each table row through `toMallProductSummary` and compares only the fields that the row
 * names, so a case says nothing about the rest of the summary.
 */
import { expect, test } from 'vitest'
import { toMallProductSummary } from './toMallProductSummary'

/**
 * The supplier's data goes in as JSON text, while `otherFields` are set on the row itself and can
 * replace the defaults, such as `type`.
 */
const createRow = (supplierRecord: object, otherFields: object = {}) => ({
  id: 7,
  type: 2,
  api_data: JSON.stringify(supplierRecord),
  ...otherFields,
})

test.each([
  [
    'prices with two decimals',
    createRow({ guide_price: 1990, market_price: 2500 }),
    [false],
    { price: '19.90', formerPrice: '25.00' },
  ],
  [
    'prices with one decimal',
    createRow({ guide_price: 1999, market_price: 2999 }),
    [false, 1],
    { price: '20.0', formerPrice: '30.0' },
  ],
  [
    'the resale price',
    createRow({ guide_price: 1990, agreement_price: 1000 }, { profit: 20 }),
    [true],
    { price: '12.00' },
  ],
  ['the supplier’s ID', createRow({}, { type: 1, third_id: 99 }), [false], { id: 99, formerPrice: '' }],
  ['the sold part of an offer', createRow({}, { sell_num: '200#50' }), [false], { soldPercent: 25 }],
  ['an offer without any units', createRow({}, { sell_num: '0#3' }), [false], { soldPercent: 0 }],
  [
    'a product with invalid JSON',
    { id: 7, api_data: '{"cover', thirdGoods: null },
    [false],
    { id: 7, price: '0.00', soldCount: 0 },
  ],
] as const)(
  'product lists show %s',
  (_name, row, [isResale, decimals]: readonly [boolean, (1 | 2)?], expectedSummary) => {
    // Rows without `decimals` pass undefined, so the default of 2 applies. With 1, toFixed rounds
    // 19.99 up to 20.0.
    expect(toMallProductSummary(row, isResale, decimals)).toMatchObject(expectedSummary)
  },
)
