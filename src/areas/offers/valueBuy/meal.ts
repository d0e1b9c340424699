import { toText } from '@/common/coerce'

/** People write either comma. */
const items = (text: string) => text.split(/[,，]/).filter(Boolean)

/**
 * The goods of a set meal, group by group: `主食|米饭*1.2,面条*1.3#饮品|可乐*2.5`. Of the two numbers the second
 * is the price.
 */
export const readMeal = (content: unknown) =>
  toText(content)
    .split('#')
    .filter(Boolean)
    .map((group) => {
      const [name = '', ...rest] = group.split('|')
      return {
        name,
        goods: items(rest.join('|')).map((item) => {
          const [label = '', numbers = ''] = item.split('*')
          return { label, price: numbers.split('.')[1] ?? '' }
        }),
      }
    })
