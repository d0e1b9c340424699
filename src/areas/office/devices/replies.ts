/*
 * Merges the replies to the merchant's device calls into the shared `Replies`, and the deletion's
 * parameters into `Asks`.
 */
import type { Numeric } from '@/common/same'
import type { Device } from './devices'

declare module '@/api/replies' {
  interface Replies {
    'merchant.PeripheralsList': Device[] | null
    'merchant.PeripheralsAdd': null
    'merchant.PeripheralsEditor': null
    'merchant.PeripheralsDel': null
  }

  interface Asks {
    'merchant.PeripheralsDel': { id: Numeric }
  }
}
