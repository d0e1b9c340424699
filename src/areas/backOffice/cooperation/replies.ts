import type { Numeric } from '@/common/numeric'

/** A service provider, who brings merchants to the platform and earns a commission on the merchants' sales. */
export interface ServiceProviderRecord {
  service_name?: string
  /** The provider's phone number, sometimes prefixed with a letter. */
  service_login_name?: string
  /** Number of the bank card that receives withdrawals. */
  cash_card_no?: string
  /** Path of the QR code for recruiting new merchants. */
  code_url?: string
}

/** A service provider's account, and the sales figures of the provider's merchants. Amounts are in yuan. */
export interface ProviderCentreData {
  service?: ServiceProviderRecord | null
  today_money?: Numeric
  month_money?: Numeric
  /** Number of merchants who have sold something today. */
  today_count?: Numeric
  /** Number of merchants who have sold something this month. */
  month_count?: Numeric
  /** Total number of the provider's merchants. */
  total_count?: Numeric
}

/** A service provider's monthly bill. Amounts are in yuan. */
export interface ServiceBillRecord {
  id?: number
  bill_number?: string
  /** 1: the provider still has to confirm the bill, 2: confirmed, 3: disputed. */
  status?: Numeric
  create_time?: string
  /** Total sales of the provider's merchants. */
  trade_money?: Numeric
  commission?: Numeric
  taxes?: Numeric
  title?: string
  /** The commission after taxes. */
  final_money?: Numeric
}

/** An advertisement that the platform shows for a merchant. */
export interface MerchantAdPlan {
  id?: number
  image?: string
  /** Place in the app where the advertisement is shown, such as the home page. */
  description?: string
  /** Page that a tap on the advertisement opens. */
  url?: string
  create_time?: string
  /** How many times the advertisement is shown in total. */
  num?: Numeric
  /** How many more times the advertisement will be shown. */
  stock?: Numeric
  /** Number of taps on the advertisement. */
  check_num?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    /** The server returns an error if the user isn't a service provider. */
    'Service.serviceCenter': ProviderCentreData | null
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
