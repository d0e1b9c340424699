import type { ForumPost } from '../../../src/areas/city/forum/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { cityPosts, forumClasses, villagePosts, type Post } from '../../data/forums.ts'
import { findPersonById, type Person } from '../../data/people.ts'

const unknown = () => refuse('这篇文章已经删除了')
const latest = (posts: Post[], shown: (post: Post) => boolean) =>
  posts.filter(shown).sort((one, other) => other.add_time - one.add_time)

/** Those of people without a name say their phone number. */
function authorOf({ uid }: Post) {
  const person = findPersonById(uid)
  const { user_nickname = '', wx_name = '' } = person?.record ?? {}
  return { user_nickname, wx_name, mobile: person?.mobile ?? '' }
}
const imageOf = ({ uid }: Post) => findPersonById(uid)?.record.image ?? ''
const classOf = ({ class_id }: Post) => forumClasses.find(({ id }) => id === class_id)?.name ?? ''

const head = ({ id, title, views }: Post): ForumPost => ({ id, title, views })

/** What the app sends of a post, or what is wrong with it. */
function written({ title, content, img }: Fields) {
  if (!title || !content) return undefined
  return {
    title: String(title),
    content: String(content),
    img: String(img ?? '')
      .split(',')
      .filter(Boolean),
  }
}
const add = (posts: Post[], me: Person, more: Pick<Post, 'title' | 'content' | 'img' | 'kind' | 'class_id'>) =>
  posts.push({ id: nextId(posts), uid: me.id, views: 0, dz_num: 0, add_time: nowInSeconds(), ...more })

/** For what only the author of a post may do. */
const forAuthor = (handler: (post: Post, fields: Fields) => Reply<null, string>) =>
  requireLogin((fields, { me }) => {
    const post = cityPosts.find(({ id }) => id === Number(fields.id))
    if (!post) return unknown()
    return post.uid === me.id ? handler(post, fields) : refuse('只能修改自己发布的')
  })

/** So many seconds the operator reads what is written for the villages. */
const reading = 10
export const villageLatest = (type: unknown) =>
  latest(villagePosts, ({ kind, add_time }) => kind === Number(type) && add_time + reading < nowInSeconds())

export const villageRow = (post: Post): ForumPost => ({
  ...head(post),
  ...authorOf(post),
  img: post.img,
  create_time: formatTime(post.add_time),
})

export const forumArea: Area = {
  samecity: {
    index: () => ok(forumClasses),
    changeInformation: ({ type, page }) =>
      ok(
        paginate(
          latest(cityPosts, ({ kind }) => kind === Number(type)),
          page,
          15,
        ).map((post) => ({ ...head(post), ...authorOf(post), img: post.img, add_time: post.add_time })),
      ),
    InformationIndex: ({ class_id, page }) =>
      ok(
        paginate(
          latest(cityPosts, (post) => post.class_id === Number(class_id)),
          page,
          15,
        ).map((post) => ({ ...head(post), user: authorOf(post), img: post.img.join(), add_time: post.add_time })),
      ),
    InformationUser: requireLogin(({ page }, { me }) =>
      ok(
        paginate(
          latest(cityPosts, ({ uid }) => uid === me.id),
          page,
          5,
        ).map((post) => ({ ...post, img: post.img.join() })),
      ),
    ),
    informationDetail({ id }) {
      const post = cityPosts.find((one) => one.id === Number(id))
      if (!post) return unknown()
      post.views++
      return ok({ information: { ...post, ...authorOf(post), image: imageOf(post), class_name: classOf(post) } })
    },
    add: requireLogin((fields, { me }) => {
      const post = written(fields)
      if (!post || !fields.class_id) return refuse('请填写完整')
      add(cityPosts, me, { ...post, kind: 1, class_id: Number(fields.class_id) })
      return ok(null, '发布成功')
    }),
    editPost: forAuthor((post, fields) => {
      const changed = written(fields)
      if (!changed || !fields.class_id) return refuse('请填写完整')
      Object.assign(post, changed, { class_id: Number(fields.class_id) })
      return ok(null, '修改成功')
    }),
    del: forAuthor((post) => {
      cityPosts.splice(cityPosts.indexOf(post), 1)
      return ok(null, '删除成功')
    }),
  },
  Rural: {
    VillageInfo: ({ type, page }) => ok(paginate(villageLatest(type), page).map(villageRow)),
    VillageInfoDetail({ id }) {
      const post = villagePosts.find((one) => one.id === Number(id))
      if (!post) return unknown()
      post.views++
      return ok({
        ...villageRow(post),
        img: post.img.join(),
        content: post.content,
        image: imageOf(post),
        class_name: '',
      })
    },
    add: requireLogin((fields, { me }) => {
      const post = written(fields)
      if (!post || ![1, 2].includes(Number(fields.type))) return refuse('请填写完整')
      add(villagePosts, me, { ...post, kind: Number(fields.type), class_id: 0 })
      return ok(null, '发布成功，等待审核')
    }),
  },
}
