/*
 * Exercises the report builders of `./report` with plain objects, without a server. The traces go
 * through `packReport` or `pattyReport`, and the resulting sections are flattened by `outline` for
 * counts and by `rowsOf` for values. The remaining cases pin down unknown percentages, absent
 * orders and the time stamp.
 */
import { expect, test } from 'vitest'
import { packReport, pattyReport, stampOf, type PackTrace, type ReportSection } from './report'

/**
 * The patty test spreads this trace too, so its `goodInfo` is present there and the outline shows
 * that a patty ignores it.
 */
const bound: PackTrace = {
  order_id: 7,
  niu_xinpian: '156',
  code_num: 'A1',
  fenge_order: { order_num: 'FG1', img_b_num: 'RP1' },
  tuzai_order: { order_num: 'TZ1', img_other_time: '2026-12-14', detail: { this_jyjc_num: 'GY1' } },
  wuliu_order: { order_number: 'WL1', jyhgz_num: 'DJ1' },
  goodInfo: { niu_cate: '安格斯牛', yangzhimuchang: '南坡草场', niu_weight: 800, chulan: { weight: 1200 }, scalea: 80 },
}

/**
 * Counts rows whether or not they have a value. '·' stands for a table without a caption, '-' for
 * a section without a number.
 */
const outline = (sections: ReportSection[]) =>
  sections.map(
    ({ title, number, tables }) =>
      `${title} ${number ?? '-'}: ${tables.map(({ caption = '·', rows }) => `${caption}${rows.length}`).join(' ')}`,
  )
/**
 * Leaving out `caption` finds the table that has none. As the rows become object keys, the last of
 * several equal labels wins.
 */
const rowsOf = (sections: ReportSection[], title: string, caption?: string) =>
  Object.fromEntries(
    sections.find((section) => section.title === title)!.tables.find((table) => table.caption === caption)?.rows ?? [],
  )

// The slaughterhouse's 基础信息 has 7 rows for a pack: 3 contact rows, 3 about the animal and the gene
// comparison. For a patty only the 3 contact rows remain.
test('a pack tells of its animal at every step, a patty of its chips alone', () => {
  expect(outline(packReport(bound))).toEqual([
    '档案查询人信息 -: ·3',
    '顺丰冷链快递 -: ·1',
    '分割包装档案 FG1: 基础信息6 肉品品质检验合格证4 工厂合格证4',
    '屠宰场档案 TZ1: 基础信息7 基因检测报告4 动物检疫合格证4 工厂合格证4 检测记录7',
    '物流运输 WL1: 基础信息3 运输信息10 动物检疫合格证4',
    '养殖档案 -: 基础信息14 饲养情况1 基因检测报告4 动物检疫合格证4',
  ])
  const patty = pattyReport({ ...bound, niu_info: [{ niu_xinpian: '156' }, { niu_xinpian: '157' }] })
  expect(outline(patty)).toEqual([
    '档案查询人信息 -: ·3',
    '芯片 -: ·1',
    '顺丰冷链快递 -: ·1',
    '分割包装档案 FG1: 基础信息3 肉品品质检验合格证4 工厂合格证4',
    '屠宰场档案 TZ1: 基础信息3 基因检测报告4 动物检疫合格证4 工厂合格证4 检测记录7',
    '物流运输 WL1: 基础信息3 运输信息10 动物检疫合格证4',
  ])
  expect(rowsOf(patty, '芯片')).toEqual({ 芯片编号: '156\n157' })
  expect(rowsOf(patty, '档案查询人信息')).toMatchObject({ 产品编号: 'A1' })
  expect(rowsOf(packReport(bound), '档案查询人信息')).toMatchObject({ 产品编号: '156-A1' })
})

// In the last two cases the expected {} comes from a removed table: an unknown `scalea` hides the
// 90 in `scaleb` as well.
test.each([
  [
    { scalea: 80, scaleb: 0, scalec: 60, scaled: 60 },
    { 近120天: '80%', 近600天: '60%', 近900天: '60%' },
  ],
  [
    { scalea: 80, scaleb: '0' },
    { 近120天: '80%', 近300天: '0%' },
  ],
  [{ scalea: 0, scaleb: 90 }, {}],
  [{ scalea: '', scaleb: 90 }, {}],
])('of the feeding records %o it shows %o', (goodInfo, shown) => {
  expect(rowsOf(packReport({ goodInfo }), '养殖档案', '饲养情况')).toEqual(shown)
})

test('what the server leaves out is empty, and a test that never was isn’t passed', () => {
  const bare = packReport({ order_id: 7, tuzai_order: { img_other: '' }, goodInfo: { niu_weight: 800 } })
  // The table has no rows and is filtered out, so `rowsOf` falls back to {}.
  expect(rowsOf(bare, '屠宰场档案', '检测记录')).toEqual({})
  const farm = rowsOf(bare, '养殖档案', '基础信息')
  expect(farm).toMatchObject({ 入栏重量: '800斤' })
  expect(Object.keys(farm)).not.toEqual(expect.arrayContaining(['养殖牧场', '出栏时间', '出栏重量']))
  expect(rowsOf(bare, '物流运输', '运输信息')).toHaveProperty('车牌号码', undefined)
})

test('a report says when it was made, the hour without a zero before it', () => {
  expect(stampOf(new Date(2026, 2, 5, 9, 7, 3).getTime()).time).toBe('2026/03/05 9:07:03')
})
