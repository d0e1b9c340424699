import { toText } from '@/common/coerce'

/** Merchants use both Chinese and Western commas between the dishes. */
const splitAtCommas = (text: string) => text.split(/[,，]/).filter(Boolean)

/** Parses a dish such as "米饭*1.2". The price is 2, because the "." separates two numbers and isn't a decimal point. */
function parseDish(text: string) {
  const [name = '', numbers = ''] = text.split('*')
  return { name, price: numbers.split('.')[1] ?? '' }
}

/**
 * Parses the contents of a set meal into courses, each with a name and a list of dishes. The server sends all courses
 * as a single string: "主食|米饭*1.2,面条*1.3#饮品|可乐*2.5".
 */
export function parseSetMeal(content: unknown) {
  const courses = toText(content).split('#').filter(Boolean)
  return courses.map((course) => {
    const [name = '', ...rest] = course.split('|')
    return { name, dishes: splitAtCommas(rest.join('|')).map(parseDish) }
  })
}
