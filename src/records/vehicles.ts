/** A kind of lorry: its boxes, and their length, load and volume as orders tell them. */
export interface VehicleType {
  car: string
  bodies: readonly string[]
  xiangchang: string
  zaizhong: string
  zaifang: string
}

const common = ['厢式', '高栏', '平板']
const cooled = ['冷藏', '冷冻', '常温']

const vehicle =
  (bodies: readonly string[]) =>
  ([car, xiangchang, zaizhong, zaifang]: [string, string, string, string]): VehicleType => ({
    car,
    bodies,
    xiangchang,
    zaizhong,
    zaifang,
  })

const commonTypes: [string, string, string, string][] = [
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
const cooledTypes: [string, string, string, string][] = [
  ['冷藏车4米2', '3.8～4.3米', '1.5～2.0吨', '12.3～19.8方'],
  ['冷藏车5米2', '5～6.2米', '2.0～6.0吨', '21.0～28.6方'],
  ['冷藏车6米8', '6.4～7.2米', '6.0～10.0吨', '35.3～43.2方'],
  ['冷藏车7米6', '7.3～7.8米', '8.0～12.0吨', '42.0～48.7方'],
  ['冷藏车9米6', '9～9.8米', '10.0～18.0吨', '51.8～61.2方'],
  ['冷藏车13米', '12米～13米', '20.0～30.0吨', '70.0～85.0方'],
  ['冷藏车13米6', '12～13.4米', '25.0～30.0吨', '80.0～85.0方'],
  ['冷藏车15米', '13.75～15米', '25.0～30.0吨', '85.0～90.0方'],
]

/** What freight can be sent with. */
export const vehicleTypes = [...commonTypes.map(vehicle(common)), ...cooledTypes.map(vehicle(cooled))]
export const findVehicleType = (car: string) => vehicleTypes.find((one) => one.car === car)

/** When the freight is paid. */
export const freightPaymentTerms = ['现付', '到付', '回单结', '月结']
