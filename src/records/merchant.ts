import type { Numeric } from '@/common/numeric'
import type { ListedProduct } from './listedProduct'

/** Public data of a merchant's shop. */
export interface ShopRecord {
  id?: number
  /** Name of the shop. Some shops only have a `merchant_name`. */
  shop_name?: string
  merchant_name?: string
  merchant_img?: string
  /** More images of the shop, separated by ",". */
  merchant_imgs?: string
  merchant_address?: string
  merchant_city_address?: string
  /** One-line description of the shop. */
  merchant_sketch?: string
  /** Introduction as plain text. */
  merchant_introduce?: string
  /** Detailed introduction as HTML. */
  merchant_detail?: string | null
  merchant_phone?: string | number
  /** Phone number for customers. If empty, customers call `merchant_phone`. */
  customer_phone?: string | number
  latitude?: string | number
  longitude?: string | number
  /** Number of sales. */
  shop_sales_num?: string | number
  /** Share of positive reviews, in percent. */
  discuss_star?: string | number
  /** Average rating. */
  avg?: string | number
  /** Id of the shop's main category on the platform. */
  classify_one?: string | number
  /** Id of the shop's subcategory on the platform. */
  classify_two?: string | number
  /** 2: the shop accepts takeaway orders. */
  takefood_status?: string | number
  /** "0.00": the shop charges no packaging fee for takeaways. The app ignores any other amount. */
  takefood_bz?: string
  /** Delivery options, one digit each. 1: delivery by post, 2: pickup in the shop. */
  take_goods?: string | number
  /** 1: the shop accepts stored-value cards. */
  user_card_status?: string | number
  /** Any value except 0: customers can't pay large orders with WeChat. */
  niu_ka?: string | number
  /** 1: the shop accepts city vouchers. */
  consume_status?: string | number
  /** How the shop takes part in the city voucher programme. 1: as a big supermarket, 2: as an ordinary shop. */
  consume_type?: string | number
  /** 1: customers can become members of the shop. */
  member_status?: string | number
  /** 2: customers pay in the operator's WeChat mini program instead of the app. */
  pay_type?: string | number
  /** Schools only: the school's code in the campus card system. */
  school_code?: string
  /** 1: the app shows a notice when a customer opens the shop. */
  tan?: string | number
  merchant_type?: number
  phone?: string
  lng?: string | number
  lat?: string | number
}

/** A merchant in a list of merchants. The server only sends the fields that the list shows. */
export interface MerchantListRow extends ShopRecord {
  /** Tags, separated by "/". */
  merchant_label?: string
  /** Distance from the user as display text, such as "1.2km". */
  distance?: string
  goods?: ListedProduct[] | null
  /**
   * Link that opens when the user taps on the merchant. If empty, the app opens the page where the user pays the
   * merchant.
   */
  merchant_url?: string
  /** Schools only. 1: the school uses the campus card system called Bashu. */
  bashu?: Numeric
}

/** The signed-in user's own shop, including private data that only the merchant can see. */
export interface MerchantRecord extends ShopRecord {
  user_id?: number
  /** Status of the merchant application. 1: under review, 2: approved, 3: refused. */
  status?: number
  /** Name of the person who applied. */
  username?: string
  balance?: string | number
  /** Amount that the merchant can withdraw. */
  born_balance?: string | number
  /** Today's income, before fees. */
  today_born_balance?: string | number
  /** Number of new reviews. */
  count?: string | number
  /** 1: the merchant starts each withdrawal manually. Any other value: withdrawals are automatic. */
  automatic_cash?: string | number
  /** Number of the bank card that receives withdrawals. */
  cash_card_no?: string
  /** Owner of the bank card. 1: a person, 2: a company. */
  cash_card_type?: string | number
  cash_holder_name?: string
  cash_bank_name?: string
  /** 0: the shop has no QR code for payments yet. */
  collect_status?: string | number
  cashier_id?: string | number
  /** 2: the shop can accept payments from the wallets of the talent portal. */
  merchant_personnel?: string | number
  /** Price for the shop's members, as a percentage of the regular price. */
  merchant_good_discount?: string | number
  /** Price for customers who pay with the shop's QR code, as a percentage of the regular price. */
  merchant_us_card_issuing?: string | number
  /** The merchant application with its documents. */
  intoa?: MerchantStatusRecord | null
}

/** A user's application to become a merchant. */
export interface MerchantStatusRecord {
  id?: Numeric
  /** 1: under review, 2: approved, 3: refused. */
  status?: number
  /** 0: ordinary shop. Higher numbers: business in the supply chain for doors. */
  merchant_type?: number
  /** Video monitoring. 2: the merchant's transport fleet has cameras, 3: the merchant's cattle farms have cameras. */
  jiankong_status?: number
  /** Id of the service provider who referred the applicant. */
  service_id?: Numeric | null
  /** Phone number of the person who referred the applicant. */
  top_phone?: Numeric | null
  merchant_name?: string
  merchant_abbreviation_name?: string
  customer_phone?: Numeric
  classify_one?: { id?: Numeric; name?: string } | null
  classify_two?: { id?: Numeric; name?: string } | null
  special_qualification?: string
  business_certificate?: string
  /** Photo of the business licence. */
  business_license_img?: string
  /** Photo of the business permit. Not to be confused with the licence in `business_license_img`. */
  business_license_image?: string
  store_interior_img?: string
  /** Photo of the shop front. */
  door_first_img?: string
  /** Photo of the checkout counter. */
  checkstand_img?: string
  /** Photos of the front and back of the ID card, separated by ",". */
  id_card_img?: string | null
  id_card_number?: string
  email?: string
  /** Name of the contact person. */
  the_contact?: string
  business_address?: string
  detailed_address?: string
  /** Owner of the bank account: 个人 (a person) or 企业 (a company). */
  bank_card_type?: string
  /** Code or name of the bank. */
  opening_bank?: string
  bank_card_number?: Numeric
  cardholder?: string
  phone_number?: Numeric | null
}
