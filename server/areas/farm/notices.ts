import { formatTime } from '../../../src/common/time.ts'
import type { TradeNotice } from '../../../src/areas/farm/notices/notice.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { breeds } from '../../data/farm.ts'
import { findPersonById, type Person } from '../../data/people.ts'

interface Notice extends TradeNotice {
  id: number
  /** Who has published it. */
  owner: number
  info_type: number
  status: number
  state: number
  create_at: string
  /** When its review is over, in Unix seconds. */
  review_ends?: number
}

const [trade, transport, price] = [1, 2, 3] as const
const [underReview, approved, refused] = [0, 1, 2] as const
const [shown, takenDown] = [1, 2] as const
/** How long a review takes, in seconds. */
const review = 5
/** Who may publish prices. */
const pricesBy = 103

const day = (days: number) => formatHoursAgo(-24 * days).slice(0, 10)

const notice = (id: number, owner: number, info_type: number, hours: number, more: Partial<Notice>): Notice => ({
  id,
  owner,
  info_type,
  status: approved,
  state: shown,
  province: '重庆市',
  city: '重庆市',
  area: '江津区',
  user_phone: info_type === price ? undefined : findPersonById(owner)?.mobile,
  create_at: formatHoursAgo(hours),
  content: '',
  imgs: [],
  ...more,
})

type Told = [owner: number, type: 1 | 2, name: string, num: string, weight: string, price: string, place: string]
const offers: Told[] = [
  [111, 1, '西门塔尔公牛', '20', '1100斤以上', '14-15', '桑溪镇年猪社后院'],
  [103, 2, '西门塔尔牛', '12', '600到700斤', '16.5', '桑溪镇吴家牛场'],
  [110, 1, '育肥牛', '8', '1200斤左右', '15.2', '人民路20号'],
  [103, 2, '安格斯小母牛', '5', '450斤', '18', '桑溪镇吴家牛场'],
  [102, 1, '本地黄牛', '2', '800斤', '面议', '桑溪镇槐花巷8号'],
  [107, 2, '川南山地牛', '1', '720斤', '15', '桑溪镇槐树街7号'],
  [103, 1, '青贮玉米秆', '30吨', '打捆', '0.32', '桑溪镇吴家牛场'],
  [105, 2, '夏洛莱牛', '3', '900斤', '15.6', '石桥镇五里坡2组'],
  [103, 2, '淘汰母牛', '2', '1000斤', '12', '桑溪镇吴家牛场'],
  [103, 2, '利木赞牛', '4', '650斤', '16', '桑溪镇吴家牛场'],
]
const judged: Record<string, Partial<Notice>> = { 淘汰母牛: { status: refused }, 利木赞牛: { state: takenDown } }

const notices = table('tradeNotices', (): Notice[] => [
  ...offers.map(([owner, type, pinzhong, num, weight, asked, address_detail], index) =>
    notice(901 + index, owner, trade, 5 + index * 7, {
      type,
      new_type: type === 1 ? '育肥牛' : '架子牛',
      pinzhong,
      num,
      weight,
      price: asked,
      address_detail,
      time: day(4 + index),
      user_name: findPersonById(owner)?.record.user_nickname,
      imgs: type === 1 ? [] : [index === 3 ? '/film/noodles.mp4' : getPicturePath('cow', 'green')],
      content: index % 3 ? '' : '看牛先打电话，早上都在',
      ...judged[pinzhong],
    }),
  ),
  ...[103, 111, 110].map((owner, index) =>
    notice(941 + index, owner, transport, 9 + index * 20, {
      pinzhong: ['活牛', '牛肉半胴体', '精饲料'][index],
      address_detail: ['桑溪镇吴家牛场', '桑溪镇年猪社冷库', '人民路20号'][index],
      to_province: '四川省',
      to_city: '泸州市',
      to_area: '江阳区',
      to_address_detail: ['南坡路牛市', '南坡路17号', '五里坡2组'][index],
      timeb: day(2 + index),
      time: day(3 + index),
      num: ['12头', '3吨', '10吨'][index],
      weight: ['高栏车', '冷藏', '编织袋'][index],
      imgs: [
        [getPicturePath('cow', 'green'), getPicturePath('delivery-truck', 'blue')],
        [getPicturePath('cut-of-meat', 'red')],
        [],
      ][index],
      content: index ? '' : '路上要停一次，给牛喝水',
    }),
  ),
  ...['15.4', '15.1'].map((sum, index) =>
    notice(951 + index, pricesBy, price, 24 + index * 168, { pinzhong: breeds[0], price: sum }),
  ),
])

/** As they stand now: the platform takes a moment to look at them. */
function upToDate() {
  for (const one of notices) {
    if (one.status === underReview && (one.review_ends ?? 0) <= nowInSeconds()) one.status = approved
  }
  return notices
}
const seen = ({ owner, review_ends, ...told }: Notice): TradeNotice => told

function listed({ page, info_type, type }: Fields, fits: (one: Notice) => boolean) {
  // Transport and prices have no purpose, whatever is asked for.
  const wanted = (one: Notice) =>
    one.info_type === Number(info_type) && (one.info_type !== trade || !type || one.type === Number(type))
  const found = upToDate().filter((one) => wanted(one) && fits(one))
  return ok(paginate(found.toSorted((a, b) => b.create_at.localeCompare(a.create_at)).map(seen), page))
}
export const publishedPrices = () => upToDate().filter((one) => one.info_type === price && one.status === approved)

/** What a form may say of a notice; all else is the server's. */
const told = [
  'new_type',
  'pinzhong',
  'num',
  'weight',
  'price',
  'province',
  'city',
  'area',
  'address_detail',
  'to_province',
  'to_city',
  'to_area',
  'to_address_detail',
  'time',
  'timeb',
  'content',
  'user_name',
]
function publish(info_type: number, fields: Fields, me: Person) {
  const said = pickTexts(fields, told)
  if (!said.pinzhong) return refuse('信息不完整')
  const imgs = String(fields.imgs ?? '')
    .split('|')
    .filter(Boolean)
  notices.push(
    notice(nextId(notices), me.id, info_type, 0, {
      ...said,
      type: Number(fields.type) || 0,
      imgs,
      status: underReview,
      review_ends: nowInSeconds() + review,
      create_at: formatTime(nowInSeconds()),
    }),
  )
  return ok(null, '发布成功')
}

const missing = '没有找到这条信息'
const notForPrices = '您没有发布价格的权限'

/** The farmers' trade board: purchases, sales, transport and reference prices. */
export const noticeBoardArea: Area = {
  cattel: {
    newType: () => ok(['架子牛', '育肥牛', '母牛', '牛犊', '饲料'].map((title, index) => ({ id: index + 1, title }))),
    niuPinzhong: () => ok(breeds),
    addNiu: requireLogin((fields, { me }) => publish(trade, fields, me)),
    addYunshu: requireLogin((fields, { me }) => publish(transport, fields, me)),
    addPrice: requireLogin((fields, { me }) =>
      me.id === pricesBy ? publish(price, fields, me) : refuse(notForPrices),
    ),
    checkPriceAuth: requireLogin((_fields, { me }) => (me.id === pricesBy ? ok() : refuse(notForPrices))),
    niuList: (fields) => listed(fields, ({ status }) => status === approved),
    myNiuList: requireLogin((fields, { me }) => listed(fields, ({ owner }) => owner === me.id)),
    niuDetail({ id }, { me }) {
      const one = upToDate().find((row) => row.id === Number(id))
      const may = one && (one.owner === me?.id || (one.status === approved && one.state === shown))
      return may ? ok(seen(one)) : refuse(missing)
    },
    changeState: requireLogin(({ id, state }, { me }) => {
      const one = notices.find((row) => row.id === Number(id) && row.owner === me.id)
      if (!one || Number(state) !== takenDown) return refuse(missing)
      one.state = takenDown
      return ok(null, '下架成功')
    }),
  },
}
