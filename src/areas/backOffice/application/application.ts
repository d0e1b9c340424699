import { getBankCode } from '@/common/banks'
import { getChangedFields } from '@/common/getChangedFields'
import { toText } from '@/common/coerce'
import type { MerchantStatusRecord } from '@/records/merchant'

/** How the operator has decided. */
export const states = { underReview: 1, approved: 2, refused: 3 }

const blank = {
  top_phone: '',
  merchant_name: '',
  merchant_abbreviation_name: '',
  customer_phone: '',
  special_qualification: '',
  business_certificate: '',
  business_license_img: '',
  business_license_image: '',
  store_interior_img: '',
  door_first_img: '',
  checkstand_img: '',
  id_card_number: '',
  email: '',
  the_contact: '',
  // No form asks for it, and the server wants it filled.
  business_address: '请选择',
  detailed_address: '',
  bank_card_type: '',
  bank_card_number: '',
  cardholder: '',
  phone_number: '',
}

/** What the form begins with: empty, or as it was sent last time. */
export function formOf(record: MerchantStatusRecord = {}, service_id = '') {
  const names = Object.keys(blank) as (keyof typeof blank)[]
  const kept = Object.fromEntries(names.map((name) => [name, toText(record[name] ?? blank[name])]))
  const [front = '', back = ''] = toText(record.id_card_img).split(',')
  return {
    ...(kept as typeof blank),
    // Older versions of the app have sent this word for an empty field.
    cardholder: kept.cardholder === 'undefined' ? '' : kept.cardholder!,
    service_id: toText(record.service_id ?? service_id),
    classify_one: toText(record.classify_one?.id),
    classify_two: toText(record.classify_two?.id),
    opening_bank: getBankCode(record.opening_bank),
    front,
    back,
  }
}
type ApplicationForm = ReturnType<typeof formOf>

/** What is sent. After a refusal names and pictures go along only where they have changed. */
export function requestOf(form: ApplicationForm, mobile: string, refused?: MerchantStatusRecord) {
  const { front, back, ...all } = form
  const sent = { ...all, phone_number: form.phone_number || mobile, code: '' }
  if (!refused) return { ...sent, id_card_img: [front, back] }

  const {
    merchant_name,
    customer_phone,
    business_license_img,
    business_license_image,
    store_interior_img,
    door_first_img,
    checkstand_img,
    ...always
  } = sent
  const pictures = { business_license_img, business_license_image, store_interior_img, door_first_img, checkstand_img }
  const before = formOf(refused)
  const sides = [
    { result: front, status: Number(front !== before.front) },
    { result: back, status: Number(back !== before.back) },
  ]
  return {
    ...always,
    ...getChangedFields({ merchant_name, customer_phone, ...pictures }, before),
    ...(sides.some(({ status }) => status) && { id_card_img: sides }),
  }
}
