import { splitImages } from '@/actions/images'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** The papers of a batch, by the field that holds their pictures. */
export const certificates = {
  img: '动物检疫合格证',
  img_a: '动物产品检疫合格证',
  img_b: '肉品品质检验合格证',
  img_c: '工厂合格证',
} as const
export type Certificate = keyof typeof certificates

/** Pictures (each path is followed by "|"), who has tested, number of the report, result and date. */
export type CertificateFields<Paper extends Certificate = Certificate> = Record<
  `${Paper}${'' | '_jigou_name' | '_num' | '_result' | '_time'}`,
  string
>

/** One sample that was compared with the gene bank. */
export interface GeneTest {
  this_jyjc: string
  this_jyjc_jigou: string
  this_jyjc_num: string
  this_jyjc_result: string
  this_jyjc_time: string
}

/** An animal in an order, by its chip, with the gene test that was found to be its own. */
export interface ChipLine extends Partial<GeneTest> {
  id?: number
  niu_xinpian?: string
  /** Under which the slaughterhouse has received it. */
  jieliuma?: string
  /** Labels on packs of its beef. */
  count?: Numeric
  code_list?: BeefLabel[] | null
}
export interface BeefLabel {
  code_num?: Numeric
}

export const slaughtered = 1
export const cut = 2

/** A batch of cattle at the slaughterhouse or at the cutting plant. */
export interface MeatOrder extends Partial<CertificateFields> {
  id?: number
  order_num?: string
  /** `slaughtered` or `cut`. */
  type?: Numeric
  /** 0 open, 1 finished. */
  status?: Numeric
  /** Heads that were expected, and that were slaughtered. */
  good_num?: Numeric
  shiji_count?: Numeric
  create_at?: string
  detail?: ChipLine[] | null
  /** Pictures and date of the test for drugs. */
  img_other?: string
  img_other_time?: string
}

type Row = readonly [label: string, value?: string]

export const testRows = (office?: string, number?: string, result?: string, time?: string): Row[] => [
  ['检测机构名称', office],
  ['报告编号', number],
  ['报告结果', result],
  ['报告时间', time],
]

export const certificateRows = (order: Partial<CertificateFields> | null | undefined, paper: Certificate) =>
  testRows(
    order?.[`${paper}_jigou_name`],
    order?.[`${paper}_num`],
    order?.[`${paper}_result`],
    order?.[`${paper}_time`],
  )

export const geneTestRows = (test?: Partial<GeneTest> | null) =>
  testRows(test?.this_jyjc_jigou, test?.this_jyjc_num, test?.this_jyjc_result, test?.this_jyjc_time)

/** What meat is tested for. An animal with a trace of one of these isn't slaughtered. */
export const drugRows: Row[] = ['盐酸克伦特罗', '莱克多巴胺', '沙丁胺醇', '地塞米松', '特布他林', '氯丙那林'].map(
  (drug) => [`${drug}检查结果`, '阴性'],
)
/** Nothing where there was no test. */
export const drugTest = (order?: Pick<MeatOrder, 'img_other' | 'img_other_time'> | null): Row[] =>
  order?.img_other_time || splitImages(order?.img_other).length
    ? [...drugRows, ['检测时间', order!.img_other_time]]
    : []

/** The papers that belong to an order, as they are shown. */
export function papersOf(order: MeatOrder) {
  const kinds: Certificate[] = isSameNumber(order.type, slaughtered) ? ['img', 'img_c'] : ['img_a', 'img_b', 'img_c']
  const papers = kinds.map((paper) => ({
    title: certificates[paper] as string,
    rows: certificateRows(order, paper),
    pictures: splitImages(order[paper]),
  }))
  const test = isSameNumber(order.type, slaughtered) ? drugTest(order) : []
  if (test.length) papers.push({ title: '检测记录', rows: test, pictures: splitImages(order.img_other) })
  return papers
}
