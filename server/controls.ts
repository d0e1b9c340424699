import { ok, refuse, type Context, type Fields, type Reply } from './area.ts'
import { decideMerchantApplication } from './areas/backOffice/application.ts'
import { approveServiceProvider } from './areas/backOffice/cooperation.ts'
import { approveOrRejectDatingProfile } from './areas/dating/members.ts'
import { decideRepairCompanyApplication } from './areas/doors/repair.ts'
import { decideDriverApplication } from './areas/freight/people.ts'
import { decideCompanyProfile } from './areas/jobs/recruitment.ts'
import { decideTalentRegistration, decideTalentApplication } from './areas/jobs/talent.ts'
import { cancelCardLossReport } from './areas/school/card.ts'
import { decideSchoolApplication } from './areas/school/enrolment.ts'
import { receivedRequests, resetFaultsAndRequests, setFault, type Fault } from './faults.ts'
import { completeExternalPayment, getExternalPaymentAmount } from './pay.ts'
import { endSessions } from './sessions.ts'
import { findLastSms, sentSms } from './sms.ts'
import { resetTables } from './tables.ts'

/**
 * Handlers that only the local server has, keyed by URL path. They mock payment apps and the operator's decisions, and
 * let tests control the server.
 */
export const controlHandlers: Record<string, (fields: Fields, context: Context) => Reply> = {
  /** Returns the amount that the mock payment app shows before the user pays. */
  '/standin/price': (fields, { me }) => getExternalPaymentAmount(fields, me),
  /** Completes a payment in the mock payment app. */
  '/standin/pay': (fields, { me }) => completeExternalPayment(fields, me),
  /** Returns the last text message sent to `mobile`, or to any phone if `mobile` is missing. */
  '/standin/sms': ({ mobile }) => {
    const sms = mobile ? findLastSms(mobile) : sentSms.at(-1)
    return sms ? ok(sms) : refuse('没有发过短信')
  },
  /** Approves (`status` 2) or rejects (3) a merchant application. */
  '/standin/application': decideMerchantApplication,
  /** Approves (`status` 2) or rejects (3) a freight driver's application. `id` is the applicant's user ID. */
  '/standin/driver': decideDriverApplication,
  /** Approves (`status` 1) or rejects (2) the application of a door repair company. */
  '/standin/repairer': decideRepairCompanyApplication,
  /** Approves (`status` 1) or rejects (2) a dating profile. `id` is the dating member's ID, not the user's. */
  '/standin/member': approveOrRejectDatingProfile,
  /** Approves (`status` 2) or rejects (3) a new account for the talent portal. */
  '/standin/talentRegistration': decideTalentRegistration,
  /** Approves (`status` 2) or rejects (3) the current stage of an application in the talent portal. */
  '/standin/talentApplication': decideTalentApplication,
  /** Approves the application of a service provider. */
  '/standin/provider': approveServiceProvider,
  /** Approves (`status` 2) or rejects (3) the company profile of a recruiter. */
  '/standin/company': decideCompanyProfile,
  /** Approves (`status` 2) or rejects (1) a school application. `id` is the parent's user ID. */
  '/standin/enrolment': decideSchoolApplication,
  /** Cancels the loss report of a campus card. */
  '/standin/card': cancelCardLossReport,
  /** Ends all sessions of a user, as if they had expired. */
  '/standin/signout': ({ id }) => {
    endSessions(Number(id))
    return ok()
  },
  /** Makes future requests to `path` fail, arrive late or return corrupted data. */
  '/standin/switch': (fields) => {
    if (!fields.path) return refuse('path?')
    setFault(fields as Fault)
    return ok()
  },
  /** Returns the latest requests to the API, with the most recent one last. */
  '/standin/log': () => ok(receivedRequests),
  /** Restores the sample data and removes all faults. */
  '/standin/reset': () => {
    resetTables()
    resetFaultsAndRequests()
    return ok()
  },
}
