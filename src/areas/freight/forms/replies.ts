import type { Numeric } from '@/common/numeric'

/** The fields that both forms for new freight orders have in common. `FreightOrder` explains them. */
interface FreightOrderParams {
  send_address: string
  merchant_user_phone: string
  get_user_address: string
  get_user_name: string
  get_user_phone: string
  goods_name: string
  descc: string
  fahuo_timea: string
  daohuo_time: string
  xiehuoshijian: string
  postage: string
  beizhu: string
}

declare module '@/api/replies' {
  interface Replies {
    'door.upSelfOrderData': null
    /** The freight contracts that the merchant has signed. */
    'door.getUserHt': { id?: Numeric; title?: string }[] | null
  }

  interface RequestParams {
    'door.upSelfOrderData':
      | (FreightOrderParams & {
          caigou_id: Numeric
          merchant_user_name: string
          car: string
          peizhi: string
          xiangchang: string
          zaizhong: string
          zaifang: string
          typp: string
          goods_num: string
          order_num: string
          order_num_descc: string
          order_num_money: string
          good_img_thumbnail: string
          contarct_id: Numeric
          contarct_title: string
          need_xinpian: string
          need_xinpians: string
          pay_type: string
          /** Name and phone number of the recommended driver. */
          wuliuyunshu: string
          wuliuyunshu_tel: string
          jishufei: string
        })
      | (FreightOrderParams & { merchant_name: string; weight: string; cheliangyaoqiu: string })
  }
}
export {}
