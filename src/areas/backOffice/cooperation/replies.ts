import type { Numeric } from '@/common/numeric'

/** Somebody who has brought merchants to the platform, and earns with what they sell. */
export interface ServiceProviderRecord {
  service_name?: string
  /** A phone number, sometimes with a letter before it. */
  service_login_name?: string
  /** Of the card that money is paid out to. */
  cash_card_no?: string
  /** Stored path of the code by which he brings new ones. */
  code_url?: string
}

/** He and his merchants' trade: yuan, and with how many of them. */
export interface ServiceCentreData {
  service?: ServiceProviderRecord | null
  today_money?: Numeric
  month_money?: Numeric
  today_count?: Numeric
  month_count?: Numeric
  total_count?: Numeric
}

/** What he earned in a month. */
export interface ServiceBillRecord {
  id?: number
  bill_number?: string
  /** 1 to be confirmed, 2 confirmed, 3 disputed. */
  status?: Numeric
  create_time?: string
  trade_money?: Numeric
  commission?: Numeric
  taxes?: Numeric
  title?: string
  final_money?: Numeric
}

/** An advertisement that the platform runs for a merchant's shop. */
export interface MerchantAdPlan {
  id?: number
  image?: string
  /** Where it is shown. */
  description?: string
  /** Where it leads. */
  url?: string
  create_time?: string
  /** How often it is to be shown, how often still, and how often somebody tapped on it. */
  num?: Numeric
  stock?: Numeric
  check_num?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    /** Refuses everybody who is no service provider. */
    'Service.serviceCenter': ServiceCentreData | null
    'Service.ServiceBill': ServiceBillRecord[] | null
    'Service.doServiceBill': null
    'Service.serviceInformation': null
    'merchant.admerchant_list': MerchantAdPlan[] | null
  }

  interface RequestParams {
    'Service.doServiceBill': { id: Numeric; status: Numeric }
    'Service.serviceInformation': { address: Numeric; name: string; mobile: string; mobileb: string }
  }
}
