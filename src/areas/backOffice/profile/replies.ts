import type { Numeric } from '@/common/numeric'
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
  }
}

export {}
