import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, table, formatHoursAgo } from '../../tables.ts'
import { breeds } from '../../data/farm.ts'
import { getPublishedPrices } from './notices.ts'

const cities = [
  { province: '重庆市', city: '重庆市' },
  { province: '四川省', city: '泸州市' },
]

/** Weekly prices of half a year for each city and breed, starting with the latest. */
const priceHistory = Array.from({ length: 26 }, (_, week) =>
  cities.flatMap((city, cityIndex) =>
    breeds.slice(0, 4).map((pinzhong, breedIndex) => ({
      ...city,
      pinzhong,
      create_at: formatHoursAgo(48 + week * 168),
      price: (15.6 - breedIndex * 0.7 - cityIndex * 0.2 - week * 0.04 + Math.sin(week / 2 + breedIndex) * 0.3).toFixed(
        2,
      ),
    })),
  ),
).flat()

const reservations = table('cattleReservations', (): { id: number; user_id: number; input: Fields }[] => [])
const requiredFields = ['need_card', 'pinzhong', 'province', 'time', 'num', 'price', 'user_name']

/** Reference prices for cattle, and reservations of cattle with the operator. */
export const cattlePriceArea: Area = {
  cattel: {
    jiageList({ province, city, start_time: startDate, end_time: endDate, pinzhong }) {
      // The app sends the word 品种 ("breed") until the user has chosen a breed.
      const breed = pinzhong === '品种' ? '' : pinzhong
      const matches = [...getPublishedPrices(), ...priceHistory].filter((row) => {
        const date = row.create_at.slice(0, 10)
        const isInPeriod = (!startDate || date >= startDate) && (!endDate || date <= endDate)
        const isInRegion = (!province || row.province === province) && (!city || row.city === city)
        return isInPeriod && isInRegion && (!breed || row.pinzhong === breed)
      })
      return ok(matches.map(({ create_at, price }) => ({ create_at, price })))
    },
    niuYang: requireLogin(() => ok(breeds.slice(0, 3))),
    addNiuYang: requireLogin(({ token, ...input }, { me }) => {
      if (requiredFields.some((name) => !input[name])) return refuse('预定信息不完整')
      reservations.push({ id: nextId(reservations), user_id: me.id, input })
      return ok(null, '预定成功')
    }),
  },
}
