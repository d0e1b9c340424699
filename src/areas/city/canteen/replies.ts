import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'

/** An application to have the government pay a part of one's meals. */
export interface MealSubsidy {
  canteen_name?: string
  canteen_idcard?: string
  canteen_mobile?: Numeric
  /** Portrait, and both sides of the identity card. */
  canteen_img?: string
  idcard_light?: string
  idcard_dark?: string
  /** Why it was refused. */
  remarks?: string
  /** 1 under review, 2 approved, 3 refused; 0: never applied. */
  status?: Numeric
}

/** A restaurant that stands for election. */
export interface Candidate {
  id?: number
  name?: string
  img?: string
  content?: string
  /** Votes that it has got. */
  num?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'user.getCanteen': MealSubsidy | null
    'user.my_canteen': null
    'user.getCodeOrder': OrderRecord[] | null
    'user.Canteen_code': null
    'DiningRoom.diningRoomList': Candidate[] | null
    'DiningRoom.diningVote': null
  }

  interface RequestParams {
    'user.my_canteen': {
      canteen_img: string
      idcard_light: string
      idcard_dark: string
      canteen_mobile: string
      canteen_name: string
      canteen_idcard: string
      code: string
    }
    'user.getCodeOrder': { code: string; merchant_id?: Numeric }
    'user.Canteen_code': { merchant_id: Numeric; code: string; code_img: string; type: Numeric; order_number?: string }
    'DiningRoom.diningVote': { votes: { id?: Numeric; number: number }[] }
  }
}
