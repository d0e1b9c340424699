import type { Numeric } from '@/common/numeric'
import type { SupplierParams } from '../suppliers'

/** A supplier's income for today, in yuan. */
export interface DailyRevenue {
  merchant_name?: string
  todayAllMoney?: Numeric
  /** Income from deposits. */
  todayAllDeposit?: Numeric
  /** Income from final payments. */
  todayAllSmallBalance?: Numeric
}

/** A statement of a supplier's income. The server formats all times for display. Amounts are in yuan. */
export interface DoorStatement {
  id?: Numeric
  merchantName?: string
  startTime?: string
  endTime?: string
  /** Number of deposits. */
  depositNum?: Numeric
  depositMoney?: Numeric
  /** Number of final payments. */
  smallNum?: Numeric
  smallMoney?: Numeric
  all_num?: Numeric
  all_money?: Numeric
  /** Time at which the statement is printed. */
  time?: string
  /** Name of the manager who prints the statement. */
  adminName?: string
}

/** Statistics about one type of the user's payments, such as paid deposits, in a date range. Amounts are in yuan. */
export interface PaymentStatistics {
  /** Sum of today's payments. */
  today_money?: Numeric
  /** Number of payments. */
  count?: Numeric
  /** Sum of all payments. */
  money?: Numeric
  list?: PaymentStatisticsRow[] | null
}
export interface PaymentStatisticsRow {
  order_number?: string
  order_pay_way?: string
  /** Unix time in seconds. */
  deposit_time?: Numeric
  deposit?: Numeric
  small_balance?: Numeric
  postage?: Numeric
}

/**
 * A payment into or from a dealer's purchase funds. Final payments (`use_type` 2) use the fields `order_pay_wayb`,
 * `small_balance` and `small_balance_time`. All others use `order_pay_way`, `deposit` and `deposit_time`.
 */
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

/** A supplier's message about an order. */
export interface DoorNotice {
  order_id?: Numeric
  title?: string
  msg?: string
  /** Date and time, separated by a space. */
  create_at?: string
}
/** A supplier who has sent messages to the user. */
export interface SupplierThread {
  id?: Numeric
  merchant_name?: string
  merchant_img?: string
  /** Number of unread messages. */
  count?: Numeric
  /** The latest message. */
  lastOne?: Pick<DoorNotice, 'msg' | 'create_at'> | null
}

/** The company details that appear on the user's invoices. */
export interface InvoiceDetails {
  bill_company_name?: string
  bill_company_num?: string
  /** Account number. */
  bill_company_bank?: string
  /** Name of the bank. */
  bill_company_bankname?: string
  bill_company_tel?: string
  bill_company_add?: string
}
/** The company details that appear on one supplier's invoices to the user. */
export interface SupplierInvoiceDetails {
  bill_company_name?: string
  bill_company_num?: string
  /** Name of the bank. In `InvoiceDetails`, the field with this name contains the account number. */
  bill_company_bank?: string
  /** Account number. */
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
    /** Dates have the format "2026-03-05", or are empty. */
    'door.censusDeposit': {
      start_time: string
      end_time: string
      type: Numeric
      merchant_message_id: Numeric
      pinpai: Numeric
    }
    'door.bullInfo': { merchant_message_id: Numeric }
    'door.applyBIllForCompanyDetail': { merchant_id: Numeric }
    'door.applyBIllForCompany': Required<SupplierInvoiceDetails> & { merchant_id: Numeric }
  }
}
