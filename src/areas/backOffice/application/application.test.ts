/*
 * Checks what an application sends, by turning a stored record into a form with `formOf`,
 * overwriting a few values and looking at the result of `requestOf`. The table covers a second
 * application, where the refused record is also passed to `requestOf` for comparison; the last
 * test covers a first one, where there is nothing to compare with.
 */
import { expect, test } from 'vitest'
import { formOf, requestOf } from './application'

/**
 * The phone is a number and the card one comma-separated text, as a record can hold them, so each
 * case also passes through the conversion to form values.
 */
const refused = {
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
const onlyChanged = [
  'merchant_name',
  'customer_phone',
  'business_license_img',
  'business_license_image',
  'store_interior_img',
  'door_first_img',
  'checkstand_img',
  'id_card_img',
]

test.each([
  ['nothing', {}, refused, {}],
  ['the name', { merchant_name: '书桌' }, refused, { merchant_name: '书桌' }],
  ['a picture', { door_first_img: '/new.png' }, refused, { door_first_img: '/new.png' }],
  [
    'the back of the card',
    { back: '/new.png' },
    refused,
    {
      id_card_img: [
        { result: '/front.png', status: 0 },
        { result: '/new.png', status: 1 },
      ],
    },
  ],
  [
    'the front, where there was no card',
    { front: '/new.png' },
    { ...refused, id_card_img: null },
    {
      id_card_img: [
        { result: '/new.png', status: 1 },
        { result: '', status: 0 },
      ],
    },
  ],
])('after a refusal, with %s changed, of names and pictures only that is sent', (_what, change, record, sent) => {
  // The '9' counts only where the record has no service_id; here its 7 wins, as the expectation
  // below shows.
  const request = requestOf({ ...formOf(record, '9'), ...change }, '13800000001', record)
  // What goes along regardless is cut out first, so that `toEqual` also fails on a name or picture
  // that was sent unchanged.
  expect(Object.fromEntries(Object.entries(request).filter(([name]) => onlyChanged.includes(name)))).toEqual(sent)
  expect(request).toMatchObject({
    service_id: '7',
    classify_two: '31',
    opening_bank: 'CQB',
    cardholder: '',
    phone_number: '13800000001',
  })
})

test('a first application sends all it has, and both sides of the card as they are', () => {
  const form = { ...formOf(undefined, '9'), front: '/a.png', back: '/b.png', merchant_name: '书桌' }
  expect(requestOf(form, '13800000001')).toMatchObject({
    service_id: '9',
    merchant_name: '书桌',
    door_first_img: '',
    id_card_img: ['/a.png', '/b.png'],
    business_address: '请选择',
    phone_number: '13800000001',
  })
})
