import type { PickedPlace } from '@/platform/location'
import { OrderKind } from '@/records/orderKind'
import type { AddressRecord } from '@/records/place'

const digits = '六 七 八 九 十 十一 十二 十三 十四 十五 十六 十七 十八 十九 二十'
export const weights = digits.split(' ').map((digit, index) => ({ text: `${digit}公斤内`, value: index + 6 }))

export const wishes = ['联系我', '需要小票']

/** What the field asks for; the tag is what was tapped on the page before. */
export function placeholderFor(tag?: string) {
  if (!tag) return '输入你要购买的商品，如：到人民路的春风超市买一斤大米；'
  return tag === '取送件' ? '输入取件详细信息，如：到驿站取一个快递，取件号、姓名、电话等；' : `输入你要购买的${tag}`
}

/** All that an errand needs. */
export interface Errand {
  remark: string
  wishes: string[]
  address?: AddressRecord
  place?: PickedPlace
  time: string
  weight: number | ''
}

/** What is missing; of several things the last one is named. */
export function missingIn({ remark, address, place, time, weight }: Errand) {
  const gaps: [missing: boolean, text: string][] = [
    [!remark, '请填写备注'],
    [!address?.id, '请选择收获地址'],
    [!place?.latitude, '请选择送货地址'],
    [!time, '请选择配送时间'],
    [!weight, '请选择商品重量'],
  ]
  return gaps.findLast(([missing]) => missing)?.[1]
}

/** What the fee is asked with, once everything that it depends on is there. */
export const feeQuery = ({ place, address, weight }: Errand) =>
  place?.latitude && place.longitude && address?.id && weight
    ? { lat: place.latitude, lng: place.longitude, address_id: address.id, weight }
    : undefined

/** The errand as it is paid for, at the fee that was quoted. */
export const errandOrder = ({ remark, wishes, address, place, time, weight }: Errand, money: string | number) => ({
  order_type: OrderKind.errand,
  takefood_to_lat: place?.latitude,
  takefood_to_lng: place?.longitude,
  takefood_address: `${place?.name}|${place?.address}`,
  takefood_send_time: time,
  takefood_weight: weight,
  remarks: `${remark},${wishes.join(',')}`,
  address_id: address?.id,
  pay_mode: 'app',
  money,
})
