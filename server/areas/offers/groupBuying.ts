import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

const application = {
  user_name: '林小满',
  user_phone: '13800000001',
  user_address: '槐树街 8 号 2 单元 301',
  danwei: '',
  renshu: '',
  huodong_time: '',
}
const ordered = (good_name: string, good_num: string) => ({ good_name, good_num })

const applications = table('beefApplications', () =>
  [
    { type: '1', danwei: '桑溪镇中心小学', goods: [ordered('牛腩 1 公斤', '12'), ordered('牛腱 1 公斤', '6')] },
    { type: '1', danwei: '青禾县图书馆', goods: [ordered('家庭装牛肉礼盒', '3')] },
    { type: '2', goods: [ordered('家庭装牛肉礼盒', '10')] },
    { type: '3', danwei: '青禾县图书馆', renshu: '36', huodong_time: '2027-01-16', goods: [] },
    { type: '4', goods: [] },
  ].map((one, index) => {
    const create_at = formatHoursAgo(20 + 31 * index)
    return { id: index + 1, user_id: 101, ...application, ...one, create_at }
  }),
)

/** The beef programme's applications. */
export const groupBuyingArea: Area = {
  door: {
    niuApply: requireLogin((fields, { me }) => {
      const text = (name: keyof typeof application | 'type') => String(fields[name] ?? '')
      const goods: ReturnType<typeof ordered>[] = Array.isArray(fields.goods) ? fields.goods : []
      const type = text('type')
      if (!/^1\d{10}$/.test(text('user_phone'))) return refuse('请输入正确的联系电话')
      if (['1', '2'].includes(type) && !goods.length) return refuse('请选择商品')
      applications.unshift({
        id: nextId(applications),
        user_id: me.id,
        type,
        user_name: text('user_name'),
        user_phone: text('user_phone'),
        user_address: text('user_address'),
        danwei: text('danwei'),
        renshu: text('renshu'),
        huodong_time: text('huodong_time'),
        goods,
        create_at: formatTime(nowInSeconds()),
      })
      return ok(null, '提交成功')
    }),
    myNiuApply: requireLogin(({ type }, { me }) =>
      ok(applications.filter((one) => one.user_id === me.id && one.type === String(type))),
    ),
  },
}
