import { api, withErrorToast } from '@/api'
import { push, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Opens a page for companies that may recruit; one that hasn't said who it is does so first. */
export async function enterCompany(page: PagePath, loading = false) {
  const isStillHere = createPageCheck()
  const unknown = 2
  const agrees = ({ code }: { code: number }) => code === 1 || code === unknown
  const reply = await withErrorToast(() => api.Recruit.chargeCompany({}), { loading, isSuccess: agrees })
  if (reply && isStillHere()) await push(reply.code === unknown ? 'pages/recruitment/enterprise/companyInfo' : page)
}
