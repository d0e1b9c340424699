/*
 * Builds pack and patty reports from small traces and compares their structure and selected cells.
 * One shared trace feeds both kinds of report, and two helpers reduce the nested sections to
 * outline strings or to an object of values by label. Further cases cover feeding percentages,
 * missing data and the time format.
 */
import { expect, test } from 'vitest'
import {
  createPackReport,
  createPattyReport,
  createReportNumberAndTime,
  type PackTrace,
  type ReportSection,
} from './beefReport'

/**
 * Few fields are filled in, yet most tables reach their full number of rows, because a row keeps
 * its label when its value is undefined.
 */
const packTrace: PackTrace = {
  order_id: 7,
  niu_xinpian: '156',
  code_num: 'A1',
  fenge_order: { order_num: 'FG1', img_b_num: 'RP1' },
  tuzai_order: { order_num: 'TZ1', img_other_time: '2026-12-14', detail: { this_jyjc_num: 'GY1' } },
  wuliu_order: { order_number: 'WL1', jyhgz_num: 'DJ1' },
  goodInfo: { niu_cate: '安格斯牛', yangzhimuchang: '南坡草场', niu_weight: 800, chulan: { weight: 1200 }, scalea: 80 },
}

/** Lists the sections with their order number, tables and number of rows. */
const getOutline = (sections: ReportSection[]) =>
  sections.map(
    ({ title, orderNumber, tables }) =>
      `${title} ${orderNumber ?? '-'}: ${tables.map(({ caption = '·', rows }) => `${caption}${rows.length}`).join(' ')}`,
  )
/**
 * Repeated labels collapse into the last one, as 电话 does in 运输信息, so this can't be used to count
 * rows. A missing table gives {}, but a missing section throws.
 */
const getRows = (sections: ReportSection[], title: string, caption?: string) =>
  Object.fromEntries(
    sections.find((section) => section.title === title)!.tables.find((table) => table.caption === caption)?.rows ?? [],
  )

// The 14 rows of the farm's 基础信息 are 3 contact rows, 1 for the ranch, 2 for breed and sex, 6 fixed
// ones and 2 about the departure.
test('shows the animal in each section of a pack report, but only chip numbers in a patty report', () => {
  expect(getOutline(createPackReport(packTrace))).toEqual([
    '档案查询人信息 -: ·3',
    '顺丰冷链快递 -: ·1',
    '分割包装档案 FG1: 基础信息6 肉品品质检验合格证4 工厂合格证4',
    '屠宰场档案 TZ1: 基础信息7 基因检测报告4 动物检疫合格证4 工厂合格证4 检测记录7',
    '物流运输 WL1: 基础信息3 运输信息10 动物检疫合格证4',
    '养殖档案 -: 基础信息14 饲养情况1 基因检测报告4 动物检疫合格证4',
  ])
  const patty = createPattyReport({ ...packTrace, niu_info: [{ niu_xinpian: '156' }, { niu_xinpian: '157' }] })
  expect(getOutline(patty)).toEqual([
    '档案查询人信息 -: ·3',
    '芯片 -: ·1',
    '顺丰冷链快递 -: ·1',
    '分割包装档案 FG1: 基础信息3 肉品品质检验合格证4 工厂合格证4',
    '屠宰场档案 TZ1: 基础信息3 基因检测报告4 动物检疫合格证4 工厂合格证4 检测记录7',
    '物流运输 WL1: 基础信息3 运输信息10 动物检疫合格证4',
  ])
  expect(getRows(patty, '芯片')).toEqual({ 芯片编号: '156\n157' })
  expect(getRows(patty, '档案查询人信息')).toMatchObject({ 产品编号: 'A1' })
  expect(getRows(createPackReport(packTrace), '档案查询人信息')).toMatchObject({ 产品编号: '156-A1' })
})

// The number 0 in `scaleb` drops the row 近300天, while the string '0' is truthy and shows as 0%.
// Without a known `scalea` the table disappears, even if `scaleb` is 90.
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
])('for feeding records that are %o percent complete, shows %o', (goodInfo, expectedRows) => {
  expect(getRows(createPackReport({ goodInfo }), '养殖档案', '饲养情况')).toEqual(expectedRows)
})

test('leaves out missing data, and shows no drug test results if there was no test', () => {
  const report = createPackReport({ order_id: 7, tuzai_order: { img_other: '' }, goodInfo: { niu_weight: 800 } })
  expect(getRows(report, '屠宰场档案', '检测记录')).toEqual({})
  const farmRows = getRows(report, '养殖档案', '基础信息')
  expect(farmRows).toMatchObject({ 入栏重量: '800斤' })
  expect(Object.keys(farmRows)).not.toEqual(expect.arrayContaining(['养殖牧场', '出栏时间', '出栏重量']))
  // The row stays although there is no transport order; only its value is undefined.
  expect(getRows(report, '物流运输', '运输信息')).toHaveProperty('车牌号码', undefined)
})

test('shows the time of a report without a leading zero in the hour', () => {
  // Months count from 0, so 2 is March.
  expect(createReportNumberAndTime(new Date(2026, 2, 5, 9, 7, 3).getTime()).time).toBe('2026/03/05 9:07:03')
})
