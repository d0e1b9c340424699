import { getBankCode } from '@/common/banks'
import { toText } from '@/common/coerce'
import { getChangedFields } from '@/common/getChangedFields'
import type { MerchantStatusRecord } from '@/records/merchant'

/** Values of `status` in a merchant application. */
export const applicationStates = { underReview: 1, approved: 2, rejected: 3 }

const emptyForm = {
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
  // The form has no field for the business address, but the server requires a value.
  business_address: '请选择',
  detailed_address: '',
  bank_card_type: '',
  bank_card_number: '',
  cardholder: '',
  phone_number: '',
}

/** Returns the initial values of the application form. Without a previous application, the form is empty. */
export function createApplicationForm(previousApplication: MerchantStatusRecord = {}, service_id = '') {
  const fieldNames = Object.keys(emptyForm) as (keyof typeof emptyForm)[]
  const values = Object.fromEntries(
    fieldNames.map((name) => [name, toText(previousApplication[name] ?? emptyForm[name])]),
  ) as typeof emptyForm
  const [front = '', back = ''] = toText(previousApplication.id_card_img).split(',')
  return {
    ...values,
    // Old versions of the app sent the string "undefined" if this field was empty.
    cardholder: values.cardholder === 'undefined' ? '' : values.cardholder,
    service_id: toText(previousApplication.service_id ?? service_id),
    classify_one: toText(previousApplication.classify_one?.id),
    classify_two: toText(previousApplication.classify_two?.id),
    opening_bank: getBankCode(previousApplication.opening_bank),
    front,
    back,
  }
}
export type ApplicationForm = ReturnType<typeof createApplicationForm>

/**
 * Returns the request params for an application. If the user applies again after a rejection, pass the rejected
 * application, so that the request only contains the names and pictures that the user has changed.
 */
export function createMerchantApplicationParams(
  form: ApplicationForm,
  mobile: string,
  rejectedApplication?: MerchantStatusRecord,
) {
  const { front, back, ...otherFields } = form
  // The form doesn't ask for an SMS code, so `code` is always empty.
  const params = { ...otherFields, phone_number: form.phone_number || mobile, code: '' }
  if (!rejectedApplication) return { ...params, id_card_img: [front, back] }

  const {
    merchant_name,
    customer_phone,
    business_license_img,
    business_license_image,
    store_interior_img,
    door_first_img,
    checkstand_img,
    ...alwaysIncludedParams
  } = params
  const paramsIncludedIfChanged = {
    merchant_name,
    customer_phone,
    business_license_img,
    business_license_image,
    store_interior_img,
    door_first_img,
    checkstand_img,
  }
  const rejectedForm = createApplicationForm(rejectedApplication)
  const hasNewFront = front !== rejectedForm.front
  const hasNewBack = back !== rejectedForm.back
  // The server needs both sides of the ID card, even if only one is new. `status` is 1 for a new picture.
  const idCardPictures = [
    { result: front, status: Number(hasNewFront) },
    { result: back, status: Number(hasNewBack) },
  ]
  return {
    ...alwaysIncludedParams,
    ...getChangedFields(paramsIncludedIfChanged, rejectedForm),
    ...((hasNewFront || hasNewBack) && { id_card_img: idCardPictures }),
  }
}
