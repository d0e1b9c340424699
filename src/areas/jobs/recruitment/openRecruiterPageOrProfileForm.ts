import { api, withErrorToast } from '@/api'
import { mayReplyBeStale, waitUntilServerIsUpToDate } from '@/api/staleData'
import { push, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { missingCompanyProfileCode } from './recruitmentCodes'

/** Asks the server whether the user's company profile is missing, under review or approved. */
async function checkCompanyProfile() {
  const requestTime = performance.now()
  // Despite its name, `chargeCompany` only checks the company profile.
  const reply = await api.Recruit.chargeCompany({})
  const mayHaveJustSubmitted = reply.code === missingCompanyProfileCode && mayReplyBeStale(requestTime)
  if (!mayHaveJustSubmitted) return reply
  await waitUntilServerIsUpToDate()
  return api.Recruit.chargeCompany({})
}

/**
 * Opens a page that only recruiters with an approved company profile can use. If the user hasn't submitted a profile
 * yet, opens the profile form instead.
 */
export async function openRecruiterPageOrProfileForm(page: PagePath, { loading = false } = {}) {
  const isStillHere = createPageCheck()
  const reply = await withErrorToast(checkCompanyProfile, {
    loading,
    isSuccess: ({ code }) => code === 1 || code === missingCompanyProfileCode,
  })
  if (!reply || !isStillHere()) return
  const needsProfile = reply.code === missingCompanyProfileCode
  await push(needsProfile ? 'pages/recruitment/enterprise/companyInfo' : page)
}
