import { requireLogin } from '@/actions/requireLogin'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import type { DatingMember } from '@/records/dating'
import { push } from '@/runtime'
import { memberKnown, ownMember } from './members'

interface State {
  /** How his profile is judged, in his own centre, and why he may not post. */
  words: string
  /** Why he may not look at other members. */
  closed?: string
}

const approved = 1
const states: Record<Numeric, State> = {
  0: { words: '未认证,请先实名认证', closed: '你还没认证' },
  2: { words: '审核不通过', closed: '你未通过审核' },
  3: { words: '审核中', closed: '审核中' },
  9: { words: '被禁用' },
}

export const stateWords = (status: Numeric | undefined) => states[status ?? '']?.words ?? ''

/** Whether a member may look at others, and what he is told if not. Who is disabled for good is told nothing. */
export function mayLook({ status, user_status }: DatingMember): true | string {
  if (Number(status) !== approved) return states[status ?? '']?.closed ?? ''
  return Number(user_status) === 0 || '你已被禁用,联系客服了解详情'
}

/** Whether he may write on the square; somebody disabled for a while still may. */
export const mayPost = ({ status }: DatingMember): true | string => Number(status) === approved || stateWords(status)

async function pass(gate: (member: DatingMember) => true | string, enter: () => unknown) {
  if (!(await requireLogin())) return undefined
  await memberKnown()
  const answer = gate(ownMember.value)
  return answer === true ? enter() : toast(answer)
}

/** Opens a member's page, if the signed-in one may look at others. */
export const openMember = (id: Numeric | undefined) =>
  pass(mayLook, () => push('pages/userModule/dating/my/myInfo', { id }))

export const openPostForm = () => pass(mayPost, () => push('pages/userModule/dating/dynamic/release'))
