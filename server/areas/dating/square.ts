import type { NewsRow, SquarePost } from '../../../src/areas/dating/square/replies.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { findDatingMember, findDatingMemberById, findRelation, type Member } from '../../data/datingMembers.ts'
import { createNewsItem, datingNews, type NewsItem } from '../../data/datingNews.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { requireDatingMember } from './members.ts'

/** Converts a flag to the API's codes: 1 for yes, 2 for no. */
const toYesNoCode = (value: unknown) => (value ? 1 : 2)

const findNewsItemById = (id: unknown) => datingNews.find((item) => item.id === Number(id))

/** Returns all news items of one kind (posts, questions or reviews), newest first. */
const getNewsItemsNewestFirst = (kind: NewsItem['kind']) =>
  datingNews.filter((item) => item.kind === kind).sort((a, b) => b.create_at - a.create_at)

/** Returns an author's public details. If the account no longer exists, the name is "已注销" (account deleted). */
const getAuthorDetails = (member: Member | undefined) => ({
  love_name: member?.love_name ?? '已注销',
  love_topimg: member?.love_topimg ?? '',
  love_area: member?.love_area ?? '',
})

/**
 * Returns how many members like a post or question, and whether the signed-in user is one of them. `me` is undefined if
 * the user isn't a member.
 */
function getLikeFields({ likes: initialLikeCount, likers }: NewsItem, me?: Member) {
  const isLikedByMe = me !== undefined && likers.includes(me.id)
  return { is_thumbs: toYesNoCode(isLikedByMe), thumbs_up_num: initialLikeCount + likers.length }
}

function toNewsCommentRows(comments: NewsItem['comments']) {
  const getAuthorName = (memberId: number) => getAuthorDetails(findDatingMemberById(memberId)).love_name
  return comments.map((comment) => {
    const parentComment = comments.find(({ id }) => id === comment.replyToId)
    return {
      id: comment.id,
      uid: comment.uid,
      content: comment.content,
      love_name: getAuthorName(comment.uid),
      to: parentComment ? getAuthorName(parentComment.uid) : '',
      toid: parentComment?.uid,
    }
  })
}

/**
 * Converts a post to the API's format. Its flags say, for example, whether the signed-in member wrote or likes the
 * post.
 */
function toSquarePost(post: NewsItem, me: Member): SquarePost {
  const { id, uid, content, create_at, pictures, comments } = post
  const author = findDatingMemberById(uid)
  return {
    id,
    uid,
    content,
    create_at,
    thumb_imgs: pictures,
    ...getAuthorDetails(author),
    ...getLikeFields(post, me),
    love_age: author?.love_age,
    love_study: author?.love_study,
    is_self: toYesNoCode(uid === me.id),
    is_guanzhu: toYesNoCode(findRelation(me.id, uid, 'follows')),
    commentList: toNewsCommentRows(comments),
  }
}

/**
 * Converts a question or review to a list row. The row's flags say whether the signed-in member wrote it or likes it.
 * `me` is undefined if the user isn't a member.
 */
function toNewsRow(item: NewsItem, me?: Member): NewsRow {
  const { id, uid, title, create_at, pictures, options, readers, comments } = item
  const hasPoll = options.length > 0
  return {
    id,
    title,
    create_at,
    thumb: pictures[0] ?? '',
    uid_name: getAuthorDetails(findDatingMemberById(uid)).love_name,
    is_self: toYesNoCode(uid === me?.id),
    is_vote: toYesNoCode(hasPoll),
    read_num: readers,
    ...getLikeFields(item, me),
    comment_num: comments.length,
  }
}

/**
 * Creates an API method that finds the requested post or question and passes it to `handler`. If the item has been
 * deleted, the API method returns an error.
 */
const createNewsItemHandler = (handler: (item: NewsItem, fields: Fields, me: Member) => Reply<null>) =>
  requireDatingMember((fields, me) => {
    const item = findNewsItemById(fields.newsId)
    return item ? handler(item, fields, me) : refuse('已经删除了')
  })

/** Adds a comment to a post or question. Pass a `commentId` to reply to another comment. */
function addNewsComment(item: NewsItem, { content, commentId }: Fields, me: Member) {
  if (!String(content ?? '').trim()) return refuse('评论不能为空')
  const parentId = commentId === undefined ? undefined : Number(commentId)
  const hasParentComment = item.comments.some(({ id }) => id === parentId)
  if (parentId && !hasParentComment) return refuse('这条评论已经删除了')
  const id = nextId()
  item.comments.push({ id, uid: me.id, replyToId: parentId, content: String(content), create_at: nowInSeconds() })
  return ok(null)
}

/** Publishes a post or question. Only members with an approved profile may publish. */
function publishNewsItem(me: Member, fields: Partial<NewsItem> & Pick<NewsItem, 'kind'>) {
  const isApproved = Number(me.status) === 1
  if (!isApproved) return refuse('未认证,请先实名认证')
  datingNews.push(createNewsItem({ id: nextId(), uid: me.id, create_at: nowInSeconds(), ...fields }))
  return ok(null, '发布成功')
}

/** API methods for posts, questions and event reviews, with their comments, likes and polls. */
export const datingSquareArea: Area = {
  love: {
    getNewsDynamic: requireDatingMember(({ page, isMy }, me) => {
      const showOnlyOwn = Number(isMy) === 1
      const posts = getNewsItemsNewestFirst('post').filter(({ uid }) =>
        showOnlyOwn ? uid === me.id : !findRelation(me.id, uid, 'blocks'),
      )
      return ok(paginate(posts, page).map((post) => toSquarePost(post, me)))
    }),
    upDynamic: requireDatingMember(({ content, thumb_imgs }, me) => {
      const pictures = String(thumb_imgs ?? '')
        .split('|')
        .filter(Boolean)
      if (!content && !pictures.length) return refuse('内容和图片至少一个不为空')
      return publishNewsItem(me, { kind: 'post', content: String(content ?? ''), pictures })
    }),
    thumbsUp: createNewsItemHandler((item, _fields, me) => {
      const likerIndex = item.likers.indexOf(me.id)
      if (likerIndex < 0) item.likers.push(me.id)
      else item.likers.splice(likerIndex, 1)
      return ok(null)
    }),
    upComment: createNewsItemHandler((item, { content }, me) => addNewsComment(item, { content }, me)),
    upCommentToCom: createNewsItemHandler(addNewsComment),
    delComment: requireDatingMember(({ commentId }, me) => {
      const id = Number(commentId)
      const item = datingNews.find(({ comments }) =>
        comments.some((comment) => comment.id === id && comment.uid === me.id),
      )
      if (!item) return refuse('已经删除了')
      item.comments = item.comments.filter((comment) => comment.id !== id)
      return ok(null)
    }),
    delNews: createNewsItemHandler((item, _fields, me) => {
      if (item.uid !== me.id) return refuse('只能删除自己发布的')
      datingNews.splice(datingNews.indexOf(item), 1)
      return ok(null)
    }),

    // Users can read questions and reviews without being members.
    getNewsStrategy: requireLogin(({ page, type }, { me }) => {
      const items = getNewsItemsNewestFirst(Number(type) === 3 ? 'review' : 'question')
      const member = findDatingMember(me)
      return ok(paginate(items, page).map((item) => toNewsRow(item, member)))
    }),
    getNewsDetail: requireLogin(({ newsId }, { me }) => {
      const item = findNewsItemById(newsId)
      if (!item) return refuse('没有找到这篇内容')
      item.readers++
      const member = findDatingMember(me)
      const { id, uid, title, content, create_at, options, voters, comments } = item
      const totalVotes = options.reduce((sum, option) => sum + option.votes, 0)
      return ok({
        id,
        uid,
        title,
        content,
        create_at,
        userInfo: getAuthorDetails(findDatingMemberById(uid)),
        is_vote: (member && voters[member.id]) ?? 0,
        use_content: options.map((option) => ({
          question: option.question,
          vote_scale: option.votes,
          vote_scaleb: totalVotes ? (100 * option.votes) / totalVotes : 0,
        })),
        commentList: comments
          .map((comment) => ({ ...comment, ...getAuthorDetails(findDatingMemberById(comment.uid)) }))
          .reverse(),
      })
    }),
    upQuestion: requireDatingMember(({ title, content }, me) => {
      if (!title) return refuse('问题内容不能为空')
      const optionTexts = content ? String(content).split('##') : []
      if (optionTexts.length === 1 || optionTexts.length > 5) return refuse('最少2个选项，最多5个选项')
      const options = optionTexts.map((question) => ({ question, votes: 0 }))
      return publishNewsItem(me, { kind: 'question', title: String(title), options })
    }),
    upVote: createNewsItemHandler((item, { answer }, me) => {
      const option = item.options[Number(answer) - 1]
      if (!option) return refuse('请选择一个选项')
      if (item.voters[me.id]) return refuse('你已经投过票了')
      item.voters[me.id] = Number(answer)
      option.votes++
      return ok(null)
    }),
  },
}
