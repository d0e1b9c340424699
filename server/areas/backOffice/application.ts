import type { MerchantStatusRecord } from '../../../src/records/merchant.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, table } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import { notifyAboutDecision } from '../../data/notices.ts'
import { findPersonById } from '../../data/people.ts'
import { addShop, findShopByOwner } from '../../data/shops.ts'

const [underReview, approved, refused] = [1, 2, 3]

interface Application extends MerchantStatusRecord {
  id: number
  user_id: number
}

/** Pork shops have a first page of their own, but no list in the app. */
const porkClass = { id: 3035, name: '年猪' }

const classOf = (id: unknown) => {
  const found = [...shopCategoryTree, porkClass].find((one) => one.id === Number(id))
  return found && { id: found.id, name: found.name }
}

/** What people have sent to become merchants. */
export const applications = table('merchantApplications', (): Application[] => [
  {
    id: 1,
    user_id: 108,
    status: refused,
    merchant_type: 0,
    jiankong_status: 0,
    service_id: null,
    top_phone: '13800000002',
    merchant_name: '何老师的书桌',
    customer_phone: '13800000008',
    classify_one: classOf(3),
    classify_two: classOf(31),
    business_license_img: getPicturePath('scroll', 'amber'),
    business_license_image: getPicturePath('page-facing-up', 'sand'),
    store_interior_img: getPicturePath('books', 'violet'),
    door_first_img: getPicturePath('school', 'teal'),
    checkstand_img: '',
    id_card_img: [getPicturePath('identification-card', 'blue'), getPicturePath('identification-card', 'red')].join(
      ',',
    ),
    business_address: '请选择',
    bank_card_type: '个人',
    opening_bank: 'CQB',
    bank_card_number: '6222020000001088',
    cardholder: '何静',
    phone_number: '13800000008',
  },
])

/** A picture that didn't change comes along with status 0, so the new pair is whole. */
const sidesOf = (sent: unknown) =>
  Array.isArray(sent) && {
    id_card_img: sent.map((side) => (typeof side === 'object' && side ? side.result : side)).join(','),
  }

/** The operator's answer to an application; who is approved has a shop from then on. */
export function decide({ id, status }: Fields) {
  const found = applications.find((one) => one.id === Number(id))
  if (found?.status !== underReview) return refuse('这份申请不在审核中')
  found.status = Number(status) === approved ? approved : refused
  if (found.status === approved) {
    const { user_id, merchant_name = '', customer_phone, classify_one, classify_two, door_first_img } = found
    // Farms get the codes for their sales there, and some shops are called by a landline.
    const merchant_phone = /^1\d{10}$/.test(String(customer_phone)) ? customer_phone : findPersonById(user_id)?.mobile
    const phones = { customer_phone, merchant_phone }
    const more = { ...phones, classify_one: classify_one?.id, classify_two: classify_two?.id, intoa: found }
    addShop(user_id, merchant_name, { ...more, ...(door_first_img && { merchant_img: door_first_img }) })
  }
  const passed = found.status === approved
  const page = passed ? '/pages/appmerchant/index/index2' : '/pages/my/merchans_apply/merchans_select'
  notifyAboutDecision(found.user_id, '商户申请', passed, page)
  return ok(null, passed ? '已通过' : '已拒绝')
}

/** Becoming a merchant. */
export const merchantApplicationArea: Area = {
  merchant: {
    Merchant_status: requireLogin((_fields, { me }) => {
      const own = findShopByOwner(me.id)
      const application = applications.find(({ user_id }) => user_id === me.id)
      if (!own) return ok(application ?? null)
      const { id, status, merchant_type, jiankong_status, classify_one } = own
      const state = { id, status, merchant_type, jiankong_status: Number(jiankong_status) }
      return ok({ ...application, ...state, classify_one: classOf(classify_one) })
    }),
    Apply: requireLogin(({ token, code, classify_one, classify_two, id_card_img, ...fields }, { me, request }) => {
      const old = applications.find(({ user_id }) => user_id === me.id)
      if (findShopByOwner(me.id)) return refuse('您已经是商户了')
      if (old?.status === underReview) return refuse('申请正在审核中')
      const application: Application = {
        ...(old ?? { id: nextId(applications), user_id: me.id, merchant_type: 0 }),
        ...fields,
        ...sidesOf(id_card_img),
        classify_one: classOf(classify_one),
        classify_two: classOf(classify_two),
        status: underReview,
      }
      if (!application.merchant_name || !application.customer_phone) return refuse('申请内容不完整')
      if (old) Object.assign(old, application)
      else applications.push(application)
      const who = me.record.user_nickname || me.mobile
      logApprovalLinks(request, `${who} applies as a merchant`, `application?id=${application.id}`, approved, refused)
      return ok()
    }),
  },
}
