import { api, withErrorToast } from '@/api'
import { push, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { missingCompanyProfileCode } from './recruitmentCodes'

/**
 * Opens a page that only recruiters with an approved company profile can use. If the user hasn't submitted a profile
 * yet, opens the profile form instead.
 */
export async function openRecruiterPageOrProfileForm(page: PagePath, { loading = false } = {}) {
  const isStillHere = createPageCheck()
  // Despite its name, `chargeCompany` only checks the company profile.
  const reply = await withErrorToast(() => api.Recruit.chargeCompany({}), {
    loading,
    isSuccess: ({ code }) => code === 1 || code === missingCompanyProfileCode,
  })
  if (!reply || !isStillHere()) return
  const needsProfile = reply.code === missingCompanyProfileCode
  await push(needsProfile ? 'pages/recruitment/enterprise/companyInfo' : page)
}
