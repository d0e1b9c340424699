import type { Carrier } from '@/records/freight'

/** The profile of a freight driver. Each photo field contains the path of an uploaded picture. */
export interface DriverProfile extends Carrier {
  /** Photo of the front of the driver's ID card. */
  card_a?: string
  /** Photo of the back of the driver's ID card. */
  card_b?: string
  /** Photo of the driving licence. */
  jiashi?: string
  /** Photo of the vehicle registration document. */
  xingshi?: string
  /** Photo of the number plate. */
  car?: string
  /** Photo of any other document. */
  other?: string
}
