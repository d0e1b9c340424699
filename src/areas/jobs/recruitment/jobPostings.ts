import { splitCommaSeparatedImages } from '@/actions/shops'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Choice } from '@/components/form/choices'

/** A company that recruits through the app. */
export interface Company {
  id?: Numeric
  name?: string
  /** Code for the number of employees. See `companySizeLabels`. */
  scale?: Numeric
  industry?: string
  /** Name of the contact person. */
  contacts?: string
  phone?: Numeric
  legal_person?: string
  /** Founding date. Companies enter it as free text, for example "2016年5月". */
  establish_time?: string
  /** Registered capital. Companies enter it as free text, for example "50万元". */
  registered_capital?: string
  url?: string | null
  introduce?: string
  /** Paths of the company's photos, separated by commas. Lists show only the first photo. */
  img?: string | null
  business_license_img?: string | null
}

/** A job that a company advertises. */
export interface JobPosting extends Pick<Company, 'contacts' | 'phone' | 'img' | 'scale' | 'industry'> {
  id?: Numeric
  /** ID of the job type. */
  position_id?: Numeric
  /** Name of the job type. A company's list of its own job postings contains the name in `position` instead. */
  position_name?: string
  position?: { name?: string } | null
  detail?: string | null
  /** Code for the required work experience. See `experienceLabels`. */
  experience?: Numeric
  /** Code for the required education. See `requiredEducationLabels`. */
  education?: Numeric
  /** Empty if the company hasn't specified a salary. */
  salary?: Numeric | null
  /** Lower limit of the monthly salary in yuan. */
  salary_one?: Numeric | null
  /** Upper limit of the monthly salary in yuan. */
  salary_two?: Numeric | null
  /** The address that the company picked on the map, followed by "-" and details such as the floor. */
  address?: string
  longitude?: Numeric
  latitude?: Numeric
  /** Benefits, separated by "#". */
  welfare?: string | null
  /** Number of people that the company wants to hire. */
  number?: Numeric
  create_time?: string
  /** 2 if the company has stopped recruiting for this job. */
  state?: Numeric
  /** 2 if the job posting has expired. */
  is_expire?: Numeric
  /** 2 if the job posting has been closed. */
  status?: Numeric
  /** 1 as long as the company can still edit the job posting. */
  is_edit?: Numeric
  company_id?: Numeric
  company_name?: string
  /** 1 if the signed-in user has already applied for the job. */
  is_delivery?: Numeric
}

/** A type of job, such as cook, or a category of job types, such as catering. */
export interface JobType {
  id: Numeric
  name?: string
  /** The job types of a category. */
  children?: JobType[] | null
}

/** A package that a company can buy to publish a job posting for a number of days. */
export interface JobPostingPackage {
  id: Numeric
  /** Price in yuan. */
  price?: Numeric
  days?: Numeric
}

export const companySizeLabels = { 1: '20以下', 2: '20~50', 3: '50~100', 4: '100~500', 5: '500以上' }
export const sexLabels = { 1: '男', 2: '女' }
export const experienceLabels = { 1: '一年及以下', 2: '1~3年', 3: '3~5年', 4: '5年以上' }

/** Education that a job requires. The codes are the same as in `educationLabels`, but some labels differ. */
export const requiredEducationLabels = { 1: '不限', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }
/** An applicant's highest level of education. */
export const educationLabels = { 1: '高中及以下', 2: '大专', 3: '本科', 4: '硕士', 5: '博士' }
/** Level of education at one of the schools in a résumé. */
export const schoolLevelLabels = { 1: '高中及以下', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }

/** Returns the company's first photo, or a default picture if the company has no photos. */
export const getCompanyPicture = ({ img }: Pick<Company, 'img'>) =>
  splitCommaSeparatedImages(img)[0] ?? '/static/image/icon/head.png'

/** Returns the benefits that a job offers, for example "双休" (weekends off). */
export function getJobBenefits({ welfare }: JobPosting) {
  const benefits = toText(welfare).split('#')
  return benefits.map((benefit) => benefit.trim()).filter(Boolean)
}

/** Returns labels for the work experience and education that a job requires. */
export const getJobRequirements = ({ experience, education }: JobPosting) => [
  getCodeLabel(experienceLabels, experience),
  getCodeLabel(requiredEducationLabels, education),
]

/** Formats the monthly salary that a job offers or an applicant expects, for example "5000-7000". */
export function formatSalaryRange(
  { salary_one, salary_two }: Pick<JobPosting, 'salary_one' | 'salary_two'>,
  separator = '-',
) {
  const limits = [toText(salary_one), toText(salary_two)]
  return limits.filter(Boolean).join(separator)
}

/** Returns the coordinates and the address of the workplace. */
export function getWorkplace({ address, longitude, latitude }: JobPosting) {
  // A "-" separates the address on the map from details such as the floor. Remove it only after a Chinese character,
  // because after a digit it may belong to a house number such as "12-3号".
  const addressWithoutSeparator = toText(address).replace(/^([^-]*\p{Script=Han})-/u, '$1')
  return { longitude, latitude, address: addressWithoutSeparator }
}

/** Returns a label that says why a job posting is closed, or an empty string if people can still apply. */
export function getClosedPostingLabel({ is_expire, state, status }: JobPosting) {
  if (isSameNumber(is_expire, 2)) return '已到期'
  if (isSameNumber(state, 2)) return '已停招'
  if (isSameNumber(status, 2)) return '已关闭'
  return ''
}

const jobTypeToChoice = ({ id, name = '', children }: JobType): Choice => ({
  text: name,
  value: id,
  children: children ? arrayOrEmpty(children).map(jobTypeToChoice) : undefined,
})

/** Loads the choices for a job type picker, grouped by category. Returns false if loading fails. */
export async function loadJobTypeChoices() {
  const reply = await withErrorToast(api.Recruit.positionList({}))
  if (!reply) return false
  // Leave out categories without job types, because the user couldn't choose anything there.
  const categories = arrayOrEmpty(reply.data).filter(({ children }) => arrayOrEmpty(children).length)
  return categories.map(jobTypeToChoice)
}
