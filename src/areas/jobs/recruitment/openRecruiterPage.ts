import { api, withErrorToast } from '@/api'
import { push, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Opens a page for recruiters. If the user hasn't submitted a company profile yet, the form for it opens instead. */
export async function openRecruiterPage(page: PagePath, { loading = false } = {}) {
  const isStillHere = createPageCheck()
  const missingProfileCode = 2
  const isSuccess = ({ code }: { code: number }) => code === 1 || code === missingProfileCode
  const reply = await withErrorToast(() => api.Recruit.chargeCompany({}), { loading, isSuccess })
  if (!reply || !isStillHere()) return
  await push(reply.code === missingProfileCode ? 'pages/recruitment/enterprise/companyInfo' : page)
}
