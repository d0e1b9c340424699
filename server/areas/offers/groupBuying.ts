/*
 * Stores applications of several types in one table and returns them to the user who sent them.
 * `niuApply` turns the request fields into text, checks them and adds a row at the front.
 * `myNiuApply` then picks the user's rows of one type, in table order.
 */
import type { BeefOrderLine } from '../../../src/areas/offers/groupBuying/beefApplicationTypes.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/**
 * Default values for the sample rows. The keys also limit which field names `getText` accepts.
 */
const sampleApplicant = {
  user_name: '林小满',
  user_phone: '13800000001',
  user_address: '槐树街 8 号 2 单元 301',
  danwei: '',
  renshu: '',
  huodong_time: '',
}
const createSampleBeefOrderLine = (productName: string, quantity: string): BeefOrderLine => ({
  good_name: productName,
  good_num: quantity,
})

/**
 * Each sample's own fields override the defaults because they are spread later. Ages grow by 31
 * hours per row (20, 51, 82 and so on), so the newest comes first, as with `unshift` below.
 */
const applications = table('beefApplications', () =>
  [
    {
      type: '1',
      danwei: '桑溪镇中心小学',
      goods: [createSampleBeefOrderLine('牛腩 1 公斤', '12'), createSampleBeefOrderLine('牛腱 1 公斤', '6')],
    },
    { type: '1', danwei: '青禾县图书馆', goods: [createSampleBeefOrderLine('家庭装牛肉礼盒', '3')] },
    { type: '2', goods: [createSampleBeefOrderLine('家庭装牛肉礼盒', '10')] },
    { type: '3', danwei: '青禾县图书馆', renshu: '36', huodong_time: '2027-01-16', goods: [] },
    { type: '4', goods: [] },
  ].map((application, index) => ({
    id: index + 1,
    user_id: 101,
    ...sampleApplicant,
    ...application,
    create_at: formatHoursAgo(20 + 31 * index),
  })),
)

/** Handles applications to the beef programme, for example for a group purchase or a beef tasting. */
export const groupBuyingArea: Area = {
  door: {
    niuApply: requireLogin((fields, { me }) => {
      // A missing field becomes an empty string, so stored rows have text in all these columns.
      const getText = (name: keyof typeof sampleApplicant | 'type') => String(fields[name] ?? '')
      const goods: BeefOrderLine[] = Array.isArray(fields.goods) ? fields.goods : []
      const type = getText('type')
      if (!/^1\d{10}$/.test(getText('user_phone'))) return refuse('请输入正确的联系电话')
      // Types 1 and 2 need at least one product. Other types may have an empty list, like the last
      // two samples.
      if (['1', '2'].includes(type) && !goods.length) return refuse('请选择商品')
      applications.unshift({
        id: nextId(),
        user_id: me.id,
        type,
        user_name: getText('user_name'),
        user_phone: getText('user_phone'),
        user_address: getText('user_address'),
        danwei: getText('danwei'),
        renshu: getText('renshu'),
        huodong_time: getText('huodong_time'),
        goods,
        create_at: formatTime(nowInSeconds()),
      })
      return ok(null, '提交成功')
    }),
    myNiuApply: requireLogin(({ type }, { me }) =>
      ok(applications.filter((row) => row.user_id === me.id && row.type === String(type))),
    ),
  },
}
