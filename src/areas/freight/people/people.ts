import type { Carrier } from '@/records/freight'

/** Whose address it is, or for whom a contact is chosen; pages hand it on as `type`. */
export const party = { sender: 1, consignee: 2, driver: 3 } as const

/** What a driver tells about himself, with photos of his papers as stored paths. */
export interface DriverProfile extends Carrier {
  card_a?: string
  card_b?: string
  jiashi?: string
  xingshi?: string
  car?: string
  other?: string
}
