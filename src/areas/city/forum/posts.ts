import { arrayOrEmpty, toText } from '@/common/coerce'
import { formatTimeAgo } from '@/common/time'
import type { ForumPost } from './replies'

/**
 * Returns the author's nickname, WeChat name or phone number. If all three are missing, returns an empty string for
 * posts in the list of a category, and the operator's name for all other posts.
 */
export function getAuthorName(post: ForumPost) {
  const { user_nickname, wx_name, mobile } = post.user ?? post
  const name = [user_nickname, wx_name, mobile].map(toText).find(Boolean)
  if (name) return name
  const isFromCategoryList = Boolean(post.user)
  return isFromCategoryList ? '' : 'Lumaro'
}

export const formatPostTime = ({ add_time, create_time }: ForumPost) => toText(create_time) || formatTimeAgo(add_time)

export function getPostPicturePaths({ img }: ForumPost) {
  const paths = Array.isArray(img) ? img : toText(img).split(',')
  return arrayOrEmpty<string>(paths)
}

export const getPostViewCount = ({ views }: ForumPost) => Number(views) || 0

/** Returns the line below a post in a list: the author's name, the number of views and the publication time. */
export function formatPostInfo(post: ForumPost) {
  const isFromCategoryList = Boolean(post.user)
  // In the list of a category, posts with a single picture have a longer label after the number of views.
  const hasLongLabel = isFromCategoryList && getPostPicturePaths(post).length === 1
  const viewsLabel = hasLongLabel ? '人阅读' : '阅读'
  const views = `${getPostViewCount(post)}${viewsLabel}`
  return [getAuthorName(post), views, formatPostTime(post)].filter(Boolean).join(' ')
}
