import type { Numeric } from '@/common/numeric'

declare module '@/api/replies' {
  interface Replies {
    'merchant.Apply': null
  }

  interface RequestParams {
    /** Users who apply again after a rejection send the optional fields only if they have changed them. */
    'merchant.Apply': {
      service_id: Numeric
      top_phone: string
      merchant_name?: string
      customer_phone?: string
      merchant_abbreviation_name: string
      classify_one: Numeric
      classify_two: Numeric
      special_qualification: string
      business_certificate: string
      business_license_img?: string
      business_license_image?: string
      store_interior_img?: string
      door_first_img?: string
      checkstand_img?: string
      /** Front and back of the ID card. `status` is 1 for a picture that replaces an earlier one. */
      id_card_img?: (string | { result: string; status: number })[]
      id_card_number: string
      email: string
      the_contact: string
      business_address: string
      detailed_address: string
      bank_card_type: string
      opening_bank: string
      bank_card_number: string
      cardholder: string
      phone_number: string
      code: string
    }
  }
}
