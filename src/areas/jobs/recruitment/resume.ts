import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { JobType } from './jobPostings'

/** Personal details of somebody who is looking for work, and the kind of job they are looking for. */
export interface Applicant {
  img?: string | null
  name?: string
  age?: Numeric
  sex?: Numeric
  education?: Numeric
  /** Years of work experience. Applicants enter them as free text, for example "9.5" or "应届" (recent graduate). */
  working_time?: Numeric
  address?: string
  phone?: Numeric
  email?: string
  /** City in which the applicant would like to work. */
  city?: string
  /** Industry in which the applicant would like to work. */
  industry?: string | null
  /** Type of job that the applicant is looking for. */
  position?: Pick<JobType, 'id' | 'name'> | null
  /** Empty if the applicant hasn't specified a salary. */
  salary?: Numeric | null
  /** Lower limit of the expected monthly salary in yuan. */
  salary_one?: Numeric | null
  /** Upper limit of the expected monthly salary in yuan. */
  salary_two?: Numeric | null
}

/** An entry of a résumé, such as a previous job or a certificate. Each kind of entry uses some of the fields. */
export interface ResumeEntry {
  id?: Numeric
  name?: string
  company_name?: string
  position?: string
  /** First month, for example "2026-03". */
  start_time?: string
  /** Last month, for example "2026-03". */
  end_time?: string
  industry?: string
  salary?: Numeric
  education?: Numeric
  major?: string
  content?: string
  /** When the applicant received a certificate, as free text. */
  time?: string
}

/** Names of the lists in a résumé. Each section of the résumé has a list of entries. */
export type ResumeListName =
  | 'workExperience'
  | 'educationExperience'
  | 'projectExperience'
  | 'trainExperience'
  | 'certificate'
export type ResumeLists = { [ListName in ResumeListName]?: ResumeEntry[] | null }

/** A résumé, as its owner sees it. */
export type OwnResume = Applicant & ResumeLists
/** A résumé, as a company sees it. */
export interface ReceivedResume extends ResumeLists {
  personalInformation?: Applicant | null
}

/**
 * Formats an applicant's years of work experience, for example "9.5年". Text that doesn't end with a number is returned
 * unchanged.
 */
export function formatWorkExperience({ working_time }: Applicant, { wholeYears = false } = {}) {
  const experience = toText(working_time).trim()
  const endsWithNumber = /\d$/.test(experience)
  if (!endsWithNumber) return experience
  const years = wholeYears ? Number.parseInt(experience, 10) : experience
  return `${years}年`
}
