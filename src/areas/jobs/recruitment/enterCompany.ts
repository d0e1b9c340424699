import { api, ask } from '@/api'
import { push, stillHere } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Opens a page for companies that may recruit; one that hasn't said who it is does so first. */
export async function enterCompany(page: PagePath, loading = false) {
  const here = stillHere()
  const unknown = 2
  const agrees = ({ code }: { code: number }) => code === 1 || code === unknown
  const reply = await ask(() => api.Recruit.chargeCompany({}), { loading, agrees })
  if (reply && here()) await push(reply.code === unknown ? 'pages/recruitment/enterprise/companyInfo' : page)
}
