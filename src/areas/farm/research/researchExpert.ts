import { $navTo } from '@/actions/navigate'
import { submit } from '@/actions/submit'
import { discardIfUserChanged } from '@/actions/user'
import { api, withErrorToast } from '@/api'
import { toText } from '@/common/coerce'
import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import type { ExpertRegistration } from './replies'

export const RegistrationStatus = { underReview: 0, approved: 1, rejected: 2 } as const

/** Stores the status of the user's expert registration. The API and the storage key say "team" instead of "expert". */
function saveExpertStatus(registration: ExpertRegistration | null) {
  if (registration) storage.set('teamstatus', Number(registration.status))
  else storage.remove('teamstatus')
}

/** Loads the user's registration as an expert each time the page is shown, and saves its status on the phone. */
export function useExpertRegistration() {
  async function loadRegistration() {
    const request = api.ranking.teamStatus({})
    const reply = await discardIfUserChanged(request)
    if (reply?.code === 1) saveExpertStatus(reply.data)
    return request
  }
  return useAsyncData(loadRegistration, { reloadOnShow: true, errorMessage: false, optional: true })
}

/** Opens the registration form for experts. Users who aren't logged in have to log in first. */
function openExpertRegistrationForm() {
  const loginNeeded = true
  return $navTo('/pages/ranking/expertForm', loginNeeded)
}

/**
 * Opens the registration form for experts, unless an earlier registration is still under review. After a rejection,
 * shows the reason first and asks whether the user wants to register again.
 */
export async function startExpertRegistration(registration?: ExpertRegistration | null) {
  const status = registration ? Number(registration.status) : undefined
  if (status === RegistrationStatus.underReview) return toast('正在审核中..')
  if (status === RegistrationStatus.rejected) {
    const wantsToRetry = await showConfirm({
      title: '审核不通过',
      content: `不通过原因：${toText(registration?.message_no)}`,
      confirmText: '重新注册',
    })
    if (!wantsToRetry) return
  }
  openExpertRegistrationForm()
}

/** Checks whether the user is an approved expert. Returns "unknown" if the request fails. */
async function checkExpertApproval(): Promise<'approved' | 'notApproved' | 'unknown'> {
  const isSavedStatusApproved = () => storage.get('teamstatus') === RegistrationStatus.approved
  if (isSavedStatusApproved()) return 'approved'
  // The saved status may be missing or outdated, for example if the user has a new phone. Load the current one.
  const reply = await withErrorToast(() => api.ranking.teamStatus({}), { loading: true })
  if (!reply) return 'unknown'
  saveExpertStatus(reply.data)
  return isSavedStatusApproved() ? 'approved' : 'notApproved'
}

/** Asks for confirmation, then assigns a research request to the user, who has to be an approved expert. */
export async function acceptResearchRequest(id: Numeric | undefined, next: () => unknown) {
  const isStillHere = createPageCheck()
  const approval = await checkExpertApproval()
  if (approval === 'unknown' || !isStillHere()) return
  if (approval === 'notApproved') {
    if (await showConfirm({ content: '请先去专家注册', confirmText: '去注册' })) openExpertRegistrationForm()
    return
  }
  const isConfirmed = await showConfirm({
    title: '确认揭榜?',
    content: '合作各方达成一致后，在肉牛产业问题征集函栏显示',
    confirmText: '揭榜',
  })
  if (!isConfirmed) return
  const reply = await submit({
    call: () => api.ranking.jiedan({ id }),
    noResponseMessage: '网络不太好，可能已揭榜，请先查看“完成课题匹配”',
    statusPage: 'pages/ranking/demandlistjie',
  })
  if (!reply || !isStillHere()) return
  if (await showConfirm({ content: toText(reply.msg), cancelText: false })) await next()
}
