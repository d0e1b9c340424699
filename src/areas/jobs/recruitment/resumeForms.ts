/*
 * Describes the résumé forms as data: which fields a form has, what to say if one is empty, and
 * which further checks apply. `personRows` is a fixed list, while each entry in `resumeKinds`
 * builds its rows around a given form, because some checks and conditions read a second field. The
 * form passed to `rows` must therefore be the very object that is being edited and checked. Each
 * kind also carries its server number, page and save call, so that code for entries can work from
 * the kind alone.
 */
import { api, type Reply } from '@/api'
import { isMobileNumber } from '@/common/checks'
import { toChoices } from '@/common/labels'
import { isSameNumber } from '@/common/numeric'
import { formatDate } from '@/components/form/formatDate'
import type { FormEntry, FormField } from '@/components/form/fieldTypes'
import type { PagePath } from '@/runtime/pages'
import { educations, schoolings, sexes } from './recruitment'
import type { ResumeList } from './resume'

/** The number by which the server asks for personal data and wishes; the others stand in `resumeKinds`. */
export const applicantType = 6

/**
 * All values are text, even amounts and codes, so checks have to convert them before comparing
 * them as numbers.
 */
type Form = Record<string, string>
type Rows = FormEntry<Form>[]

/** Letters, digits and what mail addresses have besides; then two or more parts of the host's name. */
const isMail = (text: string) => /^[^\s@]+@[\w-]+(\.[\w-]+)+$/.test(text)

/**
 * Needs no form, unlike the rows of `resumeKinds`, because each check here looks only at the text
 * of its own field.
 */
export const personRows: Rows = [
  { name: 'img', label: '头像', kind: 'picture', required: '请上传头像' },
  { name: 'name', label: '姓名', placeholder: '请输入', required: '请填写姓名' },
  { name: 'age', label: '年龄', kind: 'number', placeholder: '请输入', required: '请填写年龄' },
  { name: 'sex', label: '性别', kind: 'choice', choices: toChoices(sexes), required: '请选择性别' },
  {
    name: 'education',
    label: '学历',
    kind: 'choice',
    title: '选择学历',
    choices: toChoices(educations),
    required: '请选择学历',
  },
  { name: 'working_time', label: '工作年限', placeholder: '请输入', required: '请填写工作年限' },
  { name: 'address', label: '现居住城市', placeholder: '请输入', required: '请填写居住城市' },
  {
    name: 'phone',
    label: '手机号码',
    kind: 'phone',
    placeholder: '请输入',
    required: '请填写正确手机号',
    check: isMobileNumber,
  },
  { name: 'email', label: '电子邮箱', placeholder: '请输入', required: '请填写正确邮箱', check: isMail },
]

/** Two amounts in one row, of which the first is the smaller one. */
export const payRange = (
  form: { salary_one: string },
  label: string,
  [least, most, order]: [string, string, string],
): readonly [FormField<Form>, FormField<Form>] => [
  { name: 'salary_one', label, kind: 'number', placeholder: '最低', required: least },
  {
    name: 'salary_two',
    kind: 'number',
    placeholder: '最高',
    required: most,
    // Reads the lower amount when the check runs, so later edits to it count. Conversion to
    // numbers matters: 900 to 1000 passes, although "900" sorts after "1000" as text. Equal
    // amounts pass too. Text that isn't a number becomes NaN, which fails the comparison and gives
    // `order`.
    check: (text) => Number(form.salary_one) <= Number(text) || order,
  },
]

export interface ResumeKind {
  /**
   * Not the position in the résumé: education has 3 but comes before projects, which have 2.
   */
  type: number
  title: string
  list: ResumeList
  /**
   * Can't be derived from `list`: for training, the list is `trainExperience` but the page ends in
   * `trainedExperience`.
   */
  page: PagePath
  /** Companies want to see some. */
  needed?: boolean
  /**
   * Sends one entry. The reply carries no data, so a caller learns from it only how the request
   * went.
   */
  save: (record: Form) => Promise<Reply<null>>
  /**
   * Call this with the live form. The checks and conditions inside keep a reference to it and
   * would judge stale values if they were given a copy.
   */
  rows: (form: Form) => Rows
}

/**
 * Computed at each check, not once on loading, so a session that runs past the end of a month uses
 * the new one. The format has to match the form's months, because `period` compares them as text.
 */
const thisMonth = () => formatDate(new Date(), 'YYYY-MM')

/** From one month to another, of which neither lies ahead. */
const period = (
  form: Form,
  label: string,
  { start = '请选择开始时间', end = '请选择结束时间', order = '请选择正确的时间' } = {},
): readonly [FormField<Form>, FormField<Form>] => [
  { name: 'start_time', label, kind: 'month', placeholder: '开始时间', required: start },
  {
    name: 'end_time',
    kind: 'month',
    placeholder: '结束时间',
    required: end,
    // Zero-padded months sort as text in order of time. The order is tested first: 2026-12 to
    // 2026-11 gives `order` even if both lie ahead. Once the start is known not to be after the
    // end, testing the end against this month covers the start as well. An empty start passes here
    // and is left to its own `required` message.
    check: (month) => (form.start_time! > month ? order : month <= thisMonth() || '请选择正确的结束时间'),
  },
]

/** The kinds of entries, in the order in which a résumé shows them. */
export const resumeKinds = {
  work: {
    type: 1,
    title: '工作/实习经历',
    list: 'workExperience',
    page: 'pages/recruitment/user/workExperience',
    needed: true,
    save: api.Recruit.submitWorkExperience,
    // `period` adds one entry that holds a pair of fields, so both months share a row.
    rows: (form) => [
      { name: 'company_name', label: '公司名称', placeholder: '请填写公司名称', required: '请填写公司名称' },
      { name: 'position', label: '职位名称', placeholder: '请填写职位名称', required: '请填写担任职位' },
      period(form, '在职时间'),
      { name: 'industry', label: '所属行业', placeholder: '请选择所属行业', required: '请填写所属行业' },
      { name: 'salary', label: '当时月薪', kind: 'number', placeholder: '请输入真实月薪', required: '请填写真实月薪' },
      {
        name: 'content',
        label: '工作描述',
        kind: 'textarea',
        placeholder: '请描述你再该公司的主要工作内容以及突出的业绩......',
        required: '请填写工作描述',
      },
    ],
  },
  education: {
    type: 3,
    title: '教育经历',
    list: 'educationExperience',
    page: 'pages/recruitment/user/educationExperience',
    needed: true,
    save: api.Recruit.submitEducationExperience,
    // The condition on `major` runs against the current form: level "3" asks for a major, while
    // level "1" or no level yet leaves the field out, and an empty major then doesn't block
    // saving.
    rows: (form) => [
      { name: 'name', label: '学校', placeholder: '请填写学校名称', required: '请填写学校名称' },
      {
        name: 'education',
        label: '学历',
        kind: 'choice',
        title: '选择学历',
        choices: toChoices(schoolings),
        placeholder: '请填写学历名称',
        required: '请选择学历',
      },
      {
        name: 'major',
        label: '专业',
        placeholder: '请填写专业名称',
        required: '请填写专业',
        // Schools have none.
        when: () => Boolean(form.education) && !isSameNumber(form.education, 1),
      },
      period(form, '时间段'),
      {
        name: 'content',
        label: '在校经历',
        kind: 'textarea',
        placeholder: '请描述在校经历......',
        required: '请填写在校经历',
      },
    ],
  },
  project: {
    type: 2,
    title: '项目经历',
    list: 'projectExperience',
    page: 'pages/recruitment/user/projectExperience',
    save: api.Recruit.submitProjectExperience,
    // Replaces all three messages of `period`, but an end in the future still gets the general
    // one, which has no option.
    rows: (form) => [
      { name: 'name', label: '项目名称', placeholder: '请填写项目名称', required: '请填写项目名称' },
      { name: 'position', label: '担任角色', placeholder: '请填写担任角色', required: '请填写担任角色' },
      period(form, '项目起止时间', {
        start: '请选择项目开始时间',
        end: '请选择项目结束时间',
        order: '请选择项目正确的项目时间',
      }),
      { name: 'content', label: '项目描述', kind: 'textarea', placeholder: '请描述该项目', required: '请填写项目描述' },
    ],
  },
  training: {
    type: 4,
    title: '培训经历',
    list: 'trainExperience',
    page: 'pages/recruitment/user/trainedExperience',
    save: api.Recruit.submitTrainExperience,
    // Sets no `order`, so months in the wrong order get the default message of `period`.
    rows: (form) => [
      { name: 'name', label: '培训机构', placeholder: '请填写培训机构名称', required: '请填写培训机构名称' },
      period(form, '培训起止时间', { start: '请选择培训开始时间', end: '请选择培训结束时间' }),
      { name: 'content', label: '培训课程', placeholder: '请填写培训课程名称', required: '请填写培训课程名称' },
    ],
  },
  certificate: {
    type: 5,
    title: '获得证书',
    list: 'certificate',
    page: 'pages/recruitment/user/certificate',
    save: api.Recruit.submitCertificate,
    // Ignores the form, as neither field depends on the other. The time is free text such as "去年",
    // so no month check applies.
    rows: () => [
      { name: 'name', label: '证书名称', placeholder: '请填写证书名称', required: '请填写证书名称' },
      { name: 'time', label: '获得时间', placeholder: '请填写获得时间', required: '请填写获取时间' },
    ],
  },
} satisfies Record<string, ResumeKind>
/**
 * `satisfies` checks the entries without widening the keys to `string`, so this stays a union of
 * the exact names.
 */
export type ResumeKindName = keyof typeof resumeKinds
