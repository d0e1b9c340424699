import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import type { FeaturedShop, FeaturedShopDetail } from './featuredShop'

interface ShopListParams {
  latitude: Numeric
  longitude: Numeric
  classify_two: Numeric
  page: Numeric
  keyword: string
}

declare module '@/api/replies' {
  interface Replies {
    'user.index_getGasList': { data?: MerchantListRow[] | null } | null
    'merchant.getMerFromType': MerchantListRow[] | null
    'merchant.dailyFresh': MerchantListRow[] | null
    'merchant.getExploreShop': FeaturedShop[] | null
    'merchant.getExploreShopDetail': FeaturedShopDetail | null
    /** Data for the short application form for new merchants. */
    'merchant.getWebClassfiyTwo': {
      /** The business categories that applicants can choose from. */
      classffiy_two?: { id: number; name?: string }[] | null
      /** The merchant agreement, which applicants have to accept. */
      xieyi?: { title?: string; details?: string } | null
    } | null
  }

  interface RequestParams {
    'merchant.getMerFromType': {
      page: Numeric
      key: string
      merchant_name?: string
      order_by?: string
      longitude?: Numeric
      latitude?: Numeric
    }
    'merchant.dailyFresh': { page: Numeric; keywords: string; longitude: Numeric; latitude: Numeric }
    'merchant.getExploreShop': { page: Numeric; keywords: string }
    'merchant.getExploreShopDetail': { page: Numeric; id: Numeric }
    'merchant.webApply': {
      phone_number: string
      code: string
      business_license_img: string
      store_interior_img: string
      door_first_img: string
      checkstand_img: string
      merchant_name: string
      customer_phone: string
      classify_two: Numeric
    }
    /** Returns all kinds of shops, despite its name. The list of hospitals leaves out some fields. */
    'user.index_getGasList':
      | ShopListParams
      | (ShopListParams & { classify_one: Numeric; order_by: string; number: string })
  }
}
