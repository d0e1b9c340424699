/** A type of lorry that shippers can choose for a freight order. Sizes are ranges with a unit, such as "5～6.2米". */
export interface VehicleType {
  /** Name of the vehicle type. */
  car: string
  /** Available vehicle bodies, such as 冷藏 (refrigerated). */
  bodies: readonly string[]
  /** Length of the cargo area. */
  xiangchang: string
  /** Maximum load. */
  zaizhong: string
  /** Cargo volume. */
  zaifang: string
}

type VehicleSizes = [name: string, length: string, maxLoad: string, volume: string]

const standardSizes: VehicleSizes[] = [
  ['小货车', '3.0～3.7米', '1～1.5吨', '7.2～9.6方'],
  ['3米8', '3.8～4.1米', '1.5～2.0吨', '12.3～18.9方'],
  ['中货', '3.8～4.3米', '1.5～2.0吨', '12.3～18.9方'],
  ['5米2', '5～6.2米', '2.0～6.0吨', '21.0～28.6方'],
  ['6米8', '6.4～7.2米', '6.0～10.0吨', '35.3～43.2方'],
  ['7米6', '7.3～7.8米', '8.0～12.0吨', '42.0～48.7方'],
  ['9米6', '9～9.8米', '10.0～18.0吨', '51.8～61.2方'],
  ['13米', '11.7～15米', '18.0～32.0吨', '67.3～81.1方'],
  ['15米', '15～15.9米', '25.0～35.0吨', '90.0～103.4方'],
  ['17米5', '16～17.5米', '25.0～35.0吨', '100.0～137.2方'],
  ['牲畜专用厢式车9米6', '9～9.8米', '10.0～18.0吨', '51.8～61.2方'],
  ['牲畜专用厢式车13米', '11.7～15米', '18.0～32.0吨', '67.3～81.1方'],
  ['牲畜专用厢式车16米', '15～16.5米', '25.0～35.0吨', '90.0～103.4方'],
  ['牲畜专用厢式车17米5', '16～17.5米', '25.0～35.0吨', '100.0～137.2方'],
]
const refrigeratedSizes: VehicleSizes[] = [
  ['冷藏车4米2', '3.8～4.3米', '1.5～2.0吨', '12.3～19.8方'],
  ['冷藏车5米2', '5～6.2米', '2.0～6.0吨', '21.0～28.6方'],
  ['冷藏车6米8', '6.4～7.2米', '6.0～10.0吨', '35.3～43.2方'],
  ['冷藏车7米6', '7.3～7.8米', '8.0～12.0吨', '42.0～48.7方'],
  ['冷藏车9米6', '9～9.8米', '10.0～18.0吨', '51.8～61.2方'],
  ['冷藏车13米', '12米～13米', '20.0～30.0吨', '70.0～85.0方'],
  ['冷藏车13米6', '12～13.4米', '25.0～30.0吨', '80.0～85.0方'],
  ['冷藏车15米', '13.75～15米', '25.0～30.0吨', '85.0～90.0方'],
]

/** Creates a vehicle type for each size. The server requires these field names. */
const createVehicleTypes = (bodies: readonly string[], sizes: readonly VehicleSizes[]): VehicleType[] =>
  sizes.map(([name, length, maxLoad, volume]) => ({
    car: name,
    bodies,
    xiangchang: length,
    zaizhong: maxLoad,
    zaifang: volume,
  }))

export const vehicleTypes = [
  ...createVehicleTypes(['厢式', '高栏', '平板'], standardSizes),
  ...createVehicleTypes(['冷藏', '冷冻', '常温'], refrigeratedSizes),
]

/** Returns the vehicle type with this name, or undefined if there is none. */
export const findVehicleType = (name: string) => vehicleTypes.find((vehicleType) => vehicleType.car === name)

/** When the shipper pays the driver: in advance, on delivery, when the signed receipt comes back, or monthly. */
export const freightPaymentTerms = ['现付', '到付', '回单结', '月结']
