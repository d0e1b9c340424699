import type { Numeric } from '@/common/numeric'
import type { ListedProduct } from './listedProduct'

/** A merchant's public record. */
export interface ShopRecord {
  id?: number
  /** What stands over the door; some shops only have the merchant's name. */
  shop_name?: string
  merchant_name?: string
  merchant_img?: string
  /** Further pictures, joined with ",". */
  merchant_imgs?: string
  merchant_address?: string
  merchant_city_address?: string
  merchant_sketch?: string
  merchant_introduce?: string
  /** All that he says about himself; HTML. */
  merchant_detail?: string | null
  merchant_phone?: string | number
  /** For customers; where it is empty they call the merchant's. */
  customer_phone?: string | number
  latitude?: string | number
  longitude?: string | number
  shop_sales_num?: string | number
  /** Good reviews, in percent. */
  discuss_star?: string | number
  /** Average score of its reviews. */
  avg?: string | number
  /** Classes of the platform that the shop belongs to. */
  classify_one?: string | number
  classify_two?: string | number
  /** 2: takes takeaway orders. */
  takefood_status?: string | number
  /** "0.00": packs takeaways for nothing. */
  takefood_bz?: string
  /** How orders are delivered, a digit each: 1 sent, 2 fetched. */
  take_goods?: string | number
  /** 1: takes stored-value cards. */
  user_card_status?: string | number
  /** Limits orders paid by WeChat. */
  niu_ka?: string | number
  /** 1: takes city vouchers; `consume_type` 1 as a big supermarket, 2 as an ordinary shop. */
  consume_status?: string | number
  consume_type?: string | number
  /** 1: has members. */
  member_status?: string | number
  /** 2: WeChat is paid in the operator's mini program, not in the app. */
  pay_type?: string | number
  /** Of a school: how its card system and its fees name it. */
  school_code?: string
  /** 1: a notice pops up when the shop is opened. */
  tan?: string | number
  merchant_type?: number
  phone?: string
  lng?: string | number
  lat?: string | number
}

/** A merchant as lists carry it; each list fills what it shows. */
export interface MerchantListRow extends ShopRecord {
  /** Tags, joined with "/". */
  merchant_label?: string
  /** As the server words it, such as "1.2km". */
  distance?: string
  goods?: ListedProduct[] | null
  /** Opens in place of the page that is usual for its class. */
  merchant_url?: string
  /** Of a school: 1 when its cards live in the Bashu system. */
  bashu?: Numeric
}

/** The signed-in user's own merchant, as his back office sees it. */
export interface MerchantRecord extends ShopRecord {
  user_id?: number
  /** Application: 1 under review, 2 approved, 3 refused. */
  status?: number
  /** The applicant's name. */
  username?: string
  balance?: string | number
  /** What can be paid out; `today…`: what came in today. */
  born_balance?: string | number
  today_born_balance?: string | number
  /** New reviews. */
  count?: string | number
  /** 1: money is paid out by hand, otherwise by itself. */
  automatic_cash?: string | number
  cash_card_no?: string
  /** 1 personal, 2 of a company. */
  cash_card_type?: string | number
  cash_holder_name?: string
  cash_bank_name?: string
  /** 0: customers can't pay by the shop's code yet. */
  collect_status?: string | number
  cashier_id?: string | number
  /** 2: may collect for talent services. */
  merchant_personnel?: string | number
  /** What members pay, in whole percent. */
  merchant_good_discount?: string | number
  merchant_us_card_issuing?: string | number
  /** His application, with its papers. */
  intoa?: MerchantStatusRecord | null
}

/** The user's merchant application. */
export interface MerchantStatusRecord {
  id?: Numeric
  /** 1 under review, 2 approved, 3 refused. */
  status?: number
  /** 0 shop, above 0 supply chain. */
  merchant_type?: number
  jiankong_status?: number
  /** Who brought the applicant: a service provider, or somebody by his phone. */
  service_id?: Numeric | null
  top_phone?: Numeric | null
  merchant_name?: string
  merchant_abbreviation_name?: string
  customer_phone?: Numeric
  classify_one?: { id?: Numeric; name?: string } | null
  classify_two?: { id?: Numeric; name?: string } | null
  special_qualification?: string
  business_certificate?: string
  business_license_img?: string
  /** The permit, not the licence. */
  business_license_image?: string
  store_interior_img?: string
  door_first_img?: string
  checkstand_img?: string
  /** Front and back, joined with ",". */
  id_card_img?: string | null
  id_card_number?: string
  email?: string
  the_contact?: string
  business_address?: string
  detailed_address?: string
  /** 个人 or 企业. */
  bank_card_type?: string
  /** Code or name. */
  opening_bank?: string
  bank_card_number?: Numeric
  cardholder?: string
  phone_number?: Numeric | null
}
