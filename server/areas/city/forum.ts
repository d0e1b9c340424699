import type { ForumPost } from '../../../src/areas/city/forum/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { cityPosts, forumCategories, villagePosts, type Post } from '../../data/forums.ts'
import { findPersonById, type Person } from '../../data/people.ts'

const refuseDeletedPost = () => refuse('这篇文章已经删除了')
const sortPostsNewestFirst = (posts: Post[]) => posts.toSorted((a, b) => b.add_time - a.add_time)

/** Returns the author's names and phone number. The app shows the phone number if the author has no name. */
function getPostAuthor({ uid }: Post) {
  const person = findPersonById(uid)
  const { user_nickname = '', wx_name = '' } = person?.record ?? {}
  return { user_nickname, wx_name, mobile: person?.mobile ?? '' }
}
const getAuthorAvatar = ({ uid }: Post) => findPersonById(uid)?.record.image ?? ''
const getPostCategoryName = ({ class_id }: Post) => forumCategories.find(({ id }) => id === class_id)?.name ?? ''

const toPostSummary = ({ id, title, views }: Post): ForumPost => ({ id, title, views })

/** Returns the content of a post that a user has submitted, or undefined if its title or text is missing. */
function parseSubmittedPost({ title, content, img }: Fields) {
  if (!title || !content) return undefined
  const picturePaths = String(img ?? '').split(',')
  return { title: String(title), content: String(content), img: picturePaths.filter(Boolean) }
}

const addForumPost = (
  posts: Post[],
  author: Person,
  newPost: Pick<Post, 'title' | 'content' | 'img' | 'kind' | 'class_id'>,
) => posts.push({ id: nextId(posts), uid: author.id, views: 0, dz_num: 0, add_time: nowInSeconds(), ...newPost })

/** Wraps a handler that changes a post in the city forum. Only the post's author may call it. */
const requirePostAuthor = (handler: (post: Post, fields: Fields) => Reply<null, string>) =>
  requireLogin((fields, { me }) => {
    const post = cityPosts.find(({ id }) => id === Number(fields.id))
    if (!post) return refuseDeletedPost()
    return post.uid === me.id ? handler(post, fields) : refuse('只能修改自己发布的')
  })

/** Number of seconds until a new post appears in the village forum. In reality, the operator reviews the post first. */
const secondsUntilPublished = 10
export function getPublishedVillagePosts(type: unknown) {
  const isPublished = ({ add_time }: Post) => add_time + secondsUntilPublished < nowInSeconds()
  return sortPostsNewestFirst(villagePosts.filter((post) => post.kind === Number(type) && isPublished(post)))
}

export const toVillagePostRecord = (post: Post): ForumPost => ({
  ...toPostSummary(post),
  ...getPostAuthor(post),
  img: post.img,
  create_time: formatTime(post.add_time),
})

/** The city forum (`samecity`) and the village forum (`Rural`). */
export const forumArea: Area = {
  samecity: {
    index: () => ok(forumCategories),
    changeInformation({ type, page }) {
      const posts = sortPostsNewestFirst(cityPosts.filter(({ kind }) => kind === Number(type)))
      const records = paginate(posts, page, 15).map((post) => ({
        ...toPostSummary(post),
        ...getPostAuthor(post),
        img: post.img,
        add_time: post.add_time,
      }))
      return ok(records)
    },
    InformationIndex({ class_id, page }) {
      const posts = sortPostsNewestFirst(cityPosts.filter((post) => post.class_id === Number(class_id)))
      const records = paginate(posts, page, 15).map((post) => ({
        ...toPostSummary(post),
        user: getPostAuthor(post),
        img: post.img.join(),
        add_time: post.add_time,
      }))
      return ok(records)
    },
    InformationUser: requireLogin(({ page }, { me }) => {
      const ownPosts = sortPostsNewestFirst(cityPosts.filter(({ uid }) => uid === me.id))
      return ok(paginate(ownPosts, page, 5).map((post) => ({ ...post, img: post.img.join() })))
    }),
    informationDetail({ id }) {
      const post = cityPosts.find((candidate) => candidate.id === Number(id))
      if (!post) return refuseDeletedPost()
      post.views++
      const information = {
        ...post,
        ...getPostAuthor(post),
        image: getAuthorAvatar(post),
        class_name: getPostCategoryName(post),
      }
      return ok({ information })
    },
    add: requireLogin((fields, { me }) => {
      const submittedPost = parseSubmittedPost(fields)
      if (!submittedPost || !fields.class_id) return refuse('请填写完整')
      addForumPost(cityPosts, me, { ...submittedPost, kind: 1, class_id: Number(fields.class_id) })
      return ok(null, '发布成功')
    }),
    editPost: requirePostAuthor((post, fields) => {
      const submittedPost = parseSubmittedPost(fields)
      if (!submittedPost || !fields.class_id) return refuse('请填写完整')
      Object.assign(post, submittedPost, { class_id: Number(fields.class_id) })
      return ok(null, '修改成功')
    }),
    del: requirePostAuthor((post) => {
      cityPosts.splice(cityPosts.indexOf(post), 1)
      return ok(null, '删除成功')
    }),
  },
  Rural: {
    VillageInfo: ({ type, page }) => ok(paginate(getPublishedVillagePosts(type), page).map(toVillagePostRecord)),
    VillageInfoDetail({ id }) {
      const post = villagePosts.find((candidate) => candidate.id === Number(id))
      if (!post) return refuseDeletedPost()
      post.views++
      return ok({
        ...toVillagePostRecord(post),
        img: post.img.join(),
        content: post.content,
        image: getAuthorAvatar(post),
        class_name: '',
      })
    },
    add: requireLogin((fields, { me }) => {
      const submittedPost = parseSubmittedPost(fields)
      if (!submittedPost || ![1, 2].includes(Number(fields.type))) return refuse('请填写完整')
      addForumPost(villagePosts, me, { ...submittedPost, kind: Number(fields.type), class_id: 0 })
      return ok(null, '发布成功，等待审核')
    }),
  },
}
