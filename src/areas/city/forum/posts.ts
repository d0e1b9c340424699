import { arrayOrEmpty, toText } from '@/common/coerce'
import { formatTimeAgo } from '@/common/time'
import type { ForumPost } from './replies'

/** Who wrote a post. The list of a class leaves out whoever has no name. */
export function authorOf(post: ForumPost) {
  const { user_nickname, wx_name, mobile } = post.user ?? post
  return [user_nickname, wx_name, mobile].map(toText).find(Boolean) ?? (post.user ? '' : 'Lumaro')
}

export const timeOf = ({ add_time, create_time }: ForumPost) => toText(create_time) || formatTimeAgo(add_time)

export const picturesOf = ({ img }: ForumPost) =>
  arrayOrEmpty<string>(Array.isArray(img) ? img : toText(img).split(','))

export const readersOf = ({ views }: ForumPost) => Number(views) || 0

/** What stands below a post in a list. */
export function factsOf(post: ForumPost) {
  const read = post.user && picturesOf(post).length === 1 ? '人阅读' : '阅读'
  return [authorOf(post), `${readersOf(post)}${read}`, timeOf(post)].filter(Boolean).join(' ')
}
