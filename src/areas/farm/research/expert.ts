import { shallowRef } from 'vue'
import { $navTo } from '@/actions/navigate'
import { submit } from '@/actions/submit'
import { discardIfUserChanged } from '@/actions/user'
import { api, withErrorToast } from '@/api'
import { showConfirm, toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { onShow, createPageCheck } from '@/runtime'
import type { OwnExpert } from './replies'

export const judged = { waiting: 0, approved: 1, refused: 2 } as const

/** The phone remembers how the registration stands. */
function keep(own: OwnExpert | null) {
  if (own) storage.set('teamstatus', Number(own.status))
  else storage.remove('teamstatus')
}

/** The user's own registration as an expert, asked for at each show. Only who is approved takes demands. */
export function useOwnExpert() {
  const expert = shallowRef<OwnExpert>()
  onShow(async () => {
    const reply = await discardIfUserChanged(api.ranking.teamStatus({}))
    if (reply?.code !== 1) return
    expert.value = reply.data ?? undefined
    keep(reply.data)
  })
  return expert
}

const register = () => $navTo('/pages/ranking/expertForm', 1)

/** Leads to the registration, unless one is under way. */
export async function registerAnew(expert: OwnExpert | undefined) {
  const status = expert && Number(expert.status)
  if (status === judged.waiting) return toast('正在审核中..')
  const why = { title: '审核不通过', content: `不通过原因：${toText(expert?.message_no)}`, confirmText: '重新注册' }
  if (status !== judged.refused || (await showConfirm(why))) register()
}

/** Gives back nothing where the server doesn't say. A new phone doesn't know it yet, nor one that got no answer. */
async function isApproved() {
  const approved = () => storage.get('teamstatus') === judged.approved
  if (approved()) return true
  const reply = await withErrorToast(() => api.ranking.teamStatus({}), { loading: true })
  if (!reply) return undefined
  keep(reply.data)
  return approved()
}

/** The user offers to solve what a firm has asked for. `next` follows once he has read the answer. */
export async function takeDemand(id: Numeric | undefined, next: () => unknown) {
  const isStillHere = createPageCheck()
  const approved = await isApproved()
  if (approved === undefined || !isStillHere()) return
  if (!approved) {
    if (await showConfirm({ content: '请先去专家注册', confirmText: '去注册' })) register()
    return
  }
  const question = {
    title: '确认揭榜?',
    content: '合作各方达成一致后，在肉牛产业问题征集函栏显示',
    confirmText: '揭榜',
  }
  if (!(await showConfirm(question))) return
  const lost = '可能已经揭榜了，先看看榜单'
  const reply = await submit({
    call: () => api.ranking.jiedan({ id }),
    noResponseMessage: lost,
    statusPage: 'pages/ranking/demandlist',
  })
  if (reply && isStillHere() && (await showConfirm({ content: toText(reply.msg), cancelText: false }))) await next()
}
