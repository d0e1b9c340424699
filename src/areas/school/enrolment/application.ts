import { $showImg } from '@/actions/images'
import { toText } from '@/common/coerce'
import type { FormEntry } from '@/components/form/fieldTypes'
import { lastBirthday, primarySchools } from './district'

const blank = {
  school_name: '',
  name: '',
  sex: '',
  nation: '',
  birthday: '',
  idcard: '',
  with_fm: '',
  province: '',
  county: '',
  town: '',
  house_number: '',
  fa_name: '',
  fa_idcard: '',
  fa_mobile: '',
  // Pictures of papers that the form no longer asks for; what is stored stays.
  img_index: '',
  img_student: '',
  img_fa: '',
  img_add: '',
  img_old_: '',
  img_bir: '',
  live_province: '',
  live_county: '',
  live_town: '',
  live_house_number: '',
  live_name: '',
  live_idcard: '',
  live_with: '',
  prove: '',
  live_be: '',
  live_road: '',
  road: '',
}
export type EnrolmentForm = typeof blank

/** A child's application for a primary school, as the server keeps it. */
export interface Enrolment extends Partial<EnrolmentForm> {
  /** 0 under review, 1 refused, 2 approved. */
  status?: number | string
  /** Special cases, joined with "|", and the pictures that prove them, with ",". */
  other?: string | null
  other_img?: string | null
}

export const formOf = (record: Enrolment = {}) =>
  Object.fromEntries(
    Object.keys(blank).map((name) => [name, toText(record[name as keyof EnrolmentForm])]),
  ) as EnrolmentForm

const asRegistered = '必须和户口本一致'
const asProven = '与材料提交地址一致'
const asHoused = '必须与住房材料一致'

export const enrolmentRows: FormEntry<EnrolmentForm>[] = [
  '申请学校',
  { name: 'school_name', label: '学校名称', kind: 'choice', choices: primarySchools },
  '学生信息',
  { name: 'name', label: '姓名', placeholder: asRegistered },
  { name: 'sex', label: '性别', kind: 'choice', choices: ['男', '女'] },
  { name: 'nation', label: '民族', placeholder: asRegistered },
  {
    name: 'birthday',
    label: '出生日期',
    kind: 'date',
    minDate: new Date(1990, 0, 1),
    maxDate: new Date(lastBirthday.getFullYear(), 11, 31),
  },
  { name: 'idcard', label: '身份证号码', placeholder: asRegistered },
  { name: 'with_fm', label: '与户主关系', placeholder: asRegistered },
  '户籍地址',
  { name: 'province', label: '省市', placeholder: asRegistered },
  { name: 'county', label: '县区', placeholder: asRegistered },
  { name: 'town', label: '镇（街道）', placeholder: asRegistered },
  { name: 'road', label: '街/路（村组）', placeholder: asRegistered },
  { name: 'house_number', label: '门牌号', placeholder: asRegistered },
  '家长信息',
  { name: 'fa_name', label: '姓名', placeholder: asRegistered },
  { name: 'fa_idcard', label: '身份证号码', placeholder: asRegistered },
  { name: 'fa_mobile', label: '联系电话', kind: 'phone' },
  '实际居住地址',
  { name: 'live_province', label: '省市', placeholder: asProven },
  { name: 'live_county', label: '县区', placeholder: asProven },
  { name: 'live_town', label: '镇（街道）', placeholder: asProven },
  { name: 'live_road', label: '街/路（村组）', placeholder: asProven },
  { name: 'live_house_number', label: '门牌号', placeholder: asProven },
  '住房性质',
  { name: 'live_be', label: '住房性质', kind: 'choice', choices: ['自购房', '公共租赁住房', '一般性租房'] },
  '房产持有人（承租人）信息',
  { name: 'live_name', label: '姓名', placeholder: asHoused },
  { name: 'live_idcard', label: '身份证号', placeholder: asHoused },
  {
    name: 'live_with',
    label: '与学生关系',
    kind: 'choice',
    choices: ['父母（继父母）', '祖父母（外祖父母）', '本人', '其他'],
  },
]

const specialCases = [
  '1.烈士子女',
  '2.现役军人子女',
  '3.公安英模子女',
  '4.援鄂医医务人员子女',
  '5.国家消防人员子女',
  '6.援藏干部子女',
  '7.组织部引进高级人才子女',
  '8.来Ilvaro工作外籍专家子女',
  '9.来Ilvaro港澳台侨胞子女',
  '10.区丙重点项目征地拆迁安置对象子女',
]

/** What proves them, in the district's words. */
export const proofs = [
  '1.烈士相关证明全页高清照片；',
  '2.军官证、政治部（处）证明或函全页高清照片；',
  '3.警官证、公安局证明或函全页高清照片；',
  '4.一般性租房：租房协议全页高清照片；',
  '5.医院证明或函全页高清照片；',
  '6.消防队证明或函全页高清照片；',
  '7.藏区工作证明或函全页高清照片；',
  '8.组织部文件全页高清照片；',
  '9.相关部门证明或函全页高清照片；',
  '10.相关部门证明或函全页高清照片；',
]

export interface SpecialCase {
  label: string
  on: boolean
  picture: string
}

/** All special cases, with those that the application claims. */
export function casesOf({ other, other_img }: Enrolment = {}): SpecialCase[] {
  const claimed = toText(other).split('|')
  const pictures = toText(other_img).split(',')
  return specialCases.map((label) => {
    const at = claimed.indexOf(label)
    return { label, on: at >= 0, picture: pictures[at] ?? '' }
  })
}

/** As the server wants them: pictures that it has already go by their address. */
export function claimsOf(cases: SpecialCase[]) {
  const claimed = cases.filter(({ on }) => on)
  return {
    other: claimed.map(({ label }) => label).join('|'),
    // The ending that asks for a smaller picture has a comma, at which the server's list would be parted.
    other_img: claimed.map(({ picture }) => $showImg(picture, 0, 0) || picture),
  }
}
