import { isMobileNumber } from '../../../src/common/checks.ts'
import { ok, refuse, type Area, type Fields } from '../../area.ts'
import { table } from '../../tables.ts'

/** What people have applied for, for the operator to call them back. */
const applications = table('callbacks', (): Fields[] => [])

function receive({ token: _token, ...form }: Fields, phone: unknown) {
  if (!isMobileNumber(String(phone))) return refuse('手机号不对')
  applications.push(form)
  return ok(null, '提交成功，我们会给您打电话')
}

/** Loans, service providers and room in the warehouse. */
export const loanArea: Area = {
  user: {
    apply_loan: (form) => receive(form, form.loan_mobile),
    applyJiangJin: (form) => receive(form, form.businessc),
  },
}
