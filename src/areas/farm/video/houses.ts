import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { houseKinds } from './farms'

export interface FarmName {
  farmId: string
  farm_name: string
}

export const housesOf = (farm: FarmName, house_type: Numeric) => api.merchant.getHouses({ ...farm, house_type })

/** The vehicles that a driver can be given. Who gets none to choose from sees that in the picker. */
export async function vehicleChoices(farm: FarmName) {
  const { code, data } = await housesOf(farm, houseKinds.vehicle.code)
  if (code !== 1) return false
  const pairs = arrayOrEmpty(data?.data).flatMap(({ deviceCode }) => deviceCode || [])
  return pairs.map(({ id = '', place_name = '' }) => ({ value: id, text: place_name }))
}
