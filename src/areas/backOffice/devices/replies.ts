/*
 * Adds the replies and request parameters of the printer and speaker endpoints to the shared API
 * types by declaration merging.
 */
import type { Numeric } from '@/common/numeric'
import type { Device } from './devices'

declare module '@/api/replies' {
  interface Replies {
    'merchant.PeripheralsList': Device[] | null
    'merchant.PeripheralsAdd': null
    'merchant.PeripheralsEditor': null
    'merchant.PeripheralsDel': null
  }

  interface RequestParams {
    'merchant.PeripheralsList': { merchant_message_id: Numeric; page: Numeric; peripherals_type: Numeric }
    'merchant.PeripheralsAdd': {
      merchant_message_id: Numeric
      peripherals_type: Numeric
      peripherals_model: string
      peripherals_number: Numeric
      /** Only sent for printers. */
      peripherals_key?: Numeric
      peripherals_notice: string
      status: Numeric
    }
    'merchant.PeripheralsEditor': Omit<RequestParams['merchant.PeripheralsAdd'], 'peripherals_type'> & {
      id: Numeric
      /**
       * `Omit` has to remove the required type first, because intersecting a required property
       * with an optional one leaves it required. `saveDevice` sends it just for printers.
       */
      peripherals_type?: Numeric
    }
    'merchant.PeripheralsDel': { id: Numeric }
  }
}
