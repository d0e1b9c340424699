import { arrayOrEmpty, toText } from '@/common/coerce'
import { maskPhone } from '@/common/masks'
import { formatTimeAgo } from '@/common/time'
import type { ForumPost } from './replies'

/** Returns whether a post was loaded for a category's list of posts. Only posts in such lists have a `user` field. */
const isFromCategoryPostList = ({ user }: ForumPost) => Boolean(user)

/**
 * Returns the author's nickname, WeChat name or masked phone number. If the author has none of these, returns the
 * operator's name, or an empty string in a category's list of posts.
 */
export function getAuthorName(post: ForumPost) {
  const { user_nickname, wx_name, mobile } = post.user ?? post
  const name = toText(user_nickname) || toText(wx_name) || maskPhone(toText(mobile))
  if (name) return name
  return isFromCategoryPostList(post) ? '' : 'Lumaro'
}

/** Returns the text of an HTML article without its tags. Each paragraph starts on a new line. */
export function removeHtmlTags(html: string) {
  const paragraphEnds = /<br\b[^>]*>|<\/(?:p|div|li|h[1-6])>/gi
  const { body } = new DOMParser().parseFromString(html.replace(paragraphEnds, '$&\n'), 'text/html')
  return toText(body.textContent).trim()
}

/** Formats a post's publication time. Posts in the village forum already contain the formatted time. */
export const formatPostTime = ({ add_time, create_time }: ForumPost) => toText(create_time) || formatTimeAgo(add_time)

/** Returns the paths of a post's pictures. The server sends them as an array or as a comma-separated string. */
export function getPostPicturePaths({ img }: ForumPost) {
  const paths = Array.isArray(img) ? img : toText(img).split(',')
  // `arrayOrEmpty` also removes empty paths.
  return arrayOrEmpty<string>(paths)
}

export const getPostViewCount = ({ views }: ForumPost) => Number(views) || 0

/** Returns the line below a post's title: the author's name, the number of views and the publication time. */
export function formatPostByline(post: ForumPost) {
  const hasSinglePicture = getPostPicturePaths(post).length === 1
  // In a category's list of posts, posts with a single picture have a longer label after the number of views.
  const viewsLabel = isFromCategoryPostList(post) && hasSinglePicture ? '人阅读' : '阅读'
  const views = `${getPostViewCount(post)}${viewsLabel}`
  return [getAuthorName(post), views, formatPostTime(post)].filter(Boolean).join(' ')
}
