import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { isSameNumber } from '@/common/numeric'
import { showActionSheet } from '@/common/showActionSheet'
import { usePagedList } from '@/components/list/usePagedList'
import { persist } from '@/runtime/persist'
import { ownProfile, requestAsMember } from '../ownProfile'
import type { SquareComment, SquarePost } from './replies'

/** Loads the posts on the square. Also returns functions for deleting posts, and for writing or deleting comments. */
export function useSquarePosts(onlyOwn: boolean) {
  const list = usePagedList(
    (page) => requestAsMember(() => api.love.getNewsDynamic({ page, isMy: onlyOwn ? 1 : 2 })),
    // Make each post reactive, so that a new like or a deleted comment shows up immediately.
    { pageSize: 10, reloadOnShow: true, getRows: (posts) => posts.map((post) => reactive(post)) },
  )

  async function deletePost(post: SquarePost) {
    const isConfirmed = await showConfirm({ content: '删除动态', confirmText: '删除' })
    if (!isConfirmed) return
    const call = () => api.love.delNews({ newsId: post.id })
    const reply = await submit({ call, loading: true, successMessage: '删除成功' })
    if (reply) list.remove(post)
  }

  /** The comment that the user is writing. If it replies to another comment, `commentId` is the other comment's ID. */
  const commentForm = persist(
    reactive({ isOpen: false, text: '', newsId: 0, commentId: undefined as number | undefined }),
  )

  function openCommentForm({ id: newsId = 0 }: SquarePost, comment?: SquareComment) {
    const isSameTarget = newsId === commentForm.newsId && comment?.id === commentForm.commentId
    // Keep the text if the user reopens the form for the same post or comment, for example after sending has failed.
    if (!isSameTarget) commentForm.text = ''
    Object.assign(commentForm, { isOpen: true, newsId, commentId: comment?.id })
  }

  async function sendComment() {
    const { text: content, newsId, commentId } = commentForm
    commentForm.isOpen = false
    const call = () =>
      commentId ? api.love.upCommentToCom({ newsId, commentId, content }) : api.love.upComment({ newsId, content })
    const reply = await submit({ call, loading: true, successMessage: '发布成功' })
    if (!reply) return
    commentForm.text = ''
    await list.reload()
  }

  /** Offers to delete the user's own comment, or opens the form for a reply to another member's comment. */
  async function deleteOrReplyToComment(post: SquarePost, comment: SquareComment) {
    const isOwnComment = isSameNumber(comment.uid, ownProfile.value.id)
    if (!isOwnComment) return openCommentForm(post, comment)
    const chosenAction = await showActionSheet(['删除'])
    if (chosenAction === undefined) return
    const call = () => api.love.delComment({ commentId: comment.id })
    const reply = await submit({ call, loading: true, successMessage: '删除成功' })
    if (reply) post.commentList = post.commentList?.filter(({ id }) => id !== comment.id)
  }

  return { list, deletePost, commentForm, openCommentForm, sendComment, deleteOrReplyToComment }
}
