import type { Numeric } from '@/common/numeric'
import type { Company } from './jobPostings'
import type { Applicant, ResumeEntry } from './resume'

/** A job application, as the company sees it. */
export interface ReceivedApplication {
  id?: Numeric
  resume?: Applicant | null
  /** The applicant's previous jobs. Only some lists contain them. */
  experience?: ResumeEntry[] | null
  position_name?: string
  /** 1 as long as the company hasn't read the résumé, then 2. */
  is_see?: Numeric
  create_time?: string
}

/** A job application, as the applicant sees it. */
export interface SentApplication {
  /** ID of the job posting. */
  position_id?: Numeric
  /** One of the `ApplicationStatus` codes. */
  status?: Numeric
  /** 1 as long as the company hasn't read the résumé, then 2. */
  is_see?: Numeric
  create_time?: string
  company?: Pick<Company, 'img' | 'contacts' | 'name'> | null
}

/** Status codes of a job application. */
export const ApplicationStatus = {
  submitted: 1,
  unsuitable: 2,
  invited: 3,
  interviewed: 4,
} as const
type ApplicationStatus = (typeof ApplicationStatus)[keyof typeof ApplicationStatus]

/** Labels that tell the applicant the status of a job application. */
export const applicationStatusLabels = { 1: '已投递', 2: '已拒绝', 3: '待面试', 4: '已完成' }
export const applicationStatusClasses: Record<Numeric, string> = { 1: 'off', 2: 'bad', 3: 'wait', 4: 'ok' }

/** What a company can decide about a job application. The keys are the resulting status codes. */
export const companyDecisions = {
  [ApplicationStatus.unsuitable]: { text: '不合适', successMessage: '设置为不合适', color: 'dark' },
  [ApplicationStatus.invited]: { text: '合适', successMessage: '设置为合适', color: undefined },
  [ApplicationStatus.interviewed]: { text: '完成', successMessage: '完成', color: undefined },
} as const
export type CompanyDecision = keyof typeof companyDecisions

interface ReceivedApplicationList {
  /** Show the job applications with this status. */
  status: ApplicationStatus
  /** Decisions that the company can make after swiping a row, from left to right. */
  decisions: readonly CompanyDecision[]
  /** Query value for the résumé page. With 2, the company can't invite the applicant to an interview there. */
  isAppropriate?: 1 | 2
}

export type ReceivedApplicationListName =
  | 'notifications'
  | 'submitted'
  | 'unsuitable'
  | 'upcomingInterviews'
  | 'pastInterviews'

const { submitted, unsuitable, invited, interviewed } = ApplicationStatus

/** The lists that show a company the job applications it has received. */
export const receivedApplicationLists: Record<ReceivedApplicationListName, ReceivedApplicationList> = {
  notifications: { status: submitted, decisions: [invited, unsuitable], isAppropriate: 1 },
  submitted: { status: submitted, decisions: [unsuitable, invited] },
  unsuitable: { status: unsuitable, decisions: [unsuitable, invited] },
  upcomingInterviews: { status: invited, decisions: [unsuitable, interviewed], isAppropriate: 2 },
  pastInterviews: { status: interviewed, decisions: [], isAppropriate: 2 },
}
