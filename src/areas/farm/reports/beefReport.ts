import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import type { CattleArchive, TradeParty } from '@/records/cattle'
import {
  getCertificateRows,
  getDrugTestRows,
  getGeneticTestRows,
  createLabReportRows,
  type MeatOrderAnimal,
  type MeatOrder,
} from '../meatOrder'

/** Transport order for bringing cattle from the farm to the slaughterhouse. */
interface CattleWaybill {
  order_number?: string
  /** Name of the sender. */
  merchant_name?: string
  /** Phone number of the sender. */
  merchant_user_phone?: Numeric
  send_address?: string
  get_user_name?: string
  get_user_phone?: Numeric
  get_user_address?: string
  /** Time of the delivery. */
  get_time?: string
  /** Name of the carrier. */
  wuliu_mer_name?: string
  /** The driver. */
  sj_info?: { phone?: Numeric; car_num?: string } | null
  /** Institution that issued the quarantine certificate. */
  jyhgz_jigou?: string
  /** Number of the quarantine certificate. */
  jyhgz_num?: string
  /** Result in the quarantine certificate. */
  jyhgz_result?: string
  /** Date of the quarantine certificate. */
  jyhgz_time?: string
}

interface AnimalInReport extends CattleArchive {
  /** Result of the genetic test at the slaughterhouse, which compares the animal with the gene bank. */
  this_jyjc_result?: string
  /** When the animal left the farm, and its weight at that time. */
  chulan?: { create_at?: string; weight?: Numeric } | null
}

/** The origin of a labelled pack of beef or a labelled beef patty. */
export interface BeefTrace {
  /** ID of the cutting order. 0 if the label isn't bound to any beef yet. */
  order_id?: Numeric
  /** Number of the label. */
  code_num?: Numeric
  /** The user who requests the report. */
  user?: { user_nickname?: string; mobile?: Numeric } | null
  /** Order of the cutting plant. */
  fenge_order?: MeatOrder | null
  /** Contact details of the cutting plant. */
  fenge_merinfo?: TradeParty | null
  /** Order of the slaughterhouse. Here, `detail` is a single animal instead of a list. */
  tuzai_order?: (Omit<MeatOrder, 'detail'> & { detail?: MeatOrderAnimal | null }) | null
  /** Contact details of the slaughterhouse. */
  tuzai_merinfo?: TradeParty | null
  wuliu_order?: CattleWaybill | null
  /** Contact details of the carrier. */
  wuliu_merinfo?: TradeParty | null
}
/** The origin of a pack of beef, which comes from a single animal. */
export interface PackTrace extends BeefTrace {
  /** Chip number of the animal. */
  niu_xinpian?: string
  /** The animal. */
  goodInfo?: AnimalInReport | null
  /** Contact details of the farm. */
  goodMerinfo?: TradeParty | null
}
/** The origin of a beef patty, which can come from several animals. */
export interface PattyTrace extends BeefTrace {
  /** Chip numbers of the animals. */
  niu_info?: { niu_xinpian?: string }[] | null
}

type Row = readonly [label: string, value?: Numeric | null]
export interface ReportTable {
  caption?: string
  rows: readonly Row[]
}
export interface ReportSection {
  title: string
  icon: string
  /** Number of the order that the section is about. */
  orderNumber?: string
  tables: ReportTable[]
}

const icons = {
  requester: '/12c35c7b26dc7556bdecff0304e6f982.png',
  courier: '/63cf9a397f67d36968d13d27b1be44e3.png',
  cuttingPlant: '/e294ee495c0764eb5cd83e0cf78acb6c.png',
  slaughterhouse: '/c4389c8c466db1f21b5963c3f9edae99.png',
  transport: '/c6a435c1eb91d5427587f318dac02c3b.png',
  farm: '/613aa3a4444776dddaa850d5d3e8b9e0.png',
}

/** Formats a value with its unit. Returns an empty string if there is no value. */
function formatWithUnit(value: unknown, unit: string) {
  const text = toText(value)
  return text ? `${text}${unit}` : ''
}

const getContactRows = (nameLabel: string, party?: TradeParty | null): Row[] => [
  [nameLabel, party?.merchant_name],
  ['电话', party?.merchant_phone],
  ['地址', party?.merchant_address],
]
const getBreedAndSexRows = (animal?: AnimalInReport | null): Row[] => [
  ['品种', animal?.niu_cate],
  ['性别', animal?.niu_color],
]
const getChipRow = (animal?: AnimalInReport | null): Row => ['芯片ID', animal?.xinpian_num]

/** Creates the section about the user who requests the report. */
const createRequesterSection = ({ user }: BeefTrace, productNumber: string): ReportSection => ({
  title: '档案查询人信息',
  icon: icons.requester,
  tables: [
    {
      rows: [
        ['查询人名称', user?.user_nickname],
        ['客户电话', user?.mobile],
        ['产品编号', productNumber],
      ],
    },
  ],
})

const courierSection: ReportSection = {
  title: '顺丰冷链快递',
  icon: icons.courier,
  tables: [{ rows: [['快递编号', '请查询订单的快递编号或顺丰快递编号']] }],
}

function createCuttingPlantSection(trace: BeefTrace, animalRows: Row[] = []): ReportSection {
  const { fenge_order: order, fenge_merinfo: cuttingPlant } = trace
  return {
    title: '分割包装档案',
    icon: icons.cuttingPlant,
    orderNumber: toText(order?.order_num),
    tables: [
      { caption: '基础信息', rows: [...getContactRows('分割厂名称', cuttingPlant), ...animalRows] },
      { caption: '肉品品质检验合格证', rows: getCertificateRows(order, 'img_b') },
      { caption: '工厂合格证', rows: getCertificateRows(order, 'img_c') },
    ],
  }
}

function createSlaughterhouseSection(trace: BeefTrace, animalRows: Row[] = []): ReportSection {
  const { tuzai_order: order, tuzai_merinfo: slaughterhouse } = trace
  return {
    title: '屠宰场档案',
    icon: icons.slaughterhouse,
    orderNumber: toText(order?.order_num),
    tables: [
      { caption: '基础信息', rows: [...getContactRows('屠宰场名称', slaughterhouse), ...animalRows] },
      { caption: '基因检测报告', rows: getGeneticTestRows(order?.detail) },
      { caption: '动物检疫合格证', rows: getCertificateRows(order, 'img') },
      { caption: '工厂合格证', rows: getCertificateRows(order, 'img_c') },
      { caption: '检测记录', rows: getDrugTestRows(order) },
    ],
  }
}

/** Creates the table about the quarantine certificate, which the server sends with the transport order. */
const createQuarantineTable = ({ wuliu_order: waybill }: BeefTrace): ReportTable => ({
  caption: '动物检疫合格证',
  rows: createLabReportRows(waybill?.jyhgz_jigou, waybill?.jyhgz_num, waybill?.jyhgz_result, waybill?.jyhgz_time),
})

function createTransportSection(trace: BeefTrace): ReportSection {
  const { wuliu_order: waybill, wuliu_merinfo: carrier } = trace
  return {
    title: '物流运输',
    icon: icons.transport,
    orderNumber: toText(waybill?.order_number),
    tables: [
      { caption: '基础信息', rows: getContactRows('物流公司名称', carrier) },
      {
        caption: '运输信息',
        rows: [
          ['发货方名称', waybill?.merchant_name],
          ['电话', waybill?.merchant_user_phone],
          ['发货地址', waybill?.send_address],
          ['收货方名称', waybill?.get_user_name],
          ['电话', waybill?.get_user_phone],
          ['收货地址', waybill?.get_user_address],
          ['承运方名称', waybill?.wuliu_mer_name],
          ['电话', waybill?.sj_info?.phone],
          ['车牌号码', waybill?.sj_info?.car_num],
          ['签收时间', waybill?.get_time],
        ],
      },
      createQuarantineTable(trace),
    ],
  }
}

/** Whether the server knows this percentage. It sends the number 0 for "unknown", but the string "0" for 0 %. */
const isCompletenessKnown = (percentage?: Numeric | null) => Boolean(percentage)

/**
 * Returns rows that show how complete an animal's feeding records are over several periods. Returns no rows if the
 * value for the shortest period is unknown.
 */
function getFeedingCompletenessRows(animal?: AnimalInReport | null): Row[] {
  if (!isCompletenessKnown(animal?.scalea)) return []
  const rows: Row[] = [
    ['近120天', animal?.scalea],
    ['近300天', animal?.scaleb],
    ['近600天', animal?.scalec],
    ['近900天', animal?.scaled],
  ]
  return rows
    .filter(([, percentage]) => isCompletenessKnown(percentage))
    .map(([period, percentage]) => [period, formatWithUnit(percentage, '%')])
}

function createFarmSection(trace: PackTrace): ReportSection {
  const { goodInfo: animal, goodMerinfo: farm } = trace
  const [nameRow, ...otherContactRows] = getContactRows('养殖企业名称', farm)
  const ranchRows: Row[] = animal?.yangzhimuchang ? [['养殖牧场', animal.yangzhimuchang]] : []
  const departureRows: Row[] = animal?.chulan
    ? [
        ['出栏时间', animal.chulan.create_at],
        ['出栏重量', formatWithUnit(animal.chulan.weight, '斤')],
      ]
    : []
  return {
    title: '养殖档案',
    icon: icons.farm,
    tables: [
      {
        caption: '基础信息',
        rows: [
          nameRow!,
          ...ranchRows,
          ...otherContactRows,
          ...getBreedAndSexRows(animal),
          ['牛只耳标', animal?.niu_bianhao],
          getChipRow(animal),
          ['建档时间', animal?.create_time],
          ['出生时间', animal?.niu_chus],
          ['入栏时间', animal?.create_time],
          ['入栏重量', formatWithUnit(animal?.niu_weight, '斤')],
          ...departureRows,
        ],
      },
      { caption: '饲养情况', rows: getFeedingCompletenessRows(animal) },
      {
        caption: '基因检测报告',
        rows: createLabReportRows(
          animal?.niu_jyjc_jigou,
          animal?.niu_jyjc_num,
          animal?.niu_jyjc_result,
          animal?.niu_jyjc_time,
        ),
      },
      createQuarantineTable(trace),
    ],
  }
}

const removeEmptyTables = (sections: ReportSection[]) =>
  sections.map((section) => ({ ...section, tables: section.tables.filter(({ rows }) => rows.length) }))

/** Creates the report about the origin of a pack of beef. */
export function createPackReport(trace: PackTrace): ReportSection[] {
  const animal = trace.goodInfo
  const animalRows = [...getBreedAndSexRows(animal), getChipRow(animal)]
  const productNumber = `${toText(trace.niu_xinpian)}-${toText(trace.code_num)}`
  return removeEmptyTables([
    createRequesterSection(trace, productNumber),
    courierSection,
    createCuttingPlantSection(trace, animalRows),
    createSlaughterhouseSection(trace, [...animalRows, ['基因比对结果', animal?.this_jyjc_result]]),
    createTransportSection(trace),
    createFarmSection(trace),
  ])
}

/** Creates the report about the origin of a beef patty. For each animal, the report only shows the chip number. */
export function createPattyReport(trace: PattyTrace): ReportSection[] {
  const chipNumbers = arrayOrEmpty(trace.niu_info).map(({ niu_xinpian }) => toText(niu_xinpian))
  return removeEmptyTables([
    createRequesterSection(trace, toText(trace.code_num)),
    { title: '芯片', icon: icons.requester, tables: [{ rows: [['芯片编号', chipNumbers.join('\n')]] }] },
    courierSection,
    createCuttingPlantSection(trace),
    createSlaughterhouseSection(trace),
    createTransportSection(trace),
  ])
}

/** Returns the number and the time of a new report. The report number is `now`, a Unix time in milliseconds. */
export const createReportNumberAndTime = (now: number) => ({
  number: now,
  time: formatTime(now / 1000, 'YYYY/MM/DD h:mm:ss'),
})
