import { splitImagePaths } from '@/actions/images'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Names of the certificates for a batch of cattle or beef, keyed by the field that contains their pictures. */
export const certificateNames = {
  img: '动物检疫合格证',
  img_a: '动物产品检疫合格证',
  img_b: '肉品品质检验合格证',
  img_c: '工厂合格证',
} as const
export type CertificateKey = keyof typeof certificateNames

/**
 * The fields of a certificate. For `img` these are `img` (paths of its pictures, each followed by "|"),
 * `img_jigou_name` (testing institution), `img_num` (report number), `img_result` and `img_time` (date).
 */
export type CertificateFields<Key extends CertificateKey = CertificateKey> = Record<
  `${Key}${'' | '_jigou_name' | '_num' | '_result' | '_time'}`,
  string
>

/** A gene test that compares an animal with the gene bank. */
export interface GeneTest {
  /** Gene code of the sample. */
  this_jyjc: string
  /** Testing institution. */
  this_jyjc_jigou: string
  /** Report number. */
  this_jyjc_num: string
  this_jyjc_result: string
  /** Date of the report. */
  this_jyjc_time: string
}

/** An animal in an order, with the gene test that matches it. */
export interface MeatOrderAnimal extends Partial<GeneTest> {
  id?: number
  /** Number of the animal's chip. */
  niu_xinpian?: string
  /** Code that the slaughterhouse gave the animal on arrival. */
  jieliuma?: string
  /** Number of labels on packs of the animal's beef. */
  count?: Numeric
  code_list?: BeefLabel[] | null
}
/** A label on a pack of beef. */
export interface BeefLabel {
  code_num?: Numeric
}

const slaughterOrderType = 1

/** A batch of cattle at the slaughterhouse or at the cutting plant. */
export interface MeatOrder extends Partial<CertificateFields> {
  id?: number
  order_num?: string
  /** 1 for an order of the slaughterhouse, 2 for an order of the cutting plant. */
  type?: Numeric
  /** 0 open, 1 finished. */
  status?: Numeric
  /** Expected number of animals. */
  good_num?: Numeric
  /** Number of animals that were actually slaughtered. */
  shiji_count?: Numeric
  create_at?: string
  detail?: MeatOrderAnimal[] | null
  /** Pictures of the drug test. */
  img_other?: string
  /** Date of the drug test. */
  img_other_time?: string
}

type Row = readonly [label: string, value?: string]

export const createTestRows = (institution?: string, reportNumber?: string, result?: string, date?: string): Row[] => [
  ['检测机构名称', institution],
  ['报告编号', reportNumber],
  ['报告结果', result],
  ['报告时间', date],
]

export const getCertificateRows = (order: Partial<CertificateFields> | null | undefined, certificate: CertificateKey) =>
  createTestRows(
    order?.[`${certificate}_jigou_name`],
    order?.[`${certificate}_num`],
    order?.[`${certificate}_result`],
    order?.[`${certificate}_time`],
  )

export const getGeneTestRows = (test?: Partial<GeneTest> | null) =>
  createTestRows(test?.this_jyjc_jigou, test?.this_jyjc_num, test?.this_jyjc_result, test?.this_jyjc_time)

const testedDrugs = ['盐酸克伦特罗', '莱克多巴胺', '沙丁胺醇', '地塞米松', '特布他林', '氯丙那林']
/** Results of the drug test. They are always negative, because an animal with traces of a drug isn't slaughtered. */
export const negativeDrugTestRows: Row[] = testedDrugs.map((drug) => [`${drug}检查结果`, '阴性'])

/** Returns the results and the date of the drug test. Returns no rows if there was no test. */
export function getDrugTestRows(order?: Pick<MeatOrder, 'img_other' | 'img_other_time'> | null): Row[] {
  const wasTested = order?.img_other_time || splitImagePaths(order?.img_other).length
  if (!wasTested) return []
  return [...negativeDrugTestRows, ['检测时间', order?.img_other_time]]
}

/** Returns the certificates of an order. The result also includes the drug test that some slaughter orders have. */
export function getMeatOrderDocuments(order: MeatOrder) {
  const isSlaughterOrder = isSameNumber(order.type, slaughterOrderType)
  const keys: CertificateKey[] = isSlaughterOrder ? ['img', 'img_c'] : ['img_a', 'img_b', 'img_c']
  const documents = keys.map((key) => ({
    title: certificateNames[key] as string,
    rows: getCertificateRows(order, key),
    pictures: splitImagePaths(order[key]),
  }))
  const drugTestRows = isSlaughterOrder ? getDrugTestRows(order) : []
  if (!drugTestRows.length) return documents
  return [...documents, { title: '检测记录', rows: drugTestRows, pictures: splitImagePaths(order.img_other) }]
}
