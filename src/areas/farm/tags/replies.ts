/*
 * Adds the types of the ear tag requests to the API's shared interfaces through declaration
 * merging. An endpoint has the same key in `Replies` and in `RequestParams`, so both entries have
 * to be renamed together. Nothing here exists at runtime, so the replies aren't checked against
 * these types.
 */
import type { Numeric } from '@/common/numeric'
import type { WrappedData } from '../video/monitoredFarm'
import type { TaggedAnimal } from './taggedAnimal'

interface NamedOption {
  id: Numeric
  name: string
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.getTypeList': WrappedData<NamedOption[]> | null
    'merchant.getBreedList': WrappedData<NamedOption[]> | null
    'merchant.labelRegister': null
    /** `count` is the total number of animals, not just those on this page. */
    'merchant.allGood': { list?: TaggedAnimal[] | null; count?: Numeric } | null
    'merchant.niutype': { breedId?: Numeric; breed_name?: string; count?: Numeric }[] | null
    'merchant.chulan': null
    /** Current temperature in °C (`wendu`), and the hours that the animal has spent moving (`yundong`). */
    'merchant.goodDetail': { wendu?: Numeric; yundong?: Numeric } | null
  }

  // The two lists of options and `merchant.niutype` have no entry here.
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
    'merchant.labelRegister': {
      farmName: string
      placeName: string
      columnName: string
      typeId: Numeric
      type_label: string
      breedId: Numeric
      breed_label: string
      /**
       * One request can register several animals. Farm, place, species and breed are given once
       * for all of them, weight, age and tag numbers for each.
       */
      labelNumbers: {
        weight: string
        number: string
        femaleNumber: string
        age_year: string
        age_month: string
        url: string
      }[]
    }
  }
}
