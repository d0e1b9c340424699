import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { JobClass } from './recruitment'

/** Who looks for work, and what for. */
export interface Applicant {
  img?: string | null
  name?: string
  age?: Numeric
  sex?: Numeric
  education?: Numeric
  /** Years of work, as he writes it. */
  working_time?: Numeric
  address?: string
  phone?: Numeric
  email?: string
  /** Where he would like to work, as what, and for how much. */
  city?: string
  industry?: string | null
  position?: Pick<JobClass, 'id' | 'name'> | null
  salary?: Numeric | null
  salary_one?: Numeric | null
  salary_two?: Numeric | null
}

/** One entry of a résumé; each kind has some of the fields. Times are months, such as 2026-03. */
export interface ResumeRecord {
  id?: Numeric
  name?: string
  company_name?: string
  position?: string
  start_time?: string
  end_time?: string
  industry?: string
  salary?: Numeric
  education?: Numeric
  major?: string
  content?: string
  /** When a certificate was given, as one likes to write it. */
  time?: string
}

export type ResumeList =
  | 'workExperience'
  | 'educationExperience'
  | 'projectExperience'
  | 'trainExperience'
  | 'certificate'
export type ResumeLists = { [List in ResumeList]?: ResumeRecord[] | null }
export type Resume = Applicant & ResumeLists
export interface ResumeSeen extends ResumeLists {
  personalInformation?: Applicant | null
}

/** Years of work, as they were written or only the whole ones. */
export function yearsOf({ working_time }: Applicant, whole = false) {
  const text = toText(working_time).trim()
  if (!/\d$/.test(text)) return text
  return `${whole ? Number.parseInt(text, 10) : text}年`
}
