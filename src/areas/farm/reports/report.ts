/*
 * Turns the trace behind a beef label into a list of titled sections, each with tables of label
 * and value rows. `packReport` and `pattyReport` choose the sections and their order, small
 * builders fill them from the matching order and contact details, and `told` finally drops tables
 * without rows. Missing data mostly leaves a row with an empty value instead of removing it. The
 * builders keep no state and don't change the trace.
 */
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import type { CattleArchive, TradeParty } from '@/records/cattle'
import { certificateRows, drugTest, geneTestRows, testRows, type ChipLine, type MeatOrder } from '../meatOrder'

/** The lorry's way from the farm to the slaughterhouse, with the animals' papers. */
interface CattleWaybill {
  order_number?: string
  merchant_name?: string
  merchant_user_phone?: Numeric
  send_address?: string
  get_user_name?: string
  get_user_phone?: Numeric
  get_user_address?: string
  get_time?: string
  /** The carrier, and the driver. */
  wuliu_mer_name?: string
  sj_info?: { phone?: Numeric; car_num?: string } | null
  jyhgz_jigou?: string
  jyhgz_num?: string
  jyhgz_result?: string
  jyhgz_time?: string
}

interface ReportedAnimal extends CattleArchive {
  /** Of the comparison at the slaughterhouse. */
  this_jyjc_result?: string
  /** When it left the farm. */
  chulan?: { create_at?: string; weight?: Numeric } | null
}

/** What is known of the beef behind a label. */
export interface BeefTrace {
  /** 0 as long as the label isn't bound. */
  order_id?: Numeric
  code_num?: Numeric
  /** Who asks. */
  user?: { user_nickname?: string; mobile?: Numeric } | null
  /** The cutting plant, the slaughterhouse and the carrier, each with its order. */
  fenge_order?: MeatOrder | null
  fenge_merinfo?: TradeParty | null
  /**
   * `detail` is replaced by a single line here, which `geneTestRows` receives as it is.
   */
  tuzai_order?: (Omit<MeatOrder, 'detail'> & { detail?: ChipLine | null }) | null
  tuzai_merinfo?: TradeParty | null
  wuliu_order?: CattleWaybill | null
  wuliu_merinfo?: TradeParty | null
}
/** Behind the label of a pack stands one animal, */
export interface PackTrace extends BeefTrace {
  /**
   * Forms the product number together with `code_num`: '156' and 'A1' give '156-A1'.
   */
  niu_xinpian?: string
  goodInfo?: ReportedAnimal | null
  goodMerinfo?: TradeParty | null
}
/** behind that of a patty there are several. */
export interface PattyTrace extends BeefTrace {
  /**
   * May be null or absent; `pattyReport` then shows an empty chip number.
   */
  niu_info?: { niu_xinpian?: string }[] | null
}

/**
 * A row without a value still counts as a row, so it keeps its table in the report.
 */
type Row = readonly [label: string, value?: Numeric | null]
export interface ReportTable {
  caption?: string
  rows: readonly Row[]
}
/**
 * `number` is set only by the sections that are built around an order: cutting, slaughter and
 * transport.
 */
export interface ReportSection {
  title: string
  icon: string
  /** Of the order behind it. */
  number?: string
  tables: ReportTable[]
}

const icons = {
  asked: '/12c35c7b26dc7556bdecff0304e6f982.png',
  courier: '/63cf9a397f67d36968d13d27b1be44e3.png',
  cutting: '/e294ee495c0764eb5cd83e0cf78acb6c.png',
  slaughter: '/c4389c8c466db1f21b5963c3f9edae99.png',
  transport: '/c6a435c1eb91d5427587f318dac02c3b.png',
  farm: '/613aa3a4444776dddaa850d5d3e8b9e0.png',
}

/**
 * An empty text is returned as it is, so a missing weight doesn't show up as a lone unit. 800 with
 * '斤' gives '800斤'.
 */
const withUnit = (value: unknown, unit: string) => toText(value) && `${toText(value)}${unit}`

/**
 * Returns three rows even without a party. `farm` relies on this and on the name coming first.
 */
const partyRows = (called: string, party?: TradeParty | null): Row[] => [
  [called, party?.merchant_name],
  ['电话', party?.merchant_phone],
  ['地址', party?.merchant_address],
]
const kindRows = (animal?: ReportedAnimal | null): Row[] => [
  ['品种', animal?.niu_cate],
  ['性别', animal?.niu_color],
]
const chipRow = (animal?: ReportedAnimal | null): Row => ['芯片ID', animal?.xinpian_num]

const asked = ({ user }: BeefTrace, product: string): ReportSection => ({
  title: '档案查询人信息',
  icon: icons.asked,
  tables: [
    {
      rows: [
        ['查询人名称', user?.user_nickname],
        ['客户电话', user?.mobile],
        ['产品编号', product],
      ],
    },
  ],
})

/**
 * One object shared by all reports. `told` copies the section and its list of tables, but the rows
 * inside stay shared, so they must not be changed in place.
 */
const courier: ReportSection = {
  title: '顺丰冷链快递',
  icon: icons.courier,
  tables: [{ rows: [['快递编号', '请查询订单的快递编号或顺丰快递编号']] }],
}

/**
 * `ofAnimal` is appended to the contact rows. A patty leaves it out, as its trace has no single
 * animal to describe.
 */
const cutting = ({ fenge_order: order, fenge_merinfo }: BeefTrace, ofAnimal: Row[] = []): ReportSection => ({
  title: '分割包装档案',
  icon: icons.cutting,
  number: toText(order?.order_num),
  tables: [
    { caption: '基础信息', rows: [...partyRows('分割厂名称', fenge_merinfo), ...ofAnimal] },
    { caption: '肉品品质检验合格证', rows: certificateRows(order, 'img_b') },
    { caption: '工厂合格证', rows: certificateRows(order, 'img_c') },
  ],
})

/**
 * The captions must match the prefixes: 'img' selects the quarantine certificate and 'img_c' the
 * plant's own. The gene test comes from the order's `detail`, unlike the one in `farm`, which
 * comes from the animal.
 */
const slaughter = ({ tuzai_order: order, tuzai_merinfo }: BeefTrace, ofAnimal: Row[] = []): ReportSection => ({
  title: '屠宰场档案',
  icon: icons.slaughter,
  number: toText(order?.order_num),
  tables: [
    { caption: '基础信息', rows: [...partyRows('屠宰场名称', tuzai_merinfo), ...ofAnimal] },
    { caption: '基因检测报告', rows: geneTestRows(order?.detail) },
    { caption: '动物检疫合格证', rows: certificateRows(order, 'img') },
    { caption: '工厂合格证', rows: certificateRows(order, 'img_c') },
    { caption: '检测记录', rows: drugTest(order) },
  ],
})

/**
 * Reads the transport order, not the animal. `transport` and `farm` both include this table, so a
 * pack report shows the same certificate twice.
 */
const quarantine = ({ wuliu_order: order }: BeefTrace): ReportTable => ({
  caption: '动物检疫合格证',
  rows: testRows(order?.jyhgz_jigou, order?.jyhgz_num, order?.jyhgz_result, order?.jyhgz_time),
})

/**
 * The label 电话 occurs three times in 运输信息, for sender, receiver and driver. Only the position of a
 * row tells them apart, so the order matters and the rows can't be keyed by label.
 */
const transport = (trace: BeefTrace): ReportSection => {
  const order = trace.wuliu_order
  return {
    title: '物流运输',
    icon: icons.transport,
    number: toText(order?.order_number),
    tables: [
      { caption: '基础信息', rows: partyRows('物流公司名称', trace.wuliu_merinfo) },
      {
        caption: '运输信息',
        rows: [
          ['发货方名称', order?.merchant_name],
          ['电话', order?.merchant_user_phone],
          ['发货地址', order?.send_address],
          ['收货方名称', order?.get_user_name],
          ['电话', order?.get_user_phone],
          ['收货地址', order?.get_user_address],
          ['承运方名称', order?.wuliu_mer_name],
          ['电话', order?.sj_info?.phone],
          ['车牌号码', order?.sj_info?.car_num],
          ['签收时间', order?.get_time],
        ],
      },
      quarantine(trace),
    ],
  }
}

/** The server leaves out a figure by sending the number 0; as a text it was measured. */
const isKnown = (share?: Numeric | null) => Boolean(share)

/**
 * Turns the known shares into percentages. With 80, 0, 60 and 60 the second is dropped, which
 * leaves 近120天 80%, 近600天 60% and 近900天 60%. The string '0' is kept and becomes '0%'.
 */
function feeding(animal?: ReportedAnimal | null): Row[] {
  const shares = [
    ['近120天', animal?.scalea],
    ['近300天', animal?.scaleb],
    ['近600天', animal?.scalec],
    ['近900天', animal?.scaled],
  ] as const
  // The shortest span decides for the whole table: if it is unknown, the longer ones aren't shown
  // either, and `told` removes the empty table.
  if (!isKnown(animal?.scalea)) return []
  return shares.filter(([, share]) => isKnown(share)).map(([span, share]) => [span, withUnit(share, '%')])
}

function farm(trace: PackTrace): ReportSection {
  const { goodInfo: animal, goodMerinfo } = trace
  // The name is split off so that the pasture can stand between it and the phone number.
  const [name, ...contacts] = partyRows('养殖企业名称', goodMerinfo)
  // Unlike most rows, this one and the two in `left` are left out entirely when their data is
  // missing, so the table has between 11 and 14 rows.
  const pasture: Row[] = animal?.yangzhimuchang ? [['养殖牧场', animal.yangzhimuchang]] : []
  const left: Row[] = animal?.chulan
    ? [
        ['出栏时间', animal.chulan.create_at],
        ['出栏重量', withUnit(animal.chulan.weight, '斤')],
      ]
    : []
  return {
    title: '养殖档案',
    icon: icons.farm,
    tables: [
      {
        caption: '基础信息',
        rows: [
          name!,
          ...pasture,
          ...contacts,
          ...kindRows(animal),
          ['牛只耳标', animal?.niu_bianhao],
          chipRow(animal),
          ['建档时间', animal?.create_time],
          ['出生时间', animal?.niu_chus],
          ['入栏时间', animal?.create_time],
          ['入栏重量', withUnit(animal?.niu_weight, '斤')],
          ...left,
        ],
      },
      { caption: '饲养情况', rows: feeding(animal) },
      {
        caption: '基因检测报告',
        rows: testRows(animal?.niu_jyjc_jigou, animal?.niu_jyjc_num, animal?.niu_jyjc_result, animal?.niu_jyjc_time),
      },
      quarantine(trace),
    ],
  }
}

/** A table without rows has nothing to tell. */
const told = (sections: ReportSection[]) =>
  sections.map((section) => ({ ...section, tables: section.tables.filter(({ rows }) => rows.length) }))

/** What whoever has bought a pack of beef reads about it. */
export function packReport(trace: PackTrace): ReportSection[] {
  const animal = trace.goodInfo
  // Used by both the cutting plant and the slaughterhouse. The latter spreads it into a new array,
  // so its extra row doesn't reach the former.
  const ofAnimal = [...kindRows(animal), chipRow(animal)]
  // The order of this array is the order of the sections in the report.
  return told([
    asked(trace, `${toText(trace.niu_xinpian)}-${toText(trace.code_num)}`),
    courier,
    cutting(trace, ofAnimal),
    slaughter(trace, [...ofAnimal, ['基因比对结果', animal?.this_jyjc_result]]),
    transport(trace),
    farm(trace),
  ])
}

/** The same for a patty. */
export function pattyReport(trace: PattyTrace): ReportSection[] {
  // One line per animal, in the order of the reply: '156' and '157' become '156\n157' in a single
  // cell.
  const chips = arrayOrEmpty(trace.niu_info).map(({ niu_xinpian }) => toText(niu_xinpian))
  // There is no farm section, and cutting and slaughter get no animal rows, so the chip numbers
  // are all that is told of the animals apart from the slaughterhouse's gene test.
  return told([
    asked(trace, toText(trace.code_num)),
    { title: '芯片', icon: icons.asked, tables: [{ rows: [['芯片编号', chips.join('\n')]] }] },
    courier,
    cutting(trace),
    slaughter(trace),
    transport(trace),
  ])
}

/** Number and time of a report that is made now. */
export const stampOf = (now: number) => ({ number: now, time: formatTime(now / 1000, 'YYYY/MM/DD h:mm:ss') })
