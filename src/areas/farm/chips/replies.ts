import type { Numeric } from '@/common/numeric'
import type { TradeParty } from '@/records/cattle'
import type { FarmRole } from '../roles'
import type { CartLine, ChipSale } from './sale'

/** The sale that delivers a chip, with all that was said about the goods. */
export interface DeliveredOrder {
  id?: number
  status?: Numeric
  order_number?: string
  create_at?: string
  order_price?: Numeric
  wuliu_num?: string
  order_message?: string
  cancel_descc?: string
  order_detail?: { id?: number; good_img?: string; good_name?: string; good_num?: Numeric; price?: Numeric }[] | null
  /** Pictures joined with ",", and HTML. */
  goodInfo?: { good_img?: string; good_details?: string } | null
  /** The receiver, as JSON. */
  address_data?: string
}

declare module '@/api/replies' {
  interface Replies {
    /** What somebody is at the farm of this chip, and how it stands with the animal. */
    'cattel.checkAuthFromXp': { auth?: FarmRole; xinpianStatus?: Numeric } | null
    'cattel.getBaseInfoXp': (TradeParty & { merchant_img?: string }) | null
    'cattel.addCar': null
    'cattel.carList': CartLine[] | null
    'cattel.delCar': null
    'cattel.delGood': null
    'cattel.sendMakeOrderMsg': null
    'cattel.makeOrderFromXp': { orderId?: number } | null
    'cattel.orderInfo': ChipSale | null
    'cattel.doPayniu': { pay_info?: object } | null
    'cattel.orderInfoFromXp': ChipSale | null
    'cattel.sendShouhuoMsg': null
    'cattel.qianshou': null
    'cattel.getOrderFormXinpian': DeliveredOrder | null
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
      /** 1 for animals of the cart, whose ids are joined with "|". */
      form_car: Numeric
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
  }
}
