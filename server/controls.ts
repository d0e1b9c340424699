import { ok, refuse, type Context, type Fields, type Reply } from './area.ts'
import { approveProvider } from './areas/backOffice/cooperation.ts'
import { decideMember } from './areas/dating/members.ts'
import { decideRepairer } from './areas/doors/repair.ts'
import { decideRegistration, decideTalentApplication } from './areas/jobs/talent.ts'
import { decideCompany } from './areas/jobs/recruitment.ts'
import { decideDriver } from './areas/freight/people.ts'
import { decide } from './areas/backOffice/application.ts'
import { cancelCardLossReport } from './areas/school/card.ts'
import { decideSchoolApplication } from './areas/school/enrolment.ts'
import { resetTables } from './tables.ts'
import { completeExternalPayment, getExternalPaymentAmount } from './pay.ts'
import { endSessions } from './sessions.ts'
import { findLastSms, sentSms } from './sms.ts'
import { receivedRequests, resetFaults, setFault, type Fault } from './faults.ts'

/** What no real server has: the other side of phones and payment apps, and the switches for tests. */
export const controlHandlers: Record<string, (fields: Fields, context: Context) => Reply> = {
  '/standin/price': (fields, { me }) => getExternalPaymentAmount(fields, me),
  '/standin/pay': (fields, { me }) => completeExternalPayment(fields, me),
  /** The last code sent to a phone. */
  '/standin/sms': ({ mobile }) => {
    const sms = mobile ? findLastSms(mobile) : sentSms.at(-1)
    return sms ? ok(sms) : refuse('没有发过短信')
  },
  /** The operator approves (`status` 2) or refuses (3) somebody's application to become a merchant. */
  '/standin/application': decide,
  /** The same for somebody who wants to drive freight; `id` is his own. */
  '/standin/driver': decideDriver,
  /** And for a firm that wants to repair doors: 1 approves, 2 refuses. */
  '/standin/repairer': decideRepairer,
  /** And for the profile of somebody who looks for a partner; `id` is the member's, 1 approves, 2 refuses. */
  '/standin/member': decideMember,
  /** The talent bureau approves (2) or refuses (3) who wants an account, and an application, stage by stage. */
  '/standin/talentRegistration': decideRegistration,
  '/standin/talentApplication': decideTalentApplication,
  /** The operator takes somebody on as a service provider. */
  '/standin/provider': approveProvider,
  /** The operator approves (2) or refuses (3) what a company that recruits says of itself. */
  '/standin/company': decideCompany,
  /** The school district approves (2) or refuses (1) a child's application; `id` is the parent's. */
  '/standin/enrolment': decideSchoolApplication,
  /** A pupil's card that was reported lost is good again. */
  '/standin/card': cancelCardLossReport,
  /** Ends a person's sign-ins, as their expiry does. */
  '/standin/signout': ({ id }) => {
    endSessions(Number(id))
    return ok()
  },
  '/standin/switch': (fields) => {
    if (!fields.path) return refuse('path?')
    setFault(fields as Fault)
    return ok()
  },
  '/standin/log': () => ok(receivedRequests),
  '/standin/reset': () => {
    resetTables()
    resetFaults()
    return ok()
  },
}
