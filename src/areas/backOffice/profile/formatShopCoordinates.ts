import type { MerchantRecord } from '@/records/merchant'

const roundDegrees = (degrees: unknown) => Number(degrees).toFixed(5)

/** Formats the coordinates of the merchant's shop: "经度:106.56890,纬度:29.53310". */
export function formatShopCoordinates({ longitude, latitude }: MerchantRecord, { latitudeFirst = false } = {}) {
  if (!Number(longitude) || !Number(latitude)) return '立即设置'
  const longitudeText = `经度:${roundDegrees(longitude)}`
  const latitudeText = `纬度:${roundDegrees(latitude)}`
  return latitudeFirst ? `${latitudeText},${longitudeText}` : `${longitudeText},${latitudeText}`
}
