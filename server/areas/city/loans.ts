import { isMobileNumber } from '../../../src/common/checks.ts'
import { ok, refuse, type Area, type Fields } from '../../area.ts'
import { notifyUser, systemNotice } from '../../data/notices.ts'
import { table } from '../../tables.ts'

/** Submitted applications. The operator would call these applicants back. */
const applications = table('callbacks', (): Fields[] => [])

/** Saves the fields of an application except the login token. Rejects applications with an invalid phone number. */
function validateAndSaveApplication({ token: _token, ...form }: Fields, phoneNumber: unknown) {
  if (!isMobileNumber(String(phoneNumber))) return refuse('手机号不对')
  applications.push(form)
  return ok(null, '提交成功，我们会给您打电话')
}

/** Receives companies' applications for loans and warehouse space, and applications from service providers. */
export const loanArea: Area = {
  user: {
    apply_loan: (form, { me }) => {
      const reply = validateAndSaveApplication(form, form.loan_mobile)
      // Service providers use the same method, but their applications contain no amount.
      const isLoanApplication = Boolean(form.loan_lines)
      if (reply.code === 1 && isLoanApplication) {
        notifyUser(me?.id, '贷款申请收到了，请完善资料', '/pages/userModule/loans/loansSuc', systemNotice)
      }
      return reply
    },
    applyJiangJin: (form) => validateAndSaveApplication(form, form.businessc),
  },
}
