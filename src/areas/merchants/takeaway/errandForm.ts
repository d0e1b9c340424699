import type { PickedPlace } from '@/platform/location'
import { OrderKind } from '@/records/orderKind'
import type { AddressRecord } from '@/records/place'

const lightestWeight = 6
const numeralsFromSixToTwenty = '六 七 八 九 十 十一 十二 十三 十四 十五 十六 十七 十八 十九 二十'

/** Weight limits that the customer can choose, from 6 to 20 kilograms. */
export const weightChoices = numeralsFromSixToTwenty.split(' ').map((numeral, index) => ({
  text: `${numeral}公斤内`,
  value: lightestWeight + index,
}))

/** Requests that the customer can add with a tap: "contact me" and "I need the receipt". */
export const extraRequestChoices = ['联系我', '需要小票']

/** Returns the placeholder for an errand's description. It depends on the suggestion that the customer has tapped. */
export function getErrandPlaceholder(tag?: string) {
  if (!tag) return '输入你要购买的商品，如：到人民路的春风超市买一斤大米；'
  if (tag === '取送件') return '输入取件详细信息，如：到驿站取一个快递，取件号、姓名、电话等；'
  return `输入你要购买的${tag}`
}

export interface ErrandForm {
  /** What the rider should buy or pick up. */
  remark: string
  extraRequests: string[]
  /** Where the customer wants the delivery. */
  address?: AddressRecord
  /** Where the rider should buy the products or pick up the parcel. */
  place?: PickedPlace
  /** When the customer wants the delivery. */
  time: string
  /** In kilograms. */
  weight: number | ''
}

/** Returns an error message if a required value is missing. */
export function findErrandFormError({ remark, address, place, time, weight }: ErrandForm) {
  if (!weight) return '请选择商品重量'
  if (!time) return '请选择配送时间'
  if (!place?.latitude) return '请选择送货地址'
  if (!address?.id) return '请选择收获地址'
  if (!remark) return '请填写备注'
  return undefined
}

/** Returns the request params for the rider's fee, or undefined if the place, the address or the weight is missing. */
export function toErrandFeeParams({ place, address, weight }: ErrandForm) {
  if (!place?.latitude || !place.longitude || !address?.id || !weight) return undefined
  return { lat: place.latitude, lng: place.longitude, address_id: address.id, weight }
}

/** Converts the form to the order fields of the payment request. */
export function toErrandOrder(form: ErrandForm, feeInYuan: string | number) {
  const { remark, extraRequests, address, place, time, weight } = form
  return {
    order_type: OrderKind.errand,
    takefood_to_lat: place?.latitude,
    takefood_to_lng: place?.longitude,
    takefood_address: `${place?.name}|${place?.address}`,
    takefood_send_time: time,
    takefood_weight: weight,
    remarks: `${remark},${extraRequests.join(',')}`,
    address_id: address?.id,
    pay_mode: 'app',
    money: feeInYuan,
  }
}
