import type { MerchantRecord } from '@/records/merchant'

const formatDegrees = (degrees: unknown) => Number(degrees).toFixed(5)

/**
 * Formats the coordinates of the merchant's shop: "经度:106.56890,纬度:29.53310". If the shop has none, returns a text that
 * asks the merchant to set them.
 */
export function formatShopCoordinates({ longitude, latitude }: MerchantRecord, { latitudeFirst = false } = {}) {
  if (!Number(longitude) || !Number(latitude)) return '立即设置'
  const longitudeText = `经度:${formatDegrees(longitude)}`
  const latitudeText = `纬度:${formatDegrees(latitude)}`
  return latitudeFirst ? `${latitudeText},${longitudeText}` : `${longitudeText},${latitudeText}`
}
