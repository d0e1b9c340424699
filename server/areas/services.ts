/*
 * Answers requests about ordered services, staff rights and complaints. The service list is fixed,
 * and the staff checks compare the logged-in user's id with constants. Of the requests handled
 * here, only a complaint stores anything: it is checked first and then added to the complaints
 * table.
 */
import { ok, refuse, signedIn, type Area } from '../area.ts'
import { nextId, table } from '../kept.ts'
import { pic } from '../pictures/paths.ts'
import { personById } from '../town/people.ts'

/** Services that people order with a few words. */
const kinds = [
  { id: 1, name: '跑腿代办', thumb: pic('motor-scooter', 'red') },
  { id: 2, name: '上门保洁', thumb: pic('broom', 'teal') },
  { id: 3, name: '家电维修', thumb: pic('hammer-and-wrench', 'blue') },
  { id: 4, name: '搬东西', thumb: pic('package', 'amber') },
  { id: 5, name: '老人陪诊', thumb: pic('stethoscope', 'pink') },
  { id: 6, name: '农活帮手', thumb: pic('tractor', 'green') },
  { id: 7, name: '接送孩子', thumb: pic('backpack', 'violet') },
  { id: 8, name: '做席', thumb: pic('pot-of-food', 'red') },
]

interface Complaint {
  /**
   * Comes from nextId when the complaint is stored.
   */
  id: number
  /**
   * The user who complains, taken from the login and not from the request.
   */
  from_uid: number
  /**
   * The user complained about, who must exist when the complaint is made.
   */
  complaint_uid: number
  complaint_content: string
  complaint_img: string
}
const complaints = table('complaints', (): Complaint[] => [])

/**
 * A user id, compared with the logged-in user in is_admin.
 */
const stationStaff = 104

/** Smaller services that the first pages of the app ask for. */
export const services: Area = {
  auto_setOrder: {
    getOrderlist: () => ok(kinds),
    doComment: signedIn(({ discuss_content }) => (discuss_content ? ok(null, '评价成功') : refuse('请写下评价'))),
    // 林小满 helps out at the grocer's.
    loginStaff: signedIn((_fields, { me }) =>
      ok(me.id === 101 ? { merchant_message_id: 11, staff_auth: '1,2,3' } : {}),
    ),
  },
  yunba: {
    is_admin: signedIn((_fields, { me }) => (me.id === stationStaff ? ok() : refuse('不是车站工作人员'))),
  },
  merchant: {
    complaint: signedIn(({ complaint_uid, complaint_content, complaint_img }, { me }) => {
      if (!personById(complaint_uid)) return refuse('没有找到这个人')
      if (!complaint_content) return refuse('举报内容不能为空')
      // The values are converted because request fields can have other types. A missing picture
      // becomes an empty string and not the text "undefined".
      complaints.push({
        id: nextId(complaints),
        from_uid: me.id,
        complaint_uid: Number(complaint_uid),
        complaint_content: String(complaint_content),
        complaint_img: String(complaint_img ?? ''),
      })
      return ok(null, '举报成功，我们会尽快处理')
    }),
  },
}
