/*
 * Records reports about people: after checking that the reported person exists and that a text was
 * entered, the handler adds one row to the `complaints` table.
 */
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { findPersonById } from '../../data/people.ts'
import { nextId, table } from '../../tables.ts'

interface Complaint {
  id: number
  from_uid: number
  complaint_uid: number
  complaint_content: string
  complaint_img: string
}
const complaints = table('complaints', (): Complaint[] => [])

export const complaintArea: Area = {
  merchant: {
    complaint: requireLogin(({ complaint_uid, complaint_content, complaint_img }, { me }) => {
      if (!findPersonById(complaint_uid)) return refuse('没有找到这个人')
      if (!complaint_content) return refuse('举报内容不能为空')
      // A report without a picture gets an empty string, so `complaint_img` is a string in each
      // row.
      complaints.push({
        id: nextId(),
        from_uid: me.id,
        complaint_uid: Number(complaint_uid),
        complaint_content: String(complaint_content),
        complaint_img: String(complaint_img ?? ''),
      })
      return ok(null, '举报成功，我们会尽快处理')
    }),
  },
}
