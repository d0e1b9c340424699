import type { Numeric } from '@/common/numeric'
import type { Wrapped } from '../video/farms'
import type { TaggedAnimal } from './animal'

interface Named {
  id: Numeric
  name: string
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.getTypeList': Wrapped<Named[]> | null
    'merchant.getBreedList': Wrapped<Named[]> | null
    'merchant.labelRegister': null
    /** `count` is that of all pages. */
    'merchant.allGood': { list?: TaggedAnimal[] | null; count?: Numeric } | null
    'merchant.niutype': { breedId?: Numeric; breed_name?: string; count?: Numeric }[] | null
    'merchant.chulan': null
    'merchant.goodDetail': { wendu?: Numeric; yundong?: Numeric } | null
  }

  interface RequestParams {
    'merchant.allGood': { page: Numeric; breedId: Numeric; number: string }
    'merchant.chulan': {
      goodids: unknown[]
      chu_mididi_type: string
      chu_mididi_name: string
      chu_mididi_address: string
      chu_time: string
      chu_farm: string
    }
    'merchant.goodDetail': { number: string }
  }
}
