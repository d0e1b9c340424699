/*
 * Checks which labels and clauses each kind of document gets, by building documents with hardly
 * any values and looking at the labels alone. That works because rows are listed even when their
 * value is undefined.
 */
import { expect, test } from 'vitest'
import { clauses, documentRows, listedRows, type TradeDocument } from './document'

const labels = (one: TradeDocument, copy = false) =>
  documentRows(one, copy).flatMap((part) => part.map(([label]) => label))
const settling = ['增加或减少违约金额(元)', '违约事项', '实际结算货款总金额(元)', '实际结算货款总金额(大写)']

/**
 * In `by`, the first character is the party that draws the document up and the second the one that
 * confirms it. Type 5 has no constant of its own: it takes the title and wording of a statement,
 * but has no formula, so its second clause is already number 3.
 */
const kinds = [
  {
    type: 1,
    paper: '本订单',
    amount: '预估货物总金额(元)',
    by: '甲乙',
    title: '货物采购单',
    rule: '2、预估货物总金额(元)=',
  },
  {
    type: 4,
    paper: '本函',
    amount: '预估结算货款总金额(元)',
    by: '甲乙',
    title: '收货确认函',
    rule: '2、实际货款总金额(元)=',
  },
  {
    type: 3,
    paper: '本结算单',
    amount: '预估结算货款总金额(元)',
    by: '乙甲',
    title: '货款结算单',
    rule: '2、实际结算货款',
  },
  { type: 5, paper: '本结算单', amount: '预估结算货款总金额(元)', by: '乙甲', title: '货款结算单', rule: '3、' },
]
test.each(kinds)('a document of type $type speaks of its kind', ({ type, paper, amount, by, title, rule }) => {
  const found = labels({ type, status: 2 })
  const settled = [3, 4].includes(type)
  expect(found).toEqual(
    expect.arrayContaining([`${paper}对应纸质版编号`, amount, `${by[0]}方制表时间`, `${by[1]}方确认时间`]),
  )
  // The four settling labels and 实际运费 make five; kinds that don't settle show none of them.
  expect(found.filter((label) => [...settling, '实际运费'].includes(label))).toHaveLength(settled ? 5 : 0)
  expect(labels({ type, status: 1 }).join()).not.toContain('确认时间')

  const [first, second] = clauses({ type, merchant_name: '吴家牛场', yifang_name: '粮油铺' })
  expect(first).toContain('甲方【吴家牛场】和乙方【粮油铺】')
  // The title stands three times in the first clause, and three cuts leave four pieces.
  expect(first!.split(`《${title}》`)).toHaveLength(4)
  expect(second).toContain(rule)
})

test('the copy from the list of purchase orders tells less, and settles letters alone', () => {
  expect(labels({ type: 1 }, true)).not.toContain('技术服务费')
  expect(labels({ type: 4 }, true)).toEqual(expect.arrayContaining(['运费', '实际货物总金额(元)', ...settling]))
  expect(labels({ type: 3 }, true)).not.toContain('违约事项')
})

test('boxed goods are listed one by one, under a number of their own', () => {
  const goods = [{ goods_name: '牛腱子' }, { goods_name: '牛腩' }]
  const parts = documentRows({ type: 8, hetong_num: 'P1', goods })
  // Goods come last, one part for each, so the last two parts are the two goods.
  expect(parts.slice(-2).map(([first]) => first)).toEqual([
    ['品名', '牛腱子'],
    ['品名', '牛腩'],
  ])
  expect(listedRows({ type: 8, hetong_num: 'P1' }, 1)[1]).toEqual(['采购编号', 'P1'])
})
