import type { InvoiceDetails } from '@/areas/doors/account/replies'
import type { Numeric } from '@/common/numeric'
import type { MerchantRecord } from '@/records/merchant'
declare module '@/api/replies' {
  interface Replies {
    'merchant.MerchantEditor': null
    'merchant.intoEdit': null
    'door.upBill': null
    'user.upMeraddress': null
    /** Path of the QR code for becoming a member of the shop. The API server hosts this picture, not the image host. */
    'merchant_member.makeMerchantCode': string | null
  }

  interface RequestParams {
    'merchant.intoEdit': {
      id: Numeric
      business_license_img: string
      store_interior_img: string
      door_first_img: string
      checkstand_img: string
      id_card_img: string
    }
    'user.upMeraddress': {
      merchant_address: string
      latitude: Numeric
      longitude: Numeric
      merchant_message_id: Numeric
    }
    /** Only the changed fields of the shop, or a bank card if `is_bank` is 1. */
    'merchant.MerchantEditor': Partial<MerchantRecord> & { is_bank?: Numeric; mobile?: string; code?: string }
    'door.upBill':
      | Required<InvoiceDetails>
      | (Required<InvoiceDetails> & {
          bill_type: string
          bill_content: string
          bill_taitou: string
          bill_company_email: string
        })
  }
}

export {}
