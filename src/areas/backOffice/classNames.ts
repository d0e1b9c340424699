import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

type Given = Numeric | { name?: string } | null | undefined

/** What the classes of a goods or a shop are called, for as long as they aren't among the choices. */
export const classNames = (...given: Given[]) =>
  given
    .map((one) => toText(one && typeof one === 'object' && one.name))
    .filter((name) => name.trim())
    .join('-')
