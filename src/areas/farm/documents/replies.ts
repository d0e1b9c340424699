import type { Numeric } from '@/common/numeric'
import type { TradeDocument } from './tradeDocument'

/** The fields that purchase orders and delivery receipts have in common. `TradeDocument` explains them. */
interface DocumentParams {
  wenjian_name: string
  hetong_name: string
  hetong_num: string
  merchant_id: Numeric
  merchant_name: string
  merchant_user: string
  merchant_user_phone: string
  yifang_name: string
  yifang_user: string
  yifang_phone: string
  shouhuodidian: string
  shouhuo_province: string
  shouhuo_city: string
  shouhuo_area: string
  shouhuo_detail: string
  fahuodidian: string
  fahuo_province: string
  fahuo_city: string
  fahuo_area: string
  fahuo_detail: string
  pinming: string
  guige: string
  shuliang: string
  junjia: string
  all_weight: string
  jine: string
  yuji_jine: string
  first_price: string
  jiaohuoriqi: string
}

declare module '@/api/replies' {
  interface Replies {
    /** Logistics companies. */
    'cattel.wuliumer': { id?: number; merchant_name?: string }[] | null
    /** The user's company and its owner. */
    'cattel.getmerboss': { phone?: string; merchant_name?: string; boss_name?: string } | null
    /** Cattle chips that the user can add to a purchase order. */
    'cattel.getxinpian': { xinpian_num?: string }[] | null
    'cattel.addcaigou': null
    /** Purchase orders for which the user can create a delivery receipt. */
    'cattel.mycaigoulistbefore': TradeDocument[] | null
    'cattel.addquerenhan': null
    /** Documents that the user's company has created. */
    'cattel.myjiaohuodan': TradeDocument[] | null
    /** Documents that the user's company has to confirm or has already confirmed. */
    'cattel.jiaohuodan': TradeDocument[] | null
    'cattel.delmycaigou': null
    'cattel.caigoudetail': TradeDocument | null
    'cattel.sendcaigouMsg': null
    'cattel.jiaohuoqianshou': null
  }

  interface RequestParams {
    'cattel.delmycaigou': { id: Numeric }
    'cattel.caigoudetail': { order_id: Numeric }
    'cattel.sendcaigouMsg': { order_id: Numeric }
    'cattel.jiaohuoqianshou': { order_id: Numeric; get_user: string; get_user_phone: string; code: string }
    'cattel.getxinpian': { niu_xinpian: string }
    'cattel.myjiaohuodan': { type: Numeric; status: Numeric; page: Numeric }
    'cattel.jiaohuodan': { type: Numeric; status: Numeric; page: Numeric }
    'cattel.addcaigou': DocumentParams & {
      car: string
      peizhi: string
      xiangchang: string
      zaizhong: string
      zaifang: string
      wuliu_mer_name: string
      wuliu_mer_id: Numeric
      fahuo_timea: string
      daohuo_time: string
      xiehuoshijian: string
      caigou_typp: string
      caigou_descc: string
      caigou_good_img_thumbnail: string
      caigou_need_xinpian: string
      caigou_need_xinpians: string
      /** Name of the chosen type of cattle chip. */
      caigou_niu_need_xinpians?: string
      /** Chip numbers, separated by "|". */
      caigou_niu_erbiao: string
      caigou_postage: string
      caigou_pay_type: string
      jishufei: string
    }
    /** Also contains all other fields of the purchase order that the receipt refers to. */
    'cattel.addquerenhan': DocumentParams & {
      caigou_id: Numeric
      yunfei: string
      shji_yunfei: string
      weiyuejin: string
      weiyue_descc: string
      shiji_jine: string
      big_shiji_jine: string
    }
  }
}
