import type { Numeric } from '@/common/numeric'
import type { TradeParty } from '@/records/cattle'
import type { FarmRole } from '../roles'
import type { ChipCartLine, ChipSale } from './chipSale'

/** A chip sale in the same format as an ordinary product order. */
export interface ChipSaleAsOrder {
  id?: number
  /** One of the values of `ChipSaleStatus`. */
  status?: Numeric
  order_number?: string
  create_at?: string
  /** Total deposit in yuan. */
  order_price?: Numeric
  /** Tracking number of the delivery. */
  wuliu_num?: string
  /** The seller's note. */
  order_message?: string
  /** Reason for the cancellation. */
  cancel_descc?: string
  order_detail?: { id?: number; good_img?: string; good_name?: string; good_num?: Numeric; price?: Numeric }[] | null
  /** Description of the animals: `good_img` contains picture paths separated by ",", `good_details` contains HTML. */
  goodInfo?: { good_img?: string; good_details?: string } | null
  /** The buyer's name, phone number and address, as JSON. */
  address_data?: string
}

declare module '@/api/replies' {
  interface Replies {
    /** The user's role on the farm that keeps the animal, and the animal's delivery status. */
    'cattel.checkAuthFromXp': { auth?: FarmRole; xinpianStatus?: Numeric } | null
    'cattel.getBaseInfoXp': (TradeParty & { merchant_img?: string }) | null
    'cattel.addCar': null
    'cattel.carList': ChipCartLine[] | null
    'cattel.delCar': null
    'cattel.delGood': null
    'cattel.sendMakeOrderMsg': null
    'cattel.makeOrderFromXp': { orderId?: number } | null
    'cattel.orderInfo': ChipSale | null
    'cattel.doPayniu': { pay_info?: object } | null
    'cattel.orderInfoFromXp': ChipSale | null
    'cattel.sendShouhuoMsg': null
    'cattel.qianshou': null
    'cattel.getOrderFormXinpian': ChipSaleAsOrder | null
    'cattel.sendMsgOrder': null
    'cattel.qianshoub': null
    'cattel.upHealth': null
  }

  interface RequestParams {
    'cattel.checkAuthFromXp': { xinpian_num: string }
    'cattel.addCar': { weight: string; unit_price: string; xinpian_num: string }
    'cattel.carList': { page: Numeric }
    'cattel.delCar': { id: Numeric }
    'cattel.delGood': { xinpian_num: string }
    'cattel.makeOrderFromXp': {
      /** 1 to sell animals from the cart, 0 to sell a single animal. */
      form_car: Numeric
      /** ID of the single animal, or the IDs of several cart lines, separated by "|". */
      goodData: Numeric
      weight?: string
      unit_price?: string
      toUser: string
      toUserPhone: string
      toUserAddress: string
      descc: string
      code: string
      order_message_img: string
    }
    'cattel.orderInfo': { orderId: Numeric }
    'cattel.orderInfoFromXp': { xinpian_num: string }
    'cattel.qianshou': { order_id: Numeric; qianshou_img: string; code: string }
    'cattel.getOrderFormXinpian': { xinpian_num: string }
    'cattel.qianshoub': { xinpian_num: string; code: string; get_address: string }
    'cattel.upHealth': { zhengzhuang: string; chufang: string; resultDescc: string; descc: string; xinpian_num: string }
    'cattel.doPayniu': PaymentParams['chipSale'] & PaymentMethodParams
    'cattel.sendShouhuoMsg': { order_id: Numeric }
    'cattel.sendMsgOrder': { order_id: Numeric }
  }

  interface PaymentParams {
    chipSale: { orderid: Numeric; openid: string }
  }
}
