import { splitCommaSeparatedImages } from '@/actions/shops'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Choice } from '@/components/form/choices'
import { JobPostingState, JobPostingStatus } from './recruitmentCodes'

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

/** A job advertised by a company. */
export interface JobPosting extends Pick<Company, 'contacts' | 'phone' | 'img' | 'scale' | 'industry'> {
  id?: Numeric
  /** ID of the job type. */
  position_id?: Numeric
  /** Name of the job type. When a company loads its own job postings, the name is in `position` instead. */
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
  /** One of the `JobPostingState` codes. */
  state?: Numeric
  /** 2 if the job posting has expired. */
  is_expire?: Numeric
  /** One of the `JobPostingStatus` codes. */
  status?: Numeric
  /** 1 if the company can still edit the job posting. */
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

/** Minimum education for a job. Uses the same codes as `educationLabels`, but code 1 means "any". */
export const requiredEducationLabels = { 1: '不限', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }
/** An applicant's highest level of education. */
export const educationLabels = { 1: '高中及以下', 2: '大专', 3: '本科', 4: '硕士', 5: '博士' }
/** Education level of a school in a résumé. */
export const schoolLevelLabels = { 1: '高中及以下', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }

/** Returns a company's first photo, or a default picture if the company has no photos. */
export const getCompanyPicture = ({ img }: Pick<Company, 'img'>) =>
  splitCommaSeparatedImages(img)[0] ?? '/static/image/icon/head.png'

/** Returns the benefits of a job, for example "双休" (weekends off). The server separates them with "#". */
export function getJobBenefits({ welfare }: JobPosting) {
  const benefits = toText(welfare).split('#')
  return benefits.map((benefit) => benefit.trim()).filter(Boolean)
}

/** Returns labels for the work experience and education that a job requires. */
export const getJobRequirementLabels = ({ experience, education }: JobPosting) => [
  getCodeLabel(experienceLabels, experience),
  getCodeLabel(requiredEducationLabels, education),
]

/** Formats the monthly salary range of a job, or the one an applicant expects, for example "5000-7000". */
export function formatSalaryRange(
  { salary_one, salary_two }: Pick<JobPosting, 'salary_one' | 'salary_two'>,
  separator = '-',
) {
  const minSalary = toText(salary_one)
  const maxSalary = toText(salary_two)
  return [minSalary, maxSalary].filter(Boolean).join(separator)
}

/**
 * Matches a workplace's address up to the "-" between the street address and details such as the floor. This is the
 * first "-" after a Chinese character. After a digit, the "-" may be part of a house number such as "12-3号".
 */
const streetAddressPattern = /^(.*?\p{Script=Han})-/su

/**
 * Splits the address of a workplace into the street address and details such as the floor: "人民路12-3号-二楼" becomes
 * "人民路12-3号" and "二楼".
 */
export function splitWorkplaceAddress(address: string | undefined) {
  const text = toText(address)
  const streetAddress = streetAddressPattern.exec(text)?.[1] ?? text.split('-')[0]!
  return [streetAddress, text.slice(streetAddress.length + 1)] as const
}

/** Returns the coordinates and the readable address of a workplace: "书院街8号-二楼" becomes "书院街8号二楼". */
export function getWorkplaceLocation({ address, longitude, latitude }: JobPosting) {
  return { longitude, latitude, address: toText(address).replace(streetAddressPattern, '$1') }
}

/** Whether a job posting has expired. The server sends 2 for "yes". */
export const isJobPostingExpired = ({ is_expire }: JobPosting) => isSameNumber(is_expire, 2)
export const hasStoppedRecruiting = ({ state }: JobPosting) => isSameNumber(state, JobPostingState.stopped)

/** Returns a label that says why a job posting is closed, or an empty string if job seekers can still apply. */
export function getClosedJobPostingLabel(posting: JobPosting) {
  if (isJobPostingExpired(posting)) return '已到期'
  if (hasStoppedRecruiting(posting)) return '已停招'
  if (isSameNumber(posting.status, JobPostingStatus.closed)) return '已关闭'
  return ''
}

/** Converts a job type, or a category with all its job types, to a choice for a picker. */
const toJobTypeChoice = ({ id, name = '', children }: JobType): Choice => ({
  text: name,
  value: id,
  children: children ? arrayOrEmpty(children).map(toJobTypeChoice) : undefined,
})

/** Loads the choices for a job type picker, grouped by category. Returns false if the request fails. */
export async function loadJobTypeChoices() {
  const reply = await withErrorToast(api.Recruit.positionList({}))
  if (!reply) return false
  // Leave out empty categories, because they contain nothing to choose.
  const categories = arrayOrEmpty(reply.data)
  const categoriesWithJobTypes = categories.filter(({ children }) => arrayOrEmpty(children).length > 0)
  return categoriesWithJobTypes.map(toJobTypeChoice)
}
