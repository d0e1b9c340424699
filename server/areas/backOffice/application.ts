import type { MerchantStatusRecord } from '../../../src/records/merchant.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { findPersonById } from '../../data/people.ts'
import { addShop, findShopByOwner } from '../../data/shops.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { nextId, table } from '../../tables.ts'

/** Values of `status` in a merchant application. */
const [underReview, approved, rejected] = [1, 2, 3]

interface MerchantApplication extends MerchantStatusRecord {
  id: number
  user_id: number
}

/** Category of pork shops. It's missing from `shopCategoryTree`, because the app never lists pork shops. */
const porkCategory = { id: 3035, name: '年猪' }

/** Returns the ID and name of a shop category, or undefined if there is no category with this ID. */
function findShopCategory(categoryId: unknown) {
  const category = [...shopCategoryTree, porkCategory].find(({ id }) => id === Number(categoryId))
  return category && { id: category.id, name: category.name }
}

/** Applications of users who want to become merchants, at most one per user. */
export const merchantApplications = table('merchantApplications', (): MerchantApplication[] => [
  {
    id: 1,
    user_id: 108,
    status: rejected,
    merchant_type: 0,
    jiankong_status: 0,
    service_id: null,
    top_phone: '13800000002',
    merchant_name: '何老师的书桌',
    customer_phone: '13800000008',
    classify_one: findShopCategory(3),
    classify_two: findShopCategory(31),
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

/**
 * Joins the paths of the ID card pictures (front and back) with a comma. A first application contains the paths as
 * strings. An application after a rejection contains objects with the path in `result`.
 */
function joinIdCardPicturePaths(pictures: (string | { result: string })[]) {
  const paths = pictures.map((picture) => (typeof picture === 'string' ? picture : picture.result))
  return paths.join(',')
}

/** Simulates the operator's decision to approve or reject an application, and notifies the applicant. */
export function decideMerchantApplication({ id, status }: Fields) {
  const application = merchantApplications.find((row) => row.id === Number(id))
  if (application?.status !== underReview) return refuse('这份申请不在审核中')
  const isApproved = Number(status) === approved
  application.status = isApproved ? approved : rejected
  if (isApproved) addShopForApplicant(application)
  const merchantHomePage = '/pages/appmerchant/index/index2'
  const applicationPage = '/pages/my/merchans_apply/merchans_select'
  notifyApplicantOfDecision(
    application.user_id,
    '商户申请',
    isApproved,
    isApproved ? merchantHomePage : applicationPage,
  )
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

function addShopForApplicant(application: MerchantApplication) {
  const { user_id, merchant_name = '', customer_phone, classify_one, classify_two, door_first_img } = application
  // Farms receive SMS codes on `merchant_phone`, so it must be a mobile number. `customer_phone` may be a landline.
  const isMobilePhone = /^1\d{10}$/.test(String(customer_phone))
  const merchant_phone = isMobilePhone ? customer_phone : findPersonById(user_id)?.mobile
  const shopPicture = door_first_img ? { merchant_img: door_first_img } : {}
  addShop(user_id, merchant_name, {
    ...shopPicture,
    customer_phone,
    merchant_phone,
    classify_one: classify_one?.id,
    classify_two: classify_two?.id,
    // The app reads the shop's documents from `intoa`.
    intoa: application,
  })
}

/** API methods for users who apply to become merchants. */
export const merchantApplicationArea: Area = {
  merchant: {
    Merchant_status: requireLogin((_fields, { me }) => {
      const shop = findShopByOwner(me.id)
      const application = merchantApplications.find(({ user_id }) => user_id === me.id)
      if (!shop) return ok(application ?? null)
      const { id, status, merchant_type, jiankong_status, classify_one } = shop
      return ok({
        ...application,
        id,
        status,
        merchant_type,
        jiankong_status: Number(jiankong_status),
        classify_one: findShopCategory(classify_one),
      })
    }),
    Apply: requireLogin(({ token, code, classify_one, classify_two, id_card_img, ...fields }, { me, request }) => {
      const previousApplication = merchantApplications.find(({ user_id }) => user_id === me.id)
      if (findShopByOwner(me.id)) return refuse('您已经是商户了')
      if (previousApplication?.status === underReview) return refuse('申请正在审核中')
      const application: MerchantApplication = {
        ...(previousApplication ?? { id: nextId(), user_id: me.id, merchant_type: 0 }),
        ...fields,
        ...(Array.isArray(id_card_img) && { id_card_img: joinIdCardPicturePaths(id_card_img) }),
        classify_one: findShopCategory(classify_one),
        classify_two: findShopCategory(classify_two),
        status: underReview,
      }
      if (!application.merchant_name || !application.customer_phone) return refuse('申请内容不完整')
      if (previousApplication) Object.assign(previousApplication, application)
      else merchantApplications.push(application)
      const applicantName = me.record.user_nickname || me.mobile
      const decisionPath = `application?id=${application.id}`
      logApprovalLinks(request, `${applicantName} applies as a merchant`, decisionPath, approved, rejected)
      return ok()
    }),
  },
}
