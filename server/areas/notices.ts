/*
 * Answers two requests from signed-in users: one summarises the notice types, each with its first
 * matching notice, and the other pages through one type's notices. Neither filters by user.
 */
import { ok, paged, signedIn, type Area } from '../area.ts'
import { pic } from '../pictures/paths.ts'
import { notices, noticeTypes } from '../town/notices.ts'
import { imageBase } from './start.ts'

export const noticeArea: Area = {
  byPath: {
    '/api/UserNew/getNewsType': signedIn((_fields, { me, request }) => {
      const list = noticeTypes.map(({ id, title, picture, tint }) => {
        // A type without notices leaves `latest` undefined, so time and content become empty
        // strings.
        const [latest] = notices.filter(({ type }) => type === id)
        return {
          uid: me.id,
          id,
          title,
          time: latest?.create_time?.slice(5, 10) ?? '',
          content: latest?.title ?? '',
          headerimg: imageBase(request) + pic(picture, tint),
          badge: id === 1 ? 2 : 0,
        }
      })
      return ok([{ uid: me.id, list }])
    }),
    '/api/UserNew/getNewsList': signedIn(({ id, page }, { request }) => {
      const rows = notices.filter(({ type }) => type === Number(id))
      // A falsy `img` stays as it is instead of becoming a bare base address.
      return ok(paged(rows, page, 15).map((row) => ({ ...row, img: row.img && imageBase(request) + row.img })))
    }),
  },
}
