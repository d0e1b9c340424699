import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { breeds } from '../../data/farm.ts'
import { nextId, table, formatHoursAgo } from '../../tables.ts'
import { getApprovedPriceNotices } from './notices.ts'

const cities = [
  { province: '重庆市', city: '重庆市' },
  { province: '四川省', city: '泸州市' },
]

/** Returns a made-up price in yuan per jin (500 g). Prices have risen slowly over the weeks, with some fluctuation. */
function createSamplePrice(weeksAgo: number, cityIndex: number, breedIndex: number) {
  const currentPrice = 15.6 - breedIndex * 0.7 - cityIndex * 0.2
  const fluctuation = Math.sin(weeksAgo / 2 + breedIndex) * 0.3
  return (currentPrice - weeksAgo * 0.04 + fluctuation).toFixed(2)
}

const hoursPerWeek = 7 * 24
/** Half a year of weekly prices for each city and breed, latest first. */
const samplePriceHistory = Array.from({ length: 26 }, (_, weeksAgo) =>
  cities.flatMap((city, cityIndex) =>
    breeds.slice(0, 4).map((pinzhong, breedIndex) => ({
      ...city,
      pinzhong,
      create_at: formatHoursAgo(48 + weeksAgo * hoursPerWeek),
      price: createSamplePrice(weeksAgo, cityIndex, breedIndex),
    })),
  ),
).flat()

const reservations = table('cattleReservations', (): { id: number; user_id: number; input: Fields }[] => [])
const requiredFields = ['need_card', 'pinzhong', 'province', 'time', 'num', 'price', 'user_name'] as const

/** Reference prices for cattle, and cattle that users reserve with the operator. */
export const cattlePriceArea: Area = {
  cattel: {
    jiageList({ province, city, start_time: startDate, end_time: endDate, pinzhong }) {
      // Until the user chooses a breed, the app sends the word 品种 ("breed").
      const breed = pinzhong === '品种' ? '' : pinzhong
      const matches = [...getApprovedPriceNotices(), ...samplePriceHistory].filter((row) => {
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
      reservations.push({ id: nextId(), user_id: me.id, input })
      return ok(null, '预定成功')
    }),
  },
}
