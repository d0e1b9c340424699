import type { SupplierParams } from '../suppliers'
import type { Numeric } from '@/common/numeric'

/** What a supplier took in today, in yuan. */
export interface DailyRevenue {
  merchant_name?: string
  todayAllMoney?: Numeric
  todayAllDeposit?: Numeric
  todayAllSmallBalance?: Numeric
}

/** What a supplier was paid in a span of time. The server chooses the span; all is ready to read. */
export interface DoorStatement {
  id?: Numeric
  merchantName?: string
  startTime?: string
  endTime?: string
  depositNum?: Numeric
  depositMoney?: Numeric
  smallNum?: Numeric
  smallMoney?: Numeric
  all_num?: Numeric
  all_money?: Numeric
  /** When it is printed, and by whom. */
  time?: string
  adminName?: string
}

/** Payments of one kind, between two days. */
export interface PaymentStatistics {
  today_money?: Numeric
  count?: Numeric
  money?: Numeric
  list?: PaymentStatisticsRow[] | null
}
export interface PaymentStatisticsRow {
  order_number?: string
  order_pay_way?: string
  /** Unix seconds. */
  deposit_time?: Numeric
  deposit?: Numeric
  small_balance?: Numeric
  postage?: Numeric
}

/** Money of a dealer's purchase funds: of a deposit (`use_type` 1) or of a rest (2), each in fields of its own. */
export interface PurchaseFundEntry {
  id?: Numeric
  use_type?: Numeric
  deposit?: Numeric
  deposit_time?: Numeric
  order_pay_way?: string
  small_balance?: Numeric
  small_balance_time?: Numeric
  order_pay_wayb?: string
}

/** What a supplier tells about an order. */
export interface DoorNotice {
  order_id?: Numeric
  title?: string
  msg?: string
  /** Date and time, with a blank between. */
  create_at?: string
}
/** A supplier who has written, with his last notice. */
export interface SupplierThread {
  id?: Numeric
  merchant_name?: string
  merchant_img?: string
  /** Notices not read yet. */
  count?: Numeric
  lastOne?: Pick<DoorNotice, 'msg' | 'create_at'> | null
}

/** To whom invoices are made out. `bill_company_bank` is the account here. */
export interface InvoiceDetails {
  bill_company_name?: string
  bill_company_num?: string
  bill_company_bank?: string
  bill_company_bankname?: string
  bill_company_tel?: string
  bill_company_add?: string
}
/** What one supplier needs to make out invoices to a company. `bill_company_bank` is the bank here. */
export interface SupplierInvoiceDetails {
  bill_company_name?: string
  bill_company_num?: string
  bill_company_bank?: string
  bill_company_bank_num?: string
  bill_company_add?: string
  bill_company_phone?: string
}

declare module '@/api/replies' {
  interface Replies {
    'door.bossMerchantInfo': DailyRevenue | null
    'door.merchantPrintLog': DoorStatement | null
    'door.merchantPrintLogP': null
    'door.censusDeposit': PaymentStatistics | null
    'door.moneyLog': PurchaseFundEntry[] | null
    'door.userMsg': SupplierThread[] | null
    'door.userMsgList': DoorNotice[] | null
    'door.saleInfo': MsgPayload<{ merchant_name?: string; staff_name?: string }>
    'door.bullInfo': InvoiceDetails | null
    'door.applyBIllForCompanyDetail': SupplierInvoiceDetails | null
    'door.applyBIllForCompany': null
    'door.loan': null
    'user.applyLoanZx': null
  }

  interface RequestParams {
    'door.bossMerchantInfo': { merchant_message_id: Numeric }
    'door.merchantPrintLog': { type: Numeric }
    'door.merchantPrintLogP': { id: Numeric }
    'door.moneyLog': { page: Numeric; type: Numeric }
    'door.userMsgList': SupplierParams
    'door.loan': { money: string }
    'user.applyLoanZx': {
      loan_money: string
      loan_address: string
      loan_name: string
      loan_mobile: string
      loan_company: string
    }
  }
}
