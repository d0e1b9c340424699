import type { Numeric } from '@/common/numeric'

/** An animal with an electronic ear tag. */
export interface TaggedAnimal {
  id?: Numeric
  /** Number of the electronic ear tag. */
  number?: string
  /** Number of the animal's second ear tag, which contains a chip. Not every animal has one. */
  femaleNumber?: string
  /** URL of the animal's photo. */
  url?: string
  farm_name?: string
  house_name?: string
  /** Name of the breed, despite the field's name. */
  breedId?: Numeric
  /** Name of the species, despite the field's name. */
  typeId?: Numeric
  /** Full years of the animal's age. `age_month` contains the remaining months. */
  age_year?: Numeric
  age_month?: Numeric
  /** Weight in kg. */
  weight?: Numeric
}
