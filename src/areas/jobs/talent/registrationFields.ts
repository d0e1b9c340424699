import type { Registration } from './records'

export const createEmptyTalentRegistration = (): Registration => ({
  name: '',
  job_type: '',
  now_job: '',
  job_time: '',
  bithday: '',
  sex: '',
  political_outlook: '',
  identity: '',
  join_year: '',
  join_time: '',
  education: '',
  graduation: '',
  idcard: '',
  mobile: '',
})

/** Creates a registration form field with a fixed list of choices. */
const createChoiceField = <Name extends keyof Registration>(name: Name, label: string, ...choices: string[]) => ({
  name,
  label,
  placeholder: '请选择',
  kind: 'choice' as const,
  choices,
})

const currentYear = new Date().getFullYear()
/** Choices for the year when the applicant came to the region. Includes next year, because some people enter it. */
const arrivalYears = Array.from({ length: 40 }, (_, index) => currentYear + 1 - index)
/** Latest date of birth that applicants can choose: they must turn 16 this year or be older. */
const latestBirthday = new Date(currentYear - 16, 11, 31)

/** Form fields for registering a talent portal account. */
export const registrationFields = [
  { name: 'name', label: '姓名', placeholder: '请填写' },
  createChoiceField('job_type', '引进培养方式', '全职', '柔性', '自主培养'),
  { name: 'now_job', label: '现工作单位及职务', placeholder: '请填写(例如某某公司总裁)' },
  { name: 'job_time', label: '现任职务时长', placeholder: '请填写(例如一年)' },
  { name: 'bithday', label: '出生日期', kind: 'date', maxDate: latestBirthday, placeholder: '请选择' },
  createChoiceField('sex', '性别', '男', '女'),
  createChoiceField('political_outlook', '政治面貌', '群众', '非党', '中共党员'),
  createChoiceField('identity', '身份', '公务员', '参公人员', '事业人员', '企业人员'),
  {
    ...createChoiceField('join_year', '引进Ilvaro年度'),
    choices: arrivalYears.map((year) => ({ text: `${year}年`, value: String(year) })),
  },
  { name: 'join_time', label: '参工时长', placeholder: '请填写(例如一年)' },
  createChoiceField('education', '学历', '大学学士', '研究生硕士', '大专', '大学硕士', '研究生博士'),
  { name: 'graduation', label: '毕业学校及专业', placeholder: '请填写(例:北京大学会计专业)' },
  { name: 'idcard', label: '身份证', kind: 'idCard', placeholder: '请填写' },
  { name: 'mobile', label: '手机号', kind: 'phone', placeholder: '请填写' },
] as const
