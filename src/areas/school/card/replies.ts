import type { Numeric } from '@/common/numeric'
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
  }
}
