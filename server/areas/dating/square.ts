import type { NewsRow, SquarePost } from '../../../src/areas/dating/square/replies.ts'
import { ok, paginate, refuse, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { findDatingMemberById, tied, type Member } from '../../data/loveMembers.ts'
import { loveNews, news, type News } from '../../data/loveNews.ts'
import { asMember } from './members.ts'

const yesNo = (yes: unknown) => (yes ? 1 : 2)
const byId = (id: unknown) => loveNews.find((one) => one.id === Number(id))
const latest = (kind: News['kind']) =>
  loveNews.filter((one) => one.kind === kind).sort((one, other) => other.create_at - one.create_at)

const about = (member: Member | undefined) => ({
  love_name: member?.love_name ?? '已注销',
  love_topimg: member?.love_topimg ?? '',
  love_area: member?.love_area ?? '',
})

const likesOf = ({ likes, likers }: News, me: Member) => ({
  is_thumbs: yesNo(likers.includes(me.id)),
  thumbs_up_num: likes + likers.length,
})

function postRecord(post: News, me: Member): SquarePost {
  const { id, uid, content, create_at, pictures, comments } = post
  const author = findDatingMemberById(uid)
  return {
    id,
    uid,
    content,
    create_at,
    thumb_imgs: pictures,
    ...about(author),
    ...likesOf(post, me),
    love_age: author?.love_age,
    love_study: author?.love_study,
    is_self: yesNo(uid === me.id),
    is_guanzhu: yesNo(tied(me.id, uid, 'follows')),
    commentList: comments.map((comment) => {
      const answered = comments.find((one) => one.id === comment.of)
      return {
        id: comment.id,
        uid: comment.uid,
        content: comment.content,
        love_name: about(findDatingMemberById(comment.uid)).love_name,
        to: answered ? about(findDatingMemberById(answered.uid)).love_name : '',
        toid: answered?.uid,
      }
    }),
  }
}

function row(one: News, me: Member): NewsRow {
  const { id, uid, title, create_at, pictures, options, readers, comments } = one
  return {
    id,
    title,
    create_at,
    thumb: pictures[0] ?? '',
    uid_name: about(findDatingMemberById(uid)).love_name,
    is_self: yesNo(uid === me.id),
    is_vote: yesNo(options.length),
    read_num: readers,
    ...likesOf(one, me),
    comment_num: comments.length,
  }
}

/** For what is done about one post or question. */
const onOne = (handler: (one: News, fields: Fields, me: Member) => Reply<null>) =>
  asMember((fields, me) => {
    const one = byId(fields.newsId)
    return one ? handler(one, fields, me) : refuse('已经删除了')
  })

function comment(one: News, { content, commentId }: Fields, me: Member) {
  if (!String(content ?? '').trim()) return refuse('评论不能为空')
  const of = commentId === undefined ? undefined : Number(commentId)
  if (of && !one.comments.some(({ id }) => id === of)) return refuse('这条评论已经删除了')
  const id = nextId(loveNews.flatMap(({ comments }) => comments))
  one.comments.push({ id, uid: me.id, of, content: String(content), create_at: nowInSeconds() })
  return ok(null)
}

function publish(me: Member, more: Partial<News> & Pick<News, 'kind'>) {
  if (Number(me.status) !== 1) return refuse('未认证,请先实名认证')
  loveNews.push(news({ id: nextId(loveNews), uid: me.id, create_at: nowInSeconds(), ...more }))
  return ok(null, '发布成功')
}

/** Matchmaking's square: what members write, ask and say about it, and what the operator tells of past events. */
export const loveSquareArea: Area = {
  love: {
    getNewsDynamic: asMember(({ page, isMy }, me) => {
      const shown = latest('post').filter(({ uid }) => (Number(isMy) === 1 ? uid === me.id : !tied(me.id, uid, 'dark')))
      return ok(paginate(shown, page).map((one) => postRecord(one, me)))
    }),
    upDynamic: asMember(({ content, thumb_imgs }, me) => {
      const pictures = String(thumb_imgs ?? '')
        .split('|')
        .filter(Boolean)
      if (!content && !pictures.length) return refuse('内容和图片至少一个不为空')
      return publish(me, { kind: 'post', content: String(content ?? ''), pictures })
    }),
    thumbsUp: onOne((one, _fields, me) => {
      const at = one.likers.indexOf(me.id)
      if (at < 0) one.likers.push(me.id)
      else one.likers.splice(at, 1)
      return ok(null)
    }),
    upComment: onOne((one, { content }, me) => comment(one, { content }, me)),
    upCommentToCom: onOne(comment),
    delComment: asMember(({ commentId }, me) => {
      const id = Number(commentId)
      const one = loveNews.find(({ comments }) => comments.some((said) => said.id === id && said.uid === me.id))
      if (!one) return refuse('已经删除了')
      one.comments = one.comments.filter((said) => said.id !== id)
      return ok(null)
    }),
    delNews: onOne((one, _fields, me) => {
      if (one.uid !== me.id) return refuse('只能删除自己发布的')
      loveNews.splice(loveNews.indexOf(one), 1)
      return ok(null)
    }),

    getNewsStrategy: asMember(({ page, type }, me) =>
      ok(paginate(latest(Number(type) === 3 ? 'review' : 'question'), page).map((one) => row(one, me))),
    ),
    getNewsDetail: asMember(({ newsId }, me) => {
      const one = byId(newsId)
      if (!one) return refuse('没有找到这篇内容')
      one.readers++
      const { id, uid, title, content, create_at, options, voters, comments } = one
      const votes = options.reduce((sum, option) => sum + option.votes, 0)
      return ok({
        id,
        uid,
        title,
        content,
        create_at,
        userInfo: about(findDatingMemberById(uid)),
        is_vote: voters[me.id] ?? 0,
        use_content: options.map((option) => ({
          question: option.question,
          vote_scale: option.votes,
          vote_scaleb: votes ? (100 * option.votes) / votes : 0,
        })),
        commentList: comments.map((said) => ({ ...said, ...about(findDatingMemberById(said.uid)) })).reverse(),
      })
    }),
    upQuestion: asMember(({ title, content }, me) => {
      if (!title) return refuse('问题内容不能为空')
      const options = content ? String(content).split('##') : []
      if (options.length === 1 || options.length > 5) return refuse('最少2个选项，最多5个选项')
      const rows = options.map((question) => ({ question, votes: 0 }))
      return publish(me, { kind: 'question', title: String(title), options: rows })
    }),
    upVote: onOne((one, { answer }, me) => {
      const option = one.options[Number(answer) - 1]
      if (!option) return refuse('请选择一个选项')
      if (one.voters[me.id]) return refuse('你已经投过票了')
      one.voters[me.id] = Number(answer)
      option.votes++
      return ok(null)
    }),
  },
}
