import { CityPostType, VillagePostType } from '../../../src/areas/city/forum/postTypes.ts'
import type { ForumPost } from '../../../src/areas/city/forum/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { cityPosts, forumCategories, villagePosts, type Post } from '../../data/forums.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

const createPostDeletedReply = () => refuse('这篇文章已经删除了')
const sortPostsNewestFirst = (posts: Post[]) => posts.toSorted((a, b) => b.add_time - a.add_time)

/** Returns the author's nickname, WeChat name and phone number. The app shows the first of these that isn't empty. */
function getAuthorNamesAndPhone({ uid }: Post) {
  const person = findPersonById(uid)
  const { user_nickname = '', wx_name = '' } = person?.record ?? {}
  return { user_nickname, wx_name, mobile: person?.mobile ?? '' }
}
const getAuthorAvatar = ({ uid }: Post) => findPersonById(uid)?.record.image ?? ''
const getPostCategoryName = ({ class_id }: Post) => forumCategories.find(({ id }) => id === class_id)?.name ?? ''

const toPostSummary = ({ id, title, views }: Post): ForumPost => ({ id, title, views })

/** Returns the title, text and pictures of a submitted post, or undefined if its title or text is missing. */
function parseSubmittedPost({ title, content, img }: Fields) {
  if (!title || !content) return undefined
  const picturePaths = String(img ?? '').split(',')
  return { title: String(title), content: String(content), img: picturePaths.filter(Boolean) }
}

type NewPost = Pick<Post, 'title' | 'content' | 'img' | 'kind' | 'class_id'>
/** Adds a post that nobody has viewed or liked (`dz_num`) yet. */
function addForumPost(posts: Post[], author: Person, newPost: NewPost) {
  posts.push({ id: nextId(), uid: author.id, views: 0, dz_num: 0, add_time: nowInSeconds(), ...newPost })
}

/** Wraps a handler that edits or deletes a post in the city forum, so that only the post's author can call it. */
const requireCityPostAuthor = (handler: (post: Post, fields: Fields) => Reply<null, string>) =>
  requireLogin((fields, { me }) => {
    const post = cityPosts.find(({ id }) => id === Number(fields.id))
    if (!post) return createPostDeletedReply()
    return post.uid === me.id ? handler(post, fields) : refuse('只能修改自己发布的')
  })

/** Publishes new posts in the village forum after this delay. On the real server, the operator approves them first. */
const secondsUntilPublished = 10
/** Returns the published posts in the village forum that have this `VillagePostType`, newest first. */
export function getPublishedVillagePosts(postType: unknown) {
  const isPublished = ({ add_time }: Post) => add_time + secondsUntilPublished < nowInSeconds()
  const postsOfType = villagePosts.filter(({ kind }) => kind === Number(postType))
  return sortPostsNewestFirst(postsOfType.filter(isPublished))
}

/** Converts a post to the format in which the village forum's API returns it. */
export const toVillagePostRecord = (post: Post): ForumPost => ({
  ...toPostSummary(post),
  ...getAuthorNamesAndPhone(post),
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
        ...getAuthorNamesAndPhone(post),
        img: post.img,
        add_time: post.add_time,
      }))
      return ok(records)
    },
    InformationIndex({ class_id, page }) {
      const posts = sortPostsNewestFirst(cityPosts.filter((post) => post.class_id === Number(class_id)))
      const records = paginate(posts, page, 15).map((post) => ({
        ...toPostSummary(post),
        user: getAuthorNamesAndPhone(post),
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
      if (!post) return createPostDeletedReply()
      post.views++
      const information = {
        ...post,
        ...getAuthorNamesAndPhone(post),
        image: getAuthorAvatar(post),
        class_name: getPostCategoryName(post),
      }
      return ok({ information })
    },
    add: requireLogin((fields, { me }) => {
      const submittedPost = parseSubmittedPost(fields)
      if (!submittedPost || !fields.class_id) return refuse('请填写完整')
      addForumPost(cityPosts, me, {
        ...submittedPost,
        kind: CityPostType.userPost,
        class_id: Number(fields.class_id),
      })
      return ok(null, '发布成功')
    }),
    editPost: requireCityPostAuthor((post, fields) => {
      const submittedPost = parseSubmittedPost(fields)
      if (!submittedPost || !fields.class_id) return refuse('请填写完整')
      Object.assign(post, submittedPost, { class_id: Number(fields.class_id) })
      return ok(null, '修改成功')
    }),
    del: requireCityPostAuthor((post) => {
      cityPosts.splice(cityPosts.indexOf(post), 1)
      return ok(null, '删除成功')
    }),
  },
  Rural: {
    VillageInfo: ({ type, page }) => ok(paginate(getPublishedVillagePosts(type), page).map(toVillagePostRecord)),
    VillageInfoDetail({ id }) {
      const post = villagePosts.find((candidate) => candidate.id === Number(id))
      if (!post) return createPostDeletedReply()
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
      const postType = Number(fields.type)
      const isValidType = postType === VillagePostType.news || postType === VillagePostType.userPost
      if (!submittedPost || !isValidType) return refuse('请填写完整')
      addForumPost(villagePosts, me, { ...submittedPost, kind: postType, class_id: 0 })
      return ok(null, '发布成功，等待审核')
    }),
  },
}
