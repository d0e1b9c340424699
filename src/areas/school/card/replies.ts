import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type {
  BashuTransaction,
  BashuStudent,
  CampusNotice,
  DlTransaction,
  DlStudent,
  DonglTransaction,
  DonglStudent,
  PlatformTransaction,
  PlatformStudent,
  SchoolFee,
  SxTransaction,
  SxStudent,
} from './records'

/** Data that the server nests in a second `data` field. */
type Nested<Data> = { data?: Data | null } | null

// The Dongl and the Fengx card system have the same API.
type DonglCardParams = { fueling_id: Numeric; acc_no: string }
type DonglPeriodParams = { acc_no: string; start_time: Numeric; end_time: Numeric }

interface TopUpParams {
  student_name: string
  school_name: string
  money: Numeric
  pay_mode: string
  /** URL to which the mini program sends the payment request. */
  pay_url?: string
}

interface SchoolFeeParams {
  order_type: typeof OrderKind.schoolFee
  shop_id: Numeric
  payment_id: Numeric
  school_sc_code: Numeric
  pay_mode: string
}

declare module '@/api/replies' {
  interface Replies {
    'school.SXSearchStudent': SxStudent | null
    'school.SXStudentPayDetail': { OUT?: SxTransaction | SxTransaction[] | null } | null
    'school.DLSearchStudent': Nested<DlStudent>
    'school.DLSearchPay': Nested<{ list?: DlTransaction[] | null }>
    'school.DLdoPay': Nested<{ recId?: number | string }>
    'school.DonLSearchStudent': Nested<DonglStudent>
    'school.DonLSearchPay': Nested<{ JYdetail?: DonglTransaction | DonglTransaction[] | null }>
    'school.FengxSearchStudent': Nested<DonglStudent>
    'school.FengxSearchPay': Nested<{ JYdetail?: DonglTransaction | DonglTransaction[] | null }>
    'school.searchBashuStudent': { info?: { obj?: BashuStudent | null } | null } | null
    'school.shearBashuLog': { info?: { objs?: BashuTransaction[] | null } | null } | null
    'school.QgetMoney': PlatformStudent | null
    'school.Qorderdetail': Nested<PlatformTransaction[]>
    /** WeChat payment parameters. */
    'school.SchoolWx_DoPay': Nested<Record<string, unknown>>
    'school.searchPaymentOrderb': SchoolFee[] | null
    'school.searchPaymentOrderJlb': SchoolFee[] | null
    'school.getPaymentDetail': SchoolFee | null
    'school.getPaymentDetailJlb': SchoolFee | null
    'school.NoticeList': CampusNotice[] | null
  }

  interface RequestParams {
    'school.SXSearchStudent': { acc_no: string; acc_pwd: string }
    'school.SXStudentPayDetail': { acc_no: string; acc_pwd: string; start_time: Numeric; end_time: Numeric }
    'school.DLSearchStudent': { fueling_id: Numeric; acc_no: string }
    'school.DLSearchPay': { acc_no: Numeric; start_time: Numeric; end_time: Numeric }
    'school.searchBashuStudent': { school_id: Numeric; acc_no: string }
    'school.shearBashuLog': { custId: Numeric; custMemberId: Numeric }
    'school.QgetMoney': { sc_code: string; code: string }
    'school.Qorderdetail': { sc_code: string; code: string; start: Numeric; end: Numeric }
    'school.searchPaymentOrderb': { merchant_id: Numeric; name: string }
    'school.searchPaymentOrderJlb': { merchant_id: Numeric; name: string }
    'school.getPaymentDetail': { payment_orderid: Numeric }
    'school.getPaymentDetailJlb': { payment_orderid: Numeric }
    'school.Qreport': { sc_code: string; code: string }
    'school.DLstudentLost': { acc_no: Numeric; fueling_id: Numeric }
    'school.SXStudentLost': { acc_no: string; acc_pwd: string }
    'school.guashiToBashu': {
      school_id: Numeric
      acc_no: Numeric
      custMemberId: Numeric
      acctType: Numeric
      cardId: Numeric
      acctIdx: Numeric
    }
    'school.DonLSearchStudent': DonglCardParams
    'school.DonLSearchPay': DonglPeriodParams
    'school.DonLstudentLost': DonglCardParams
    'school.FengxSearchStudent': DonglCardParams
    'school.FengxSearchPay': DonglPeriodParams
    'school.FengxstudentLost': DonglCardParams
    /** Reserves a top-up in the DL card system. */
    'school.DLdoPay': { fueling_id: Numeric; use_type: Numeric; price: Numeric; idcard: Numeric }
    /** Pays for a top-up in one of the card systems that schools run themselves. */
    'school.SchoolWx_DoPay': TopUpParams & {
      /** Merchant id of the school. */
      fueling_id: Numeric
      use_type: Numeric
      /** See `schoolType` in `cardSystems.ts`. */
      school_type: Numeric
      land_acc: string
      acc_no: Numeric
      price: Numeric
      /** ID of the reservation, only for the DL card system. */
      recid?: Numeric
    }
  }

  interface PaymentParams {
    /** Top-up of a card in the Bashu card system or in the platform's own. */
    schoolCardTopUp: TopUpParams & {
      order_type: typeof OrderKind.schoolCard
      openid: string
      shop_id: Numeric
      school_sc_code: string
      school_code: Numeric
    }
    schoolFee: SchoolFeeParams | (SchoolFeeParams & { money: Numeric; pay_url: string })
    /** A fee for the school with its own payment API. */
    separateSchoolFee: { orderid: Numeric; openid: string; jlb: string }
  }
}
