import type { Numeric } from '@/common/numeric'
import type {
  BashuEntry,
  BashuPupil,
  CampusNotice,
  DlEntry,
  DlPupil,
  DonglEntry,
  DonglPupil,
  OwnEntry,
  OwnPupil,
  SchoolFee,
  SxEntry,
  SxPupil,
} from './records'

/** Card systems put what they know into an envelope of their own. */
type Within<Data> = { data?: Data | null } | null

declare module '@/api/replies' {
  interface Replies {
    'school.SXSearchStudent': SxPupil | null
    'school.SXStudentPayDetail': { OUT?: SxEntry | SxEntry[] | null } | null
    'school.DLSearchStudent': Within<DlPupil>
    'school.DLSearchPay': Within<{ list?: DlEntry[] | null }>
    'school.DLdoPay': Within<{ recId?: number | string }>
    'school.DonLSearchStudent': Within<DonglPupil>
    'school.DonLSearchPay': Within<{ JYdetail?: DonglEntry | DonglEntry[] | null }>
    'school.FengxSearchStudent': Within<DonglPupil>
    'school.FengxSearchPay': Within<{ JYdetail?: DonglEntry | DonglEntry[] | null }>
    'school.searchBashuStudent': { info?: { obj?: BashuPupil | null } | null } | null
    'school.shearBashuLog': { info?: { objs?: BashuEntry[] | null } | null } | null
    'school.QgetMoney': OwnPupil | null
    'school.Qorderdetail': Within<OwnEntry[]>
    /** A payment that WeChat can take. */
    'school.SchoolWx_DoPay': Within<Record<string, unknown>>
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
