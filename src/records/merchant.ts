/** A merchant's public record. */
export interface ShopRecord {
  id?: number
  merchant_name?: string
  merchant_img?: string
  merchant_address?: string
  merchant_sketch?: string
  merchant_type?: number
  phone?: string
  lng?: string | number
  lat?: string | number
}

/** The signed-in user's own merchant, as his back office sees it. */
export interface MerchantRecord extends ShopRecord {
  user_id?: number
  /** Application: 1 under review, 2 approved, 3 refused. */
  status?: number
  balance?: string | number
}

/** The user's merchant application. */
export interface MerchantStatusRecord {
  /** 1 under review, 2 approved, 3 refused. */
  status?: number
  /** 0 shop, above 0 supply chain. */
  merchant_type?: number
  jiankong_status?: number
}
