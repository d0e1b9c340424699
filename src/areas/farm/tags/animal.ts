import type { Numeric } from '@/common/numeric'

/** An animal with an electronic ear tag. */
export interface TaggedAnimal {
  id?: Numeric
  /** Of the electronic tag. */
  number?: string
  /** Of the tag with a chip, if it has one. */
  femaleNumber?: string
  url?: string
  farm_name?: string
  house_name?: string
  /** Breed and species in words, though they are called ids. */
  breedId?: Numeric
  typeId?: Numeric
  age_year?: Numeric
  age_month?: Numeric
  /** In kg. */
  weight?: Numeric
}
