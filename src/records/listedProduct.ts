/** The fields of a merchant's product that every product list contains. */
export interface ListedProduct {
  id?: number
  good_img?: string
  good_name?: string
  /** Regular price in yuan. */
  good_price?: string | number
  /** Price for platform members, as a percentage of the regular price. */
  vip_scale?: string | number
  /** Number of units sold. */
  good_sales_num?: string | number
}
