import type { MerchantRecord } from '@/records/merchant'

const five = (degrees: unknown) => Number(degrees).toFixed(5)

/** Where the shop stands on the map, as its owner reads it. */
export const spotText = ({ longitude, latitude }: MerchantRecord, latitudeFirst = false) => {
  if (!Number(longitude) || !Number(latitude)) return '立即设置'
  const parts = [`经度:${five(longitude)}`, `纬度:${five(latitude)}`]
  return (latitudeFirst ? parts.toReversed() : parts).join(',')
}
