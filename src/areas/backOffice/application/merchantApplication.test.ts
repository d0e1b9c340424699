/*
 * Tests the conversion of a merchant application to a form and back to request params. Each case
 * of the table creates the form from a rejected application, applies the user's changes and passes
 * the same application again for the comparison. The last test leaves it out, as in a first
 * application, and expects every field to be sent.
 */
import { expect, test } from 'vitest'
import { createApplicationForm, createMerchantApplicationParams } from './merchantApplication'

/**
 * Contains values that need converting: a numeric phone number, both ID card pictures in one
 * string, a bank name instead of its code, and the string "undefined" as card holder.
 */
const rejectedApplication = {
  status: 3,
  merchant_name: '何老师的书桌',
  customer_phone: 13800000008,
  door_first_img: '/door.png',
  id_card_img: '/front.png,/back.png',
  classify_one: { id: 3, name: '服务' },
  classify_two: { id: 31, name: '理发' },
  opening_bank: '重庆银行',
  service_id: 7,
  cardholder: 'undefined',
}
/**
 * Must list the same names that `createMerchantApplicationParams` leaves out if they are
 * unchanged. The test ignores all other params when it looks for unexpected ones.
 */
const fieldsSentIfChanged = [
  'merchant_name',
  'customer_phone',
  'business_license_img',
  'business_license_image',
  'store_interior_img',
  'door_first_img',
  'checkstand_img',
  'id_card_img',
]

// If one side of the ID card changes, both are expected, and `status` tells which one is new.
// Without an earlier card, both sides start as empty strings, so the untouched back is sent as ''
// with status 0.
test.each([
  ['nothing', {}, rejectedApplication, {}],
  ['the shop name', { merchant_name: '书桌' }, rejectedApplication, { merchant_name: '书桌' }],
  ['a picture', { door_first_img: '/new.png' }, rejectedApplication, { door_first_img: '/new.png' }],
  [
    'the back of the ID card',
    { back: '/new.png' },
    rejectedApplication,
    {
      id_card_img: [
        { result: '/front.png', status: 0 },
        { result: '/new.png', status: 1 },
      ],
    },
  ],
  [
    'the front of the ID card, which was missing before',
    { front: '/new.png' },
    { ...rejectedApplication, id_card_img: null },
    {
      id_card_img: [
        { result: '/new.png', status: 1 },
        { result: '', status: 0 },
      ],
    },
  ],
])('sends only the changed names and pictures after a rejection: %s', (_case, changes, record, expectedFields) => {
  // The service ID '9' is only a fallback. The record has its own, so '7' is expected below.
  const form = { ...createApplicationForm(record, '9'), ...changes }
  const params = createMerchantApplicationParams(form, '13800000001', record)
  const sentFields = Object.entries(params).filter(([name]) => fieldsSentIfChanged.includes(name))
  expect(Object.fromEntries(sentFields)).toEqual(expectedFields)
  // These params are sent even if the user changed nothing. The record has no `phone_number`, so
  // the user's mobile number is used.
  expect(params).toMatchObject({
    service_id: '7',
    classify_two: '31',
    opening_bank: 'CQB',
    cardholder: '',
    phone_number: '13800000001',
  })
})

test('sends all fields and both pictures of the ID card in a first application', () => {
  const form = { ...createApplicationForm(undefined, '9'), front: '/a.png', back: '/b.png', merchant_name: '书桌' }
  // Without a rejected application, even an empty picture is sent as '', and the ID card is a
  // plain pair of paths without `status`.
  expect(createMerchantApplicationParams(form, '13800000001')).toMatchObject({
    service_id: '9',
    merchant_name: '书桌',
    door_first_img: '',
    id_card_img: ['/a.png', '/b.png'],
    business_address: '请选择',
    phone_number: '13800000001',
  })
})
