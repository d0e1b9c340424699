import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** A category as the server sends it: with its name, or only its ID. */
type Category = Numeric | { name?: string } | null | undefined

/** Returns the name of a category, or an empty string if the server sent only its ID. */
const getCategoryName = (category: Category) => (category && typeof category === 'object' ? toText(category.name) : '')

/**
 * Joins the names of categories: "粮油-大米". Leaves out categories without a name. A form shows this text while it is
 * still loading the list of categories.
 */
export const joinCategoryNames = (...categories: Category[]) =>
  categories
    .map(getCategoryName)
    .filter((name) => name.trim())
    .join('-')
