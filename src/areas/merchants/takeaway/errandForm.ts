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

/** Requests that the customer can add with one tap: "contact me" and "I need the receipt". */
export const extraRequestChoices = ['联系我', '需要小票']

/**
 * Returns the placeholder for an errand's description. `tag` is the suggestion that the customer has tapped on the
 * previous page, such as "水果" (fruit).
 */
export function getErrandDescriptionPlaceholder(tag?: string) {
  if (!tag) return '输入你要购买的商品，如：到人民路的春风超市买一斤大米；'
  const isParcelPickup = tag === '取送件'
  if (isParcelPickup) return '输入取件详细信息，如：到驿站取一个快递，取件号、姓名、电话等；'
  return `输入你要购买的${tag}`
}

export interface ErrandForm {
  /** Description of the products or the parcel. */
  description: string
  extraRequests: string[]
  deliveryAddress?: AddressRecord
  /** Place where the rider should buy the products or pick up the parcel. */
  pickupPlace?: PickedPlace
  /** When the customer wants the delivery. */
  deliveryTime: string
  /** The chosen weight limit in kilograms. Empty until the customer has chosen one. */
  weight: number | ''
}

/** Returns an error message if a required value is missing. */
export function findErrandFormError(form: ErrandForm) {
  if (!form.weight) return '请选择商品重量'
  if (!form.deliveryTime) return '请选择配送时间'
  if (!form.pickupPlace?.latitude) return '请选择送货地址'
  if (!form.deliveryAddress?.id) return '请选择收获地址'
  if (!form.description) return '请填写备注'
  return undefined
}

/** Returns the request params for loading the rider's fee, or undefined if a required value is missing. */
export function toErrandFeeParams({ pickupPlace, deliveryAddress, weight }: ErrandForm) {
  if (!pickupPlace?.latitude || !pickupPlace.longitude || !deliveryAddress?.id || !weight) return undefined
  return { lat: pickupPlace.latitude, lng: pickupPlace.longitude, address_id: deliveryAddress.id, weight }
}

/** Converts an errand form to the order that is sent with the payment request. */
export function toErrandOrder(form: ErrandForm, feeInYuan: string | number) {
  const { description, extraRequests, deliveryAddress, pickupPlace, deliveryTime, weight } = form
  return {
    order_type: OrderKind.errand,
    takefood_to_lat: pickupPlace?.latitude,
    takefood_to_lng: pickupPlace?.longitude,
    takefood_address: `${pickupPlace?.name}|${pickupPlace?.address}`,
    takefood_send_time: deliveryTime,
    takefood_weight: weight,
    remarks: `${description},${extraRequests.join(',')}`,
    address_id: deliveryAddress?.id,
    pay_mode: 'app',
    money: feeInYuan,
  }
}
