import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import type { SeenMember } from '../replies'

interface Change {
  done: string
  /** What the other one's record says from then on. */
  flags: Pick<SeenMember, 'is_follow' | 'is_dark'>
}
const changes = {
  follow: { status: 1, done: '关注成功', flags: { is_follow: 1 } },
  unfollow: { status: 2, done: '取消关注', flags: { is_follow: 0 } },
  shutOut: { status: 3, done: '拉黑成功', flags: { is_dark: 1 } },
  letIn: { status: 4, done: '取消拉黑', flags: { is_dark: 0 } },
} satisfies Record<string, Change & { status: number }>

/** Whom a change is about that was just made, or is under way. */
const pending = new Set<string>()

/** Changes how the user stands to another member, and gives back what is new in that one's record if it worked. */
export async function relate(usered_id: Numeric | undefined, to: keyof typeof changes, said?: string) {
  const { status, done, flags }: Change & { status: number } = changes[to]
  const call = () => api.love.loveUserrelation({ usered_id, status })
  const other = String(usered_id)
  if (pending.has(other)) return undefined
  pending.add(other)
  try {
    return (await submit({ call, successMessage: said ?? done })) && flags
  } finally {
    // What undoes it stands in the same place, and isn't meant by the second of two quick taps.
    setTimeout(() => pending.delete(other), 500)
  }
}
