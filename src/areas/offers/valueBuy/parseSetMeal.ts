import { toText } from '@/common/coerce'

/** Splits a list of dishes at its commas. Merchants use both Chinese and Western commas. */
const splitDishes = (dishes: string) => dishes.split(/[,，]/).filter(Boolean)

/** Parses a dish such as "米饭*1.2". The dot isn't a decimal point: the quantity is 1, and the price is 2 yuan. */
function parseDish(dish: string) {
  const [name = '', quantityAndPrice = ''] = dish.split('*')
  const [, price = ''] = quantityAndPrice.split('.')
  return { name, price }
}

/**
 * Parses the contents of a set meal into courses, each with a name and a list of dishes. The server sends all courses
 * as a single string: "主食|米饭*1.2,面条*1.3#饮品|可乐*2.5".
 */
export function parseSetMeal(content: unknown) {
  const courses = toText(content).split('#').filter(Boolean)
  return courses.map((course) => {
    // Only the first "|" separates the name from the dishes.
    const [name = '', ...rest] = course.split('|')
    const dishes = rest.join('|')
    return { name, dishes: splitDishes(dishes).map(parseDish) }
  })
}
