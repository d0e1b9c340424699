import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** A category as the server sends it: with its name, or only its ID. */
type Category = Numeric | { name?: string } | null | undefined

/** Returns the name of a category, or an empty string if the server only sent the category's ID. */
function getCategoryName(category: Category) {
  const hasName = category && typeof category === 'object'
  return hasName ? toText(category.name) : ''
}

/**
 * Joins category names with hyphens: "粮油-大米". Leaves out categories without a name. Forms show the joined names until
 * the list of categories has loaded.
 */
export const joinCategoryNames = (...categories: Category[]) =>
  categories
    .map(getCategoryName)
    .filter((name) => name.trim())
    .join('-')
