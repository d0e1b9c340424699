import type { Numeric } from '@/common/numeric'
import type { Company } from './jobPostings'
import type { Applicant, ResumeEntry } from './resume'

/** A job application in the format that the company receives. */
export interface ReceivedApplication {
  id?: Numeric
  resume?: Applicant | null
  /** The applicant's previous jobs. Some API methods don't return them. */
  experience?: ResumeEntry[] | null
  position_name?: string
  /** One of the `ReadStatus` codes. */
  is_see?: Numeric
  create_time?: string
}

/** A job application in the format that the applicant receives. */
export interface SentApplication {
  /** ID of the job posting. */
  position_id?: Numeric
  /** One of the `ApplicationStatus` codes. */
  status?: Numeric
  /** One of the `ReadStatus` codes. */
  is_see?: Numeric
  create_time?: string
  company?: Pick<Company, 'img' | 'contacts' | 'name'> | null
}

/** Whether the company has read an applicant's résumé. */
export const ReadStatus = { unread: 1, read: 2 } as const

/** Status codes of a job application. */
export const ApplicationStatus = {
  submitted: 1,
  unsuitable: 2,
  invited: 3,
  interviewed: 4,
} as const
type ApplicationStatus = (typeof ApplicationStatus)[keyof typeof ApplicationStatus]

/** Status labels for the applicant, keyed by `ApplicationStatus`. */
export const applicationStatusLabels = { 1: '已投递', 2: '已拒绝', 3: '待面试', 4: '已完成' }
/** CSS classes for the status labels. */
export const applicationStatusClasses: Record<Numeric, string> = { 1: 'off', 2: 'bad', 3: 'wait', 4: 'ok' }

/** The decisions that a company can make about a job application, keyed by the resulting `ApplicationStatus`. */
export const companyDecisions = {
  [ApplicationStatus.unsuitable]: { text: '不合适', successMessage: '设置为不合适', color: 'dark' },
  [ApplicationStatus.invited]: { text: '合适', successMessage: '设置为合适', color: undefined },
  [ApplicationStatus.interviewed]: { text: '完成', successMessage: '完成', color: undefined },
} as const
export type CompanyDecision = keyof typeof companyDecisions

interface ReceivedApplicationList {
  /** The list shows only job applications with this status. */
  status: ApplicationStatus
  /** Buttons that appear when the recruiter swipes a row. The first one is on the left. */
  decisions: readonly CompanyDecision[]
  /** Query parameter for the résumé page. 2 disables the page's button for inviting the applicant to an interview. */
  isAppropriate?: 1 | 2
}

export type ReceivedApplicationListName =
  | 'notifications'
  | 'submitted'
  | 'unsuitable'
  | 'upcomingInterviews'
  | 'pastInterviews'

const { submitted, unsuitable, invited, interviewed } = ApplicationStatus

/** The lists of job applications that a company has received, keyed by name. */
export const receivedApplicationLists: Record<ReceivedApplicationListName, ReceivedApplicationList> = {
  notifications: { status: submitted, decisions: [invited, unsuitable], isAppropriate: 1 },
  submitted: { status: submitted, decisions: [unsuitable, invited] },
  unsuitable: { status: unsuitable, decisions: [unsuitable, invited] },
  upcomingInterviews: { status: invited, decisions: [unsuitable, interviewed], isAppropriate: 2 },
  pastInterviews: { status: interviewed, decisions: [], isAppropriate: 2 },
}
