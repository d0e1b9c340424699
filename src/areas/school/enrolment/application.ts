import { $showImg } from '@/actions/images'
import { toText } from '@/common/coerce'
import type { FormEntry } from '@/components/form/fieldTypes'
import { latestBirthdayToApply, urbanPrimarySchools } from './district'

const emptyFormValues = {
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
  // The form doesn't show these document pictures, but sends them back so that the server keeps them.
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
export type ApplicationFormValues = typeof emptyFormValues

/** A parent's application for a place at a primary school. */
export interface SchoolApplication extends Partial<ApplicationFormValues> {
  /** One of the values of `SchoolApplicationStatus`. */
  status?: number | string
  /** Labels of the special categories that the child belongs to, separated by "|". */
  other?: string | null
  /** Pictures of the supporting documents for the categories in `other`, in the same order, separated by ",". */
  other_img?: string | null
}

/** Converts an application to form values. Missing values become empty strings. */
export function toApplicationFormValues(application: SchoolApplication = {}) {
  const fieldNames = Object.keys(emptyFormValues) as (keyof ApplicationFormValues)[]
  const entries = fieldNames.map((name) => [name, toText(application[name])])
  return Object.fromEntries(entries) as ApplicationFormValues
}

const householdRegisterHint = '必须和户口本一致'
const submittedDocumentsHint = '与材料提交地址一致'
const housingDocumentsHint = '必须与住房材料一致'

export const applicationFields: FormEntry<ApplicationFormValues>[] = [
  '申请学校',
  { name: 'school_name', label: '学校名称', kind: 'choice', choices: urbanPrimarySchools },
  '学生信息',
  { name: 'name', label: '姓名', placeholder: householdRegisterHint },
  { name: 'sex', label: '性别', kind: 'choice', choices: ['男', '女'] },
  { name: 'nation', label: '民族', placeholder: householdRegisterHint },
  {
    name: 'birthday',
    label: '出生日期',
    kind: 'date',
    minDate: new Date(1990, 0, 1),
    maxDate: new Date(latestBirthdayToApply.getFullYear(), 11, 31),
    initialDate: () => latestBirthdayToApply,
  },
  { name: 'idcard', label: '身份证号码', kind: 'idCard', placeholder: householdRegisterHint },
  { name: 'with_fm', label: '与户主关系', placeholder: householdRegisterHint },
  '户籍地址',
  { name: 'province', label: '省市', placeholder: householdRegisterHint },
  { name: 'county', label: '县区', placeholder: householdRegisterHint },
  { name: 'town', label: '镇（街道）', placeholder: householdRegisterHint },
  { name: 'road', label: '街/路（村组）', placeholder: householdRegisterHint },
  { name: 'house_number', label: '门牌号', placeholder: householdRegisterHint },
  '家长信息',
  { name: 'fa_name', label: '姓名', placeholder: householdRegisterHint },
  { name: 'fa_idcard', label: '身份证号码', kind: 'idCard', placeholder: householdRegisterHint },
  { name: 'fa_mobile', label: '联系电话', kind: 'phone' },
  '实际居住地址',
  { name: 'live_province', label: '省市', placeholder: submittedDocumentsHint },
  { name: 'live_county', label: '县区', placeholder: submittedDocumentsHint },
  { name: 'live_town', label: '镇（街道）', placeholder: submittedDocumentsHint },
  { name: 'live_road', label: '街/路（村组）', placeholder: submittedDocumentsHint },
  { name: 'live_house_number', label: '门牌号', placeholder: submittedDocumentsHint },
  '住房性质',
  { name: 'live_be', label: '住房性质', kind: 'choice', choices: ['自购房', '公共租赁住房', '一般性租房'] },
  '房产持有人（承租人）信息',
  { name: 'live_name', label: '姓名', placeholder: housingDocumentsHint },
  { name: 'live_idcard', label: '身份证号', kind: 'idCard', placeholder: housingDocumentsHint },
  {
    name: 'live_with',
    label: '与学生关系',
    kind: 'choice',
    choices: ['父母（继父母）', '祖父母（外祖父母）', '本人', '其他'],
  },
]

const specialCategoryLabels = [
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

/** The school district's list of supporting documents for the special categories. */
export const supportingDocuments = [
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

/** A category of children to which the school district gives special treatment, such as children of soldiers. */
export interface SpecialCategory {
  label: string
  isSelected: boolean
  /** Picture of a supporting document. Empty if the parent hasn't added one. */
  picture: string
}

/** Returns all special categories as options for the form. Those that the application contains are selected. */
export function getSpecialCategoryOptions({ other, other_img }: SchoolApplication = {}): SpecialCategory[] {
  const selectedLabels = toText(other).split('|')
  const selectedPictures = toText(other_img).split(',')
  return specialCategoryLabels.map((label) => {
    const index = selectedLabels.indexOf(label)
    if (index === -1) return { label, isSelected: false, picture: '' }
    return { label, isSelected: true, picture: selectedPictures[index] ?? '' }
  })
}

/**
 * Returns a picture's URL without the compression parameters. They contain a comma, which the server would mistake for
 * the separator between two URLs.
 */
function getUncompressedPictureUrl(picture: string) {
  const defaultMode = 0
  const noCompression = 0
  // `$showImg` returns '' while the image host is unknown. In that case, send the path, which the server also accepts.
  return $showImg(picture, defaultMode, noCompression) || picture
}

/** Returns request parameters with the labels and pictures of the selected special categories. */
export function toSpecialCategoryParams(categories: SpecialCategory[]) {
  const selectedCategories = categories.filter(({ isSelected }) => isSelected)
  return {
    other: selectedCategories.map(({ label }) => label).join('|'),
    other_img: selectedCategories.map(({ picture }) => getUncompressedPictureUrl(picture)),
  }
}
