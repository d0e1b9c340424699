import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showActionSheet } from '@/common/showActionSheet'
import { showConfirm, toast } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { usePagedList } from '@/components/list/usePagedList'
import { asMember, ownMember } from '../members'
import { persist } from '@/runtime/persist'
import type { SquareComment, SquarePost } from './replies'

interface Liked {
  id?: number
  is_thumbs?: Numeric
  thumbs_up_num?: Numeric
}

const liking = new Set<unknown>()
/** Likes a post or a question, or no longer: once at a time, or one of several that are held together. */
export async function like(row: Liked, held: unknown = row.id) {
  if (liking.has(held)) return
  liking.add(held)
  const liked = isSameNumber(row.is_thumbs, 1)
  try {
    if (!(await submit({ call: () => api.love.thumbsUp({ newsId: row.id }) }))) return
    toast(liked ? '取消点赞' : '点赞成功')
    row.is_thumbs = liked ? 2 : 1
    row.thumbs_up_num = Math.max(0, Number(row.thumbs_up_num || 0) + (liked ? -1 : 1))
  } finally {
    liking.delete(held)
  }
}

/** The posts of the square, or only the user's own, with what is said about them. */
export function usePosts(isMy: 1 | 2) {
  const list = usePagedList(
    (page) => asMember(() => api.love.getNewsDynamic({ page, isMy })),
    // What changes about a post moves on the screen at once.
    { pageSize: 10, reloadOnShow: true, getRows: (posts) => posts.map((post) => reactive(post)) },
  )

  async function remove(post: SquarePost) {
    if (!(await showConfirm({ content: '删除动态', confirmText: '删除' }))) return
    if (await submit({ call: () => api.love.delNews({ newsId: post.id }), loading: true, successMessage: '删除成功' }))
      list.remove(post)
  }

  /** What is being written, and about which post or comment. */
  const box = persist(reactive({ shown: false, text: '', newsId: 0, commentId: undefined as number | undefined }))
  function write({ id: newsId = 0 }: SquarePost, comment?: SquareComment) {
    // What was typed waits there, in case the box was closed by mistake or the words didn't arrive.
    if (newsId !== box.newsId || comment?.id !== box.commentId) box.text = ''
    Object.assign(box, { shown: true, newsId, commentId: comment?.id })
  }
  async function send() {
    const { text: content, newsId, commentId } = box
    box.shown = false
    const answer = { newsId, commentId, content }
    const call = () => (commentId ? api.love.upCommentToCom(answer) : api.love.upComment({ newsId, content }))
    if (!(await submit({ call, loading: true, successMessage: '发布成功' }))) return
    box.text = ''
    await list.reload()
  }

  /** One's own comment can be taken back, those of others are answered. */
  async function choose(post: SquarePost, comment: SquareComment) {
    if (!isSameNumber(comment.uid, ownMember.value.id)) return write(post, comment)
    if ((await showActionSheet(['删除'])) === undefined) return
    const call = () => api.love.delComment({ commentId: comment.id })
    if (await submit({ call, loading: true, successMessage: '删除成功' }))
      post.commentList = post.commentList?.filter(({ id }) => id !== comment.id)
  }

  return { list, remove, box, write, send, choose }
}
