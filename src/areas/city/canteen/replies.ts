import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'

/** Application for subsidised meals in the canteens for elderly people. */
export interface MealSubsidy {
  canteen_name?: string
  canteen_idcard?: string
  canteen_mobile?: Numeric
  /** Photo of the applicant. */
  canteen_img?: string
  /** Front of the ID card. */
  idcard_light?: string
  /** Back of the ID card. */
  idcard_dark?: string
  /** Reason for a rejection. */
  remarks?: string
  /** 1: under review, 2: approved, 3: rejected. Zero or missing if the user hasn't applied yet. */
  status?: Numeric
}

/** A candidate in the vote for the ten most popular restaurants. */
export interface RestaurantCandidate {
  id?: number
  name?: string
  img?: string
  content?: string
  /** Number of votes so far. */
  num?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'user.getCanteen': MealSubsidy | null
    'user.my_canteen': null
    'user.getCodeOrder': OrderRecord[] | null
    'user.Canteen_code': null
    'DiningRoom.diningRoomList': RestaurantCandidate[] | null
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
