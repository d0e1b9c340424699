import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { farmListTabs } from './monitoredFarm'

/** A farm's ID and name, which the API needs to find the farm's barns and vehicles. */
export interface FarmReference {
  farmId: string
  farm_name: string
}

/** Loads a farm's barns or its vehicles, depending on `typeCode`, which is a code from `farmListTabs`. */
export const loadBarnsOrVehicles = (farm: FarmReference, typeCode: number) =>
  api.merchant.getHouses({ ...farm, house_type: typeCode })

/** Loads the choices for a driver's vehicle. Returns false after an error reply, so that the form offers a retry. */
export async function loadVehicleChoices(farm: FarmReference) {
  const { code, data } = await loadBarnsOrVehicles(farm, farmListTabs.vehicle.code)
  if (code !== 1) return false
  // The server identifies a driver's vehicle by the ID of its camera record. Leave out vehicles without this record.
  const cameraPairs = arrayOrEmpty(data?.data).flatMap(({ deviceCode: cameraPair }) => cameraPair || [])
  return cameraPairs.map(({ id = '', place_name = '' }) => ({ value: id, text: place_name }))
}
