import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { houseTypes } from './monitoredFarm'

/** ID and name of a farm. Requests about its barns and vehicles need both. */
export interface FarmReference {
  farmId: string
  farm_name: string
}

/** Loads either the barns or the vehicles of a farm. */
export const loadFarmHouses = (farm: FarmReference, typeCode: number) =>
  api.merchant.getHouses({ ...farm, house_type: typeCode })

/**
 * Loads the vehicles that can be assigned to a driver. Returns false if the server refuses the request, so that the
 * form can offer a retry.
 */
export async function loadVehicleChoices(farm: FarmReference) {
  const { code, data } = await loadFarmHouses(farm, houseTypes.vehicle.code)
  if (code !== 1) return false
  // The server identifies a vehicle by the ID of its cameras.
  const cameraPairs = arrayOrEmpty(data?.data).flatMap(({ deviceCode }) => deviceCode || [])
  return cameraPairs.map(({ id = '', place_name = '' }) => ({ value: id, text: place_name }))
}
