import type { TradeNotice } from '../../../src/areas/farm/notices/tradeNotice.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { breeds } from '../../data/farm.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { nextId, nowInSeconds, table, formatDateFromNow, formatHoursAgo } from '../../tables.ts'

interface StoredNotice extends TradeNotice {
  id: number
  /** ID of the person who published the notice. */
  ownerId: number
  info_type: number
  status: number
  state: number
  create_at: string
  /** Unix time at which the simulated review approves the notice. */
  reviewEndsAt?: number
}

/** Values of `info_type`, the subject of a notice. Purchases and sales are both `trade`. */
const [trade, transport, price] = [1, 2, 3] as const
/** Values of `status`, the result of the operator's review. */
const [underReview, approved, rejected] = [0, 1, 2] as const
/** Values of `state`. Owners can take their notices down from the board. */
const [onBoard, takenDown] = [1, 2] as const
const reviewSeconds = 5
/** The only person who can publish reference prices. */
const pricePublisherId = 103

const createTradeNotice = (
  id: number,
  ownerId: number,
  info_type: number,
  ageInHours: number,
  fields: Partial<StoredNotice>,
): StoredNotice => ({
  id,
  ownerId,
  info_type,
  status: approved,
  state: onBoard,
  province: '重庆市',
  city: '重庆市',
  area: '江津区',
  user_phone: info_type === price ? undefined : findPersonById(ownerId)?.mobile,
  create_at: formatHoursAgo(ageInHours),
  content: '',
  imgs: [],
  ...fields,
})

type SampleOffer = [
  ownerId: number,
  type: 1 | 2,
  product: string,
  quantity: string,
  weight: string,
  price: string,
  address: string,
]
const sampleOffers: SampleOffer[] = [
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
const sampleStatusByProduct: Record<string, Partial<StoredNotice>> = {
  淘汰母牛: { status: rejected },
  利木赞牛: { state: takenDown },
}

const notices = table('tradeNotices', (): StoredNotice[] => [
  ...sampleOffers.map(([ownerId, type, product, quantity, weight, offeredPrice, address], index) =>
    createTradeNotice(901 + index, ownerId, trade, 5 + index * 7, {
      type,
      new_type: type === 1 ? '育肥牛' : '架子牛',
      pinzhong: product,
      num: quantity,
      weight,
      price: offeredPrice,
      address_detail: address,
      time: formatDateFromNow(4 + index),
      user_name: findPersonById(ownerId)?.record.user_nickname,
      imgs: type === 1 ? [] : [index === 3 ? '/film/noodles.mp4' : getPicturePath('cow', 'green')],
      content: index % 3 ? '' : '看牛先打电话，早上都在',
      ...sampleStatusByProduct[product],
    }),
  ),
  ...[103, 111, 110].map((ownerId, index) =>
    createTradeNotice(941 + index, ownerId, transport, 9 + index * 20, {
      pinzhong: ['活牛', '牛肉半胴体', '精饲料'][index],
      address_detail: ['桑溪镇吴家牛场', '桑溪镇年猪社冷库', '人民路20号'][index],
      to_province: '四川省',
      to_city: '泸州市',
      to_area: '江阳区',
      to_address_detail: ['南坡路牛市', '南坡路17号', '五里坡2组'][index],
      timeb: formatDateFromNow(2 + index),
      time: formatDateFromNow(3 + index),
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
  ...['15.4', '15.1'].map((pricePerJin, index) =>
    createTradeNotice(951 + index, pricePublisherId, price, 24 + index * 168, {
      pinzhong: breeds[0],
      price: pricePerJin,
    }),
  ),
])

/** Simulates the operator's review, which approves new notices a bit later. Call this before reading notices. */
function simulateNoticeReviews() {
  for (const notice of notices) {
    const { status, reviewEndsAt = 0 } = notice
    if (status === underReview && reviewEndsAt <= nowInSeconds()) notice.status = approved
  }
}
/** Converts a stored notice to the record that the API returns. */
const toTradeNotice = ({ ownerId, reviewEndsAt, ...notice }: StoredNotice): TradeNotice => notice

/** Replies with one page of the notices that match the request parameters and `isVisible`, newest first. */
function replyWithTradeNotices({ page, info_type, type }: Fields, isVisible: (notice: StoredNotice) => boolean) {
  simulateNoticeReviews()
  const matches = notices.filter((notice) => {
    if (notice.info_type !== Number(info_type) || !isVisible(notice)) return false
    // Only purchases and sales have a `type`, but the app also sends one when it requests other notices.
    if (!type || notice.info_type !== trade) return true
    return notice.type === Number(type)
  })
  const newestFirst = matches.toSorted((a, b) => b.create_at.localeCompare(a.create_at))
  return ok(paginate(newestFirst.map(toTradeNotice), page))
}
export function getApprovedPriceNotices() {
  simulateNoticeReviews()
  return notices.filter((notice) => notice.info_type === price && notice.status === approved)
}

/** Text fields that users fill in. The server sets other fields, such as the status. */
const textFields = [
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
/** Saves a new notice, which the simulated review approves after a few seconds. */
function publishTradeNotice(info_type: number, params: Fields, owner: Person) {
  const input = pickTrimmedStrings(params, textFields)
  if (!input.pinzhong) return refuse('信息不完整')
  const imgs = String(params.imgs ?? '')
    .split('|')
    .filter(Boolean)
  const ageInHours = 0
  notices.push(
    createTradeNotice(nextId(), owner.id, info_type, ageInHours, {
      ...input,
      type: Number(params.type) || 0,
      imgs,
      status: underReview,
      reviewEndsAt: nowInSeconds() + reviewSeconds,
      create_at: formatTime(nowInSeconds()),
    }),
  )
  return ok(null, '发布成功')
}

const notFoundMessage = '没有找到这条信息'
const noPricePermissionMessage = '您没有发布价格的权限'

/** The cattle trade board, where farmers publish notices about purchases, sales, transport and reference prices. */
export const noticeBoardArea: Area = {
  cattel: {
    newType: () => ok(['架子牛', '育肥牛', '母牛', '牛犊', '饲料'].map((title, index) => ({ id: index + 1, title }))),
    niuPinzhong: () => ok(breeds),
    addNiu: requireLogin((params, { me }) => publishTradeNotice(trade, params, me)),
    addYunshu: requireLogin((params, { me }) => publishTradeNotice(transport, params, me)),
    addPrice: requireLogin((params, { me }) =>
      me.id === pricePublisherId ? publishTradeNotice(price, params, me) : refuse(noPricePermissionMessage),
    ),
    checkPriceAuth: requireLogin((_params, { me }) =>
      me.id === pricePublisherId ? ok() : refuse(noPricePermissionMessage),
    ),
    niuList: (params) => replyWithTradeNotices(params, ({ status }) => status === approved),
    myNiuList: requireLogin((params, { me }) => replyWithTradeNotices(params, ({ ownerId }) => ownerId === me.id)),
    niuDetail({ id }, { me }) {
      simulateNoticeReviews()
      const notice = notices.find((row) => row.id === Number(id))
      if (!notice) return refuse(notFoundMessage)
      const isPublic = notice.status === approved && notice.state === onBoard
      return isPublic || notice.ownerId === me?.id ? ok(toTradeNotice(notice)) : refuse(notFoundMessage)
    },
    changeState: requireLogin(({ id, state }, { me }) => {
      const notice = notices.find((row) => row.id === Number(id) && row.ownerId === me.id)
      if (!notice || Number(state) !== takenDown) return refuse(notFoundMessage)
      notice.state = takenDown
      return ok(null, '下架成功')
    }),
  },
}
