import { api, type Reply } from '@/api'
import type { RequestParams } from '@/api/replies'
import { isMobileNumber } from '@/common/checks'
import { toChoices } from '@/common/labels'
import { isSameNumber } from '@/common/numeric'
import type { FormEntry, FormField } from '@/components/form/fieldTypes'
import { formatDate } from '@/components/form/formatDate'
import type { PagePath } from '@/runtime/pages'
import { educationLabels, schoolLevelLabels, sexLabels } from './jobPostings'
import type { ResumeEntryParams } from './replies'
import type { ResumeListName } from './resume'

type Form = ResumeEntryParams
type FormEntries = FormEntry<Form>[]

/** Value of the `type` parameter for loading an applicant's personal details and job preferences. */
export const applicantDetailsType = 6

const isEmailAddress = (text: string) => /^[^\s@]+@[\w-]+(\.[\w-]+)+$/.test(text)

/** Form fields for an applicant's personal details. */
export const applicantFields: FormEntry<RequestParams['Recruit.submitPersonalData']>[] = [
  { name: 'img', label: '头像', kind: 'picture', required: '请上传头像' },
  { name: 'name', label: '姓名', placeholder: '请输入', required: '请填写姓名' },
  { name: 'age', label: '年龄', kind: 'number', placeholder: '请输入', required: '请填写年龄' },
  { name: 'sex', label: '性别', kind: 'choice', choices: toChoices(sexLabels), required: '请选择性别' },
  {
    name: 'education',
    label: '学历',
    kind: 'choice',
    title: '选择学历',
    choices: toChoices(educationLabels),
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
  { name: 'email', label: '电子邮箱', placeholder: '请输入', required: '请填写正确邮箱', check: isEmailAddress },
]

type SalaryRange = { salary_one: string; salary_two: string }

/** Creates a form row with two fields: the minimum and the maximum monthly salary. */
export const createSalaryFields = (
  form: SalaryRange,
  label: string,
  errorMessages: { minMissing: string; maxMissing: string; maxTooLow: string },
): readonly [FormField<SalaryRange>, FormField<SalaryRange>] => [
  { name: 'salary_one', label, kind: 'number', placeholder: '最低', required: errorMessages.minMissing },
  {
    name: 'salary_two',
    kind: 'number',
    placeholder: '最高',
    required: errorMessages.maxMissing,
    check: (maxSalary) => Number(form.salary_one) <= Number(maxSalary) || errorMessages.maxTooLow,
  },
]

/** Creates a form row with two fields: the first and the last month of a résumé entry, such as a previous job. */
function createMonthRangeFields(
  form: Form,
  label: string,
  {
    startMissing = '请选择开始时间',
    endMissing = '请选择结束时间',
    endBeforeStart = '请选择正确的时间',
  }: { startMissing?: string; endMissing?: string; endBeforeStart?: string } = {},
): readonly [FormField<Form>, FormField<Form>] {
  /** Returns true or an error message. Months such as "2026-03" can be compared as strings. */
  function checkEndMonth(endMonth: string) {
    const startMonth = form.start_time!
    if (endMonth < startMonth) return endBeforeStart
    const currentMonth = formatDate(new Date(), 'YYYY-MM')
    if (endMonth > currentMonth) return '请选择正确的结束时间'
    return true
  }
  return [
    { name: 'start_time', label, kind: 'month', title: '开始时间', placeholder: '开始时间', required: startMissing },
    {
      name: 'end_time',
      kind: 'month',
      title: '结束时间',
      placeholder: '结束时间',
      required: endMissing,
      check: checkEndMonth,
    },
  ]
}

/** The code for high schools in `schoolLevelLabels`. */
const highSchoolLevel = 1

/** A section of a résumé that contains a list of entries, such as previous jobs. */
export interface ResumeSection {
  /** Value of the `type` parameter for loading and deleting entries of this section. */
  type: number
  title: string
  listName: ResumeListName
  /** The page for adding or editing an entry. */
  page: PagePath
  /** Show a "required" mark beside the title, because companies expect at least one entry. */
  markRequired?: boolean
  save: (entry: Form) => Promise<Reply<null>>
  createFormEntries: (form: Form) => FormEntries
}

/** The sections of a résumé that contain lists of entries, in display order. */
export const resumeSections = {
  work: {
    type: 1,
    title: '工作/实习经历',
    listName: 'workExperience',
    page: 'pages/recruitment/user/workExperience',
    markRequired: true,
    save: api.Recruit.submitWorkExperience,
    createFormEntries: (form) => [
      { name: 'company_name', label: '公司名称', placeholder: '请填写公司名称', required: '请填写公司名称' },
      { name: 'position', label: '职位名称', placeholder: '请填写职位名称', required: '请填写担任职位' },
      createMonthRangeFields(form, '在职时间'),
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
    listName: 'educationExperience',
    page: 'pages/recruitment/user/educationExperience',
    markRequired: true,
    save: api.Recruit.submitEducationExperience,
    createFormEntries: (form) => [
      { name: 'name', label: '学校', placeholder: '请填写学校名称', required: '请填写学校名称' },
      {
        name: 'education',
        label: '学历',
        kind: 'choice',
        title: '选择学历',
        choices: toChoices(schoolLevelLabels),
        placeholder: '请填写学历名称',
        required: '请选择学历',
      },
      {
        name: 'major',
        label: '专业',
        placeholder: '请填写专业名称',
        required: '请填写专业',
        // High schools don't have majors.
        showIf: () => Boolean(form.education) && !isSameNumber(form.education, highSchoolLevel),
      },
      createMonthRangeFields(form, '时间段'),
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
    listName: 'projectExperience',
    page: 'pages/recruitment/user/projectExperience',
    save: api.Recruit.submitProjectExperience,
    createFormEntries: (form) => [
      { name: 'name', label: '项目名称', placeholder: '请填写项目名称', required: '请填写项目名称' },
      { name: 'position', label: '担任角色', placeholder: '请填写担任角色', required: '请填写担任角色' },
      createMonthRangeFields(form, '项目起止时间', {
        startMissing: '请选择项目开始时间',
        endMissing: '请选择项目结束时间',
        endBeforeStart: '请选择项目正确的项目时间',
      }),
      { name: 'content', label: '项目描述', kind: 'textarea', placeholder: '请描述该项目', required: '请填写项目描述' },
    ],
  },
  training: {
    type: 4,
    title: '培训经历',
    listName: 'trainExperience',
    page: 'pages/recruitment/user/trainedExperience',
    save: api.Recruit.submitTrainExperience,
    createFormEntries: (form) => [
      { name: 'name', label: '培训机构', placeholder: '请填写培训机构名称', required: '请填写培训机构名称' },
      createMonthRangeFields(form, '培训起止时间', {
        startMissing: '请选择培训开始时间',
        endMissing: '请选择培训结束时间',
      }),
      { name: 'content', label: '培训课程', placeholder: '请填写培训课程名称', required: '请填写培训课程名称' },
    ],
  },
  certificate: {
    type: 5,
    title: '获得证书',
    listName: 'certificate',
    page: 'pages/recruitment/user/certificate',
    save: api.Recruit.submitCertificate,
    createFormEntries: () => [
      { name: 'name', label: '证书名称', placeholder: '请填写证书名称', required: '请填写证书名称' },
      { name: 'time', label: '获得时间', placeholder: '请填写获得时间', required: '请填写获取时间' },
    ],
  },
} satisfies Record<string, ResumeSection>
export type ResumeSectionName = keyof typeof resumeSections
