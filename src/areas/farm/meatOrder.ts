import { splitImagePaths } from '@/actions/images'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Names of the certificates for a batch of cattle or beef, keyed by the field with the certificate's pictures. */
export const certificateNames = {
  img: '动物检疫合格证',
  img_a: '动物产品检疫合格证',
  img_b: '肉品品质检验合格证',
  img_c: '工厂合格证',
} as const
export type CertificateKey = keyof typeof certificateNames

/**
 * The fields of a certificate. Their names start with the certificate's key, such as `img`: `img` (picture paths, each
 * followed by "|"), `img_jigou_name` (testing institution), `img_num` (report number), `img_result`, `img_time` (date).
 */
export type CertificateFields<Key extends CertificateKey = CertificateKey> = Record<
  `${Key}${'' | '_jigou_name' | '_num' | '_result' | '_time'}`,
  string
>

/** A genetic test that compares an animal with the gene bank. */
export interface GeneticTest {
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

/** An animal in a slaughterhouse or cutting plant order, including its genetic test. */
export interface MeatOrderAnimal extends Partial<GeneticTest> {
  id?: number
  /** Number of the animal's chip. */
  niu_xinpian?: string
  /** Code that the slaughterhouse assigned to the animal on arrival. */
  jieliuma?: string
  /** How many packs of the animal's beef have a label. */
  count?: Numeric
  code_list?: BeefLabel[] | null
}
/** A label on a pack of beef. */
export interface BeefLabel {
  code_num?: Numeric
}

const slaughterOrderType = 1
const slaughterCertificates: CertificateKey[] = ['img', 'img_c']
const cuttingCertificates: CertificateKey[] = ['img_a', 'img_b', 'img_c']

/** An order for a batch of cattle at the slaughterhouse or the cutting plant. */
export interface MeatOrder extends Partial<CertificateFields> {
  id?: number
  order_num?: string
  /** 1 for the slaughterhouse, 2 for the cutting plant. */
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

export const createLabReportRows = (
  institution?: string,
  reportNumber?: string,
  result?: string,
  date?: string,
): Row[] => [
  ['检测机构名称', institution],
  ['报告编号', reportNumber],
  ['报告结果', result],
  ['报告时间', date],
]

export const getCertificateRows = (order: Partial<CertificateFields> | null | undefined, certificate: CertificateKey) =>
  createLabReportRows(
    order?.[`${certificate}_jigou_name`],
    order?.[`${certificate}_num`],
    order?.[`${certificate}_result`],
    order?.[`${certificate}_time`],
  )

export const getGeneticTestRows = (test?: Partial<GeneticTest> | null) =>
  createLabReportRows(test?.this_jyjc_jigou, test?.this_jyjc_num, test?.this_jyjc_result, test?.this_jyjc_time)

const testedDrugs = ['盐酸克伦特罗', '莱克多巴胺', '沙丁胺醇', '地塞米松', '特布他林', '氯丙那林']
/** Results of the drug test. They are always negative, because animals with traces of drugs aren't slaughtered. */
export const negativeDrugTestRows: Row[] = testedDrugs.map((drug) => [`${drug}检查结果`, '阴性'])

/** Returns the results and the date of an order's drug test, or an empty array if there was no test. */
export function getDrugTestRows(order?: Pick<MeatOrder, 'img_other' | 'img_other_time'> | null): Row[] {
  const testDate = order?.img_other_time
  const testPictures = splitImagePaths(order?.img_other)
  if (!testDate && !testPictures.length) return []
  return [...negativeDrugTestRows, ['检测时间', testDate]]
}

/** Returns an order's certificates. For a slaughterhouse order, also returns the drug test if there was one. */
export function getMeatOrderDocuments(order: MeatOrder) {
  const isSlaughterOrder = isSameNumber(order.type, slaughterOrderType)
  const certificates = isSlaughterOrder ? slaughterCertificates : cuttingCertificates
  const documents = certificates.map((key) => ({
    title: certificateNames[key] as string,
    rows: getCertificateRows(order, key),
    pictures: splitImagePaths(order[key]),
  }))
  const drugTestRows = isSlaughterOrder ? getDrugTestRows(order) : []
  if (!drugTestRows.length) return documents
  return [...documents, { title: '检测记录', rows: drugTestRows, pictures: splitImagePaths(order.img_other) }]
}
