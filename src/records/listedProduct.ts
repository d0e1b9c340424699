/** A merchant's goods as lists carry it. */
export interface ListedProduct {
  id?: number
  good_img?: string
  good_name?: string
  /** Decimal yuan. */
  good_price?: string | number
  /** What members pay, in percent of the price. */
  vip_scale?: string | number
  good_sales_num?: string | number
}
