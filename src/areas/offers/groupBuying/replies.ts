import type { BeefApplication } from './programme'

declare module '@/api/replies' {
  interface Replies {
    'door.niuApply': null
    'door.myNiuApply': (Partial<BeefApplication> & { id?: number; create_at?: string })[] | null
  }

  interface Asks {
    'door.niuApply': {
      type: string
      user_name: string
      user_phone: string
      user_address: string
      danwei: string
      renshu: string
      huodong_time: string
      goods: { good_name: string; good_num: string }[]
    }
    'door.myNiuApply': { type: string }
  }
}
export {}
