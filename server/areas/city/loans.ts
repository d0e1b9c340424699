import { isMobileNumber } from '../../../src/common/checks.ts'
import { ok, refuse, type Area, type Fields } from '../../area.ts'
import { table } from '../../tables.ts'

/** Submitted applications. In reality, the operator calls the applicants back. */
const applications = table('callbacks', (): Fields[] => [])

function saveApplication({ token: _token, ...form }: Fields, phoneNumber: unknown) {
  if (!isMobileNumber(String(phoneNumber))) return refuse('手机号不对')
  applications.push(form)
  return ok(null, '提交成功，我们会给您打电话')
}

/** Applications for loans and for storage space in the warehouse, and applications from service providers. */
export const loanArea: Area = {
  user: {
    apply_loan: (form) => saveApplication(form, form.loan_mobile),
    applyJiangJin: (form) => saveApplication(form, form.businessc),
  },
}
