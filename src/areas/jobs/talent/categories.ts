/*
 * Picks a page from a category's list, ID, title and `upper`, then pushes it with the category's
 * ID as `classify_id`.
 */
import { push } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import type { TalentCategory } from './records'

const conditions = 'pages/userModule/talent/index/comSee'
const several = 'pages/userModule/talent/index/ctwolist'
const application = 'pages/userModule/talent/index/commonMould'

/** What a category opens, by the list in which it stands. */
export const opens = {
  services({ id, title, upper }: TalentCategory) {
    // Comes before the `upper` check, so ID 51 opens the conditions even with entries below it.
    if (Number(id) === 51 || title === '交通') return conditions
    return upper?.length ? several : application
  },
  // A missing ID becomes NaN, matches nothing here and opens the application.
  several: ({ id }: TalentCategory) => ([51, 69, 70, 73].includes(Number(id)) ? conditions : application),
  policies: () => conditions,
} satisfies Record<string, (category: TalentCategory) => PagePath>

export const openCategory = (list: keyof typeof opens, category: TalentCategory) =>
  push(opens[list](category), { classify_id: category.id })
