/*
 * Checks how the section, card and clause builders change their wording with the document type and
 * the page. A table of types drives the first test, which runs all three builders on minimal
 * documents, and the other two tests cover purchase order pages and boxed products. Most
 * assertions look at labels, so the sample documents leave out most values.
 */
import { expect, test } from 'vitest'
import { getDocumentClauses, getDocumentCardRows, getDocumentSections, type TradeDocument } from './tradeDocument'

const getLabels = (document: TradeDocument, isOrderPage = false) =>
  getDocumentSections(document, isOrderPage).flatMap((rows) => rows.map(([label]) => label))
const finalPriceLabels = ['增加或减少违约金额(元)', '违约事项', '实际结算货款总金额(元)', '实际结算货款总金额(大写)']

/**
 * Type 5 has no entry in `DocumentType`, so it exercises the fallbacks: the wording and title of a
 * settlement, but no price formula. Its second clause is therefore the tax clause, which is
 * numbered 3 regardless.
 */
const documentTypes = [
  {
    type: 1,
    selfReference: '本订单',
    totalPriceLabel: '预估货物总金额(元)',
    creator: '甲',
    confirmer: '乙',
    title: '货物采购单',
    secondClause: '2、预估货物总金额(元)=',
  },
  {
    type: 4,
    selfReference: '本函',
    totalPriceLabel: '预估结算货款总金额(元)',
    creator: '甲',
    confirmer: '乙',
    title: '收货确认函',
    secondClause: '2、实际货款总金额(元)=',
  },
  {
    type: 3,
    selfReference: '本结算单',
    totalPriceLabel: '预估结算货款总金额(元)',
    creator: '乙',
    confirmer: '甲',
    title: '货款结算单',
    secondClause: '2、实际结算货款',
  },
  {
    type: 5,
    selfReference: '本结算单',
    totalPriceLabel: '预估结算货款总金额(元)',
    creator: '乙',
    confirmer: '甲',
    title: '货款结算单',
    secondClause: '3、',
  },
]
test.each(documentTypes)(
  'adapts the rows and clauses of a document to type $type',
  ({ type, selfReference, totalPriceLabel, creator, confirmer, title, secondClause }) => {
    const labels = getLabels({ type, status: 2 })
    const hasFinalPrice = [3, 4].includes(type)
    expect(labels).toEqual(
      expect.arrayContaining([
        `${selfReference}对应纸质版编号`,
        totalPriceLabel,
        `${creator}方制表时间`,
        `${confirmer}方确认时间`,
      ]),
    )
    // Types 3 and 4 show the four final price labels plus 实际运费, which makes 5. Labels are compared
    // whole, so 预估运费 doesn't count.
    expect(labels.filter((label) => [...finalPriceLabels, '实际运费'].includes(label))).toHaveLength(
      hasFinalPrice ? 5 : 0,
    )
    expect(getLabels({ type, status: 1 }).join()).not.toContain('确认时间')

    const cardValues = getDocumentCardRows({ type, jine: 'estimate', shiji_jine: 'final price' }, type).map(
      ([, value]) => value,
    )
    expect(cardValues).toContain(type === 1 ? 'estimate' : 'final price')

    const [first, second] = getDocumentClauses({ type, merchant_name: '吴家牛场', yifang_name: '粮油铺' })
    expect(first).toContain('甲方【吴家牛场】和乙方【粮油铺】')
    // Three mentions of the title split the clause into four parts.
    expect(first!.split(`《${title}》`)).toHaveLength(4)
    expect(second).toContain(secondClause)
  },
)

test('shows fewer rows on purchase order pages, and the final price only for delivery receipts', () => {
  expect(getLabels({ type: 1 }, true)).not.toContain('技术服务费')
  expect(getLabels({ type: 4 }, true)).toEqual(
    expect.arrayContaining(['运费', '实际货物总金额(元)', ...finalPriceLabels]),
  )
  expect(getLabels({ type: 3 }, true)).not.toContain('违约事项')
})

test('lists boxed products one by one, and shows a purchase number instead of an agreement number', () => {
  const goods = [{ goods_name: '牛腱子' }, { goods_name: '牛腩' }]
  const sections = getDocumentSections({ type: 8, hetong_num: 'P1', goods })
  expect(sections.slice(-2).map(([firstRow]) => firstRow)).toEqual([
    ['品名', '牛腱子'],
    ['品名', '牛腩'],
  ])
  // The document's own type selects the purchase number. Passing 1 marks the user as the
  // confirmer; without it, this position would hold the agreement name.
  expect(getDocumentCardRows({ type: 8, hetong_num: 'P1' }, 1)[1]).toEqual(['采购编号', 'P1'])
})
