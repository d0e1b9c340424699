import type { Numeric } from '@/common/numeric'

/** An animal with an electronic ear tag. */
export interface TaggedAnimal {
  id?: Numeric
  /** Number of the electronic ear tag. */
  number?: string
  /** Number of the ear tag with a chip. Not every animal has one. */
  femaleNumber?: string
  /** URL of the animal's photo. */
  url?: string
  farm_name?: string
  house_name?: string
  /** Name of the breed. */
  breedId?: Numeric
  /** Name of the species. */
  typeId?: Numeric
  /** Age in full years. The remaining months are in `age_month`. */
  age_year?: Numeric
  age_month?: Numeric
  /** Weight in kg. */
  weight?: Numeric
}
