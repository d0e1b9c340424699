import { ok, paginate, refuse, type Area } from '../../area.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { getNotices, noticeTypes } from '../../data/notices.ts'
import { findPersonById } from '../../data/people.ts'
import { serveAlone } from '../customer/orders.ts'
import { imageBase } from './start.ts'

/** These two know people by `uid` alone. */
const nobody = () => refuse('uid不能为空')

export const noticeArea: Area = {
  byPath: {
    '/api/UserNew/getNewsType': ({ uid }, { request }) => {
      if (!findPersonById(uid)) return nobody()
      serveAlone()
      const list = noticeTypes.map(({ id, title, picture, tint }) => {
        const own = getNotices(Number(uid), id)
        const [latest] = own
        return {
          uid: Number(uid),
          id,
          title,
          time: latest?.create_time?.slice(5, 10) ?? '',
          content: latest?.title ?? '',
          headerimg: imageBase(request) + getPicturePath(picture, tint),
          badge: own.filter(({ unread }) => unread).length,
        }
      })
      return ok([{ uid: Number(uid), list }])
    },
    '/api/UserNew/getNewsList': ({ uid, id, page }, { request }) => {
      if (!findPersonById(uid)) return nobody()
      const rows = getNotices(Number(uid), Number(id))
      const read = paginate(rows, page, 15).map(({ to: _to, unread: _unread, ...row }) => ({
        ...row,
        img: row.img && imageBase(request) + row.img,
      }))
      for (const row of rows) row.unread = false
      return ok(read)
    },
  },
}
