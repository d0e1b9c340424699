/*
 * Answers two requests of the message centre: a summary with one row per notice type, and the
 * paged notices of one type. The summary counts unread notices for its badges, and opening a list
 * clears their `unread` flags.
 */
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { getNotices, noticeTypes } from '../../data/notices.ts'
import { findPersonById } from '../../data/people.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { processUnattendedOrders } from '../customer/orders.ts'
import { getImageBaseUrl } from './start.ts'

const createUnknownUserReply = () => refuse('uid不能为空')

/** The API methods for notices. They identify the user by `uid` and don't need a token. */
export const noticeArea: Area = {
  byPath: {
    '/api/UserNew/getNewsType': ({ uid }, { request }) => {
      if (!findPersonById(uid)) return createUnknownUserReply()
      // Must run before the notices are read, so that its effects can already show in this reply.
      processUnattendedOrders()
      const list = noticeTypes.map(({ id, title, picture, tint }) => {
        const userNotices = getNotices(Number(uid), id)
        const [latest] = userNotices
        // A `create_time` of "2025-03-09 14:20" gives the `time` "03-09". Without notices, `time`
        // and `content` are empty.
        return {
          uid: Number(uid),
          id,
          title,
          time: latest?.create_time?.slice(5, 10) ?? '',
          content: latest?.title ?? '',
          headerimg: getImageBaseUrl(request) + getPicturePath(picture, tint),
          badge: userNotices.filter(({ unread }) => unread).length,
        }
      })
      return ok([{ uid: Number(uid), list }])
    },
    '/api/UserNew/getNewsList': ({ uid, id, page }, { request }) => {
      if (!findPersonById(uid)) return createUnknownUserReply()
      const userNotices = getNotices(Number(uid), Number(id))
      const rows = paginate(userNotices, page, 15).map(({ to: _to, unread: _unread, ...row }) => ({
        ...row,
        img: row.img && getImageBaseUrl(request) + row.img,
      }))
      // Covers all notices of this type, not just the 15 on the requested page.
      for (const notice of userNotices) notice.unread = false
      return ok(rows)
    },
  },
}
