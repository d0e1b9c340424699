import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** A post or a question. */
interface LikeableItem {
  id?: number
  /** 1 if the signed-in member likes the item, 2 if not. */
  is_thumbs?: Numeric
  thumbs_up_num?: Numeric
}

/** Lock keys of the pending requests that add or remove a like. */
const pendingLikes = new Set<unknown>()

/**
 * Likes a post or question, or removes the user's like. Does nothing while an earlier like of the same item is pending.
 * Pass a shared `lockKey` to allow only one pending like for a whole list.
 */
export async function toggleLike(item: LikeableItem, lockKey: unknown = item.id) {
  if (pendingLikes.has(lockKey)) return
  pendingLikes.add(lockKey)
  const wasLiked = isSameNumber(item.is_thumbs, 1)
  try {
    const reply = await submit({ call: () => api.love.thumbsUp({ newsId: item.id }) })
    if (!reply) return
    toast(wasLiked ? '取消点赞' : '点赞成功')
    // 1 means that the user likes the item, 2 that the user doesn't.
    item.is_thumbs = wasLiked ? 2 : 1
    const likeCount = Number(item.thumbs_up_num || 0) + (wasLiked ? -1 : 1)
    item.thumbs_up_num = Math.max(0, likeCount)
  } finally {
    pendingLikes.delete(lockKey)
  }
}
