import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { JobType } from './jobPostings'

/** A job seeker's personal details and job preferences. */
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
  /** Preferred city for the new job. */
  city?: string
  /** Preferred industry for the new job. */
  industry?: string | null
  /** Preferred type of job. */
  position?: Pick<JobType, 'id' | 'name'> | null
  /** Empty if the applicant hasn't specified a salary. */
  salary?: Numeric | null
  /** Lower limit of the expected monthly salary in yuan. */
  salary_one?: Numeric | null
  /** Upper limit of the expected monthly salary in yuan. */
  salary_two?: Numeric | null
}

/** A résumé entry, such as a previous job or a certificate. Each kind of entry uses only some of the fields. */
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
  /** Date of a certificate, as free text. */
  time?: string
}

/** Names of the lists in a résumé, one for each section. */
export type ResumeListName =
  | 'workExperience'
  | 'educationExperience'
  | 'projectExperience'
  | 'trainExperience'
  | 'certificate'
export type ResumeLists = { [ListName in ResumeListName]?: ResumeEntry[] | null }

/** A résumé in the format that its owner receives. */
export type OwnResume = Applicant & ResumeLists
/** A résumé in the format that a company receives. */
export interface ReceivedResume extends ResumeLists {
  personalInformation?: Applicant | null
}

/** Formats an applicant's years of work experience: "9.5" becomes "9.5年", but "应届" (recent graduate) stays as it is. */
export function formatWorkExperience({ working_time }: Applicant, { wholeYears = false } = {}) {
  const experience = toText(working_time).trim()
  const endsWithNumber = /\d$/.test(experience)
  if (!endsWithNumber) return experience
  const years = wholeYears ? Number.parseInt(experience, 10) : experience
  return `${years}年`
}
