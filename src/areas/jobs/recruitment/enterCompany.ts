import { api, ask } from '@/api'
import { push, stillHere } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** Opens a page for companies that may recruit; one that hasn't said who it is does so first. */
export async function enterCompany(page: PagePath, loading = false) {
  const here = stillHere()
  async function call() {
    const reply = await api.Recruit.chargeCompany({})
    const unknown = reply.code === 2
    return { ...reply, code: unknown ? 1 : reply.code, data: { unknown } }
  }
  const reply = await ask(call, { loading })
  if (reply && here()) await push(reply.data.unknown ? 'pages/recruitment/enterprise/companyInfo' : page)
}
