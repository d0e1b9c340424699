import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, table, formatHoursAgo } from '../../tables.ts'
import { breeds } from '../../data/farm.ts'
import { publishedPrices } from './notices.ts'

const places = [
  { province: '重庆市', city: '重庆市' },
  { province: '四川省', city: '泸州市' },
]

/** Half a year of market days, the latest first. */
const history = Array.from({ length: 26 }, (_, week) =>
  places.flatMap((place, at) =>
    breeds.slice(0, 4).map((pinzhong, breed) => ({
      ...place,
      pinzhong,
      create_at: formatHoursAgo(48 + week * 168),
      price: (15.6 - breed * 0.7 - at * 0.2 - week * 0.04 + Math.sin(week / 2 + breed) * 0.3).toFixed(2),
    })),
  ),
).flat()

const reservations = table('cattleReservations', (): { id: number; user_id: number; wanted: Fields }[] => [])
const needed = ['need_card', 'pinzhong', 'province', 'time', 'num', 'price', 'user_name']

/** Reference prices for cattle, and animals reserved with the operator. */
export const cattlePriceArea: Area = {
  cattel: {
    jiageList({ province, city, start_time, end_time, pinzhong }) {
      const breed = pinzhong === '品种' ? '' : pinzhong
      const found = [...publishedPrices(), ...history].filter((row) => {
        const day = row.create_at.slice(0, 10)
        const inTime = (!start_time || day >= start_time) && (!end_time || day <= end_time)
        const there = (!province || row.province === province) && (!city || row.city === city)
        return inTime && there && (!breed || row.pinzhong === breed)
      })
      return ok(found.map(({ create_at, price }) => ({ create_at, price })))
    },
    niuYang: requireLogin(() => ok(breeds.slice(0, 3))),
    addNiuYang: requireLogin(({ token, ...wanted }, { me }) => {
      if (needed.some((name) => !wanted[name])) return refuse('预定信息不完整')
      reservations.push({ id: nextId(reservations), user_id: me.id, wanted })
      return ok(null, '预定成功')
    }),
  },
}
