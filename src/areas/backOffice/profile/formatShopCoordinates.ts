import type { MerchantRecord } from '@/records/merchant'

/** Formats a coordinate with five decimals, which is accurate to about one metre. */
const formatDegrees = (degrees: unknown) => Number(degrees).toFixed(5)

/**
 * Formats a shop's longitude and latitude: "经度:106.56890,纬度:29.53310". If the shop has no coordinates, returns a prompt
 * for the merchant to set them.
 */
export function formatShopCoordinates({ longitude, latitude }: MerchantRecord, { latitudeFirst = false } = {}) {
  const hasCoordinates = Number(longitude) && Number(latitude)
  if (!hasCoordinates) return '立即设置'
  const longitudeText = `经度:${formatDegrees(longitude)}`
  const latitudeText = `纬度:${formatDegrees(latitude)}`
  return latitudeFirst ? `${latitudeText},${longitudeText}` : `${longitudeText},${latitudeText}`
}
