import { formatTime } from '../../../src/common/time.ts'
import {
  boxed,
  confirmed,
  confirmerOf,
  letter,
  open,
  purchase,
  statement,
  type TradeDocument,
} from '../../../src/areas/farm/documents/document.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { getHerd } from '../../data/farm.ts'
import { findFarmId } from '../../data/farmPeople.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'

interface Kept extends TradeDocument {
  id: number
  /** The shop that has drawn it up. */
  owner: number
  type: number
  status: number
}

const carriers = ['青禾顺达冷链', '石桥牲畜运输队', '重庆渝牛物流'].map((merchant_name, index) => ({
  id: 31 + index,
  merchant_name,
}))

/** The firm for which somebody signs. */
const firmOf = (me: Person) => findShopById(findFarmId(me) ?? findShopByOwner(me.id)?.id)

function bossOf(shop: number) {
  const { user_id, merchant_name } = findShopById(shop)!
  const boss = findPersonById(user_id)
  return { phone: boss?.mobile ?? '', merchant_name, boss_name: boss?.record.user_nickname ?? '' }
}
function buyer(shop: number) {
  const { phone, merchant_name, boss_name } = bossOf(shop)
  return { merchant_name, merchant_user: boss_name, merchant_user_phone: phone }
}
function supplier(shop: number) {
  const { phone, merchant_name, boss_name } = bossOf(shop)
  return { yifang_name: merchant_name, yifang_user: boss_name, yifang_phone: phone }
}

const numbered = (id: number, time: number) => `CG${formatTime(time, 'YYYYMMDD')}${id}`
const day = (days: number) => formatHoursAgo(-24 * days).slice(0, 10)

const [grocer, farm] = [11, 13]
const porkShop = findShopByOwner(111)!.id

const maize = {
  wenjian_name: '2026年饲料供应协议',
  hetong_name: 'SX-SL-2026-03',
  pinming: '饲用玉米',
  guige: '50',
  shuliang: '200袋',
  junjia: '2.36',
  all_weight: '10000公斤',
  jine: '23600',
  yuji_jine: '5000',
  first_price: '10000',
  fahuodidian: '重庆市重庆市江津区',
  fahuo_detail: '桑溪镇槐树街12号',
  shouhuodidian: '重庆市重庆市江津区',
  shouhuo_detail: '桑溪镇南坡6组',
  jishufei: '50',
  yunfei: '260',
  ...buyer(farm),
  ...supplier(grocer),
}
const cattle = {
  wenjian_name: '肉牛购销协议',
  hetong_name: 'NZS-RN-2026-11',
  pinming: '西门塔尔牛',
  guige: '550-650',
  shuliang: '24头',
  junjia: '28.40',
  all_weight: '14400公斤',
  jine: '408960',
  yuji_jine: '20000',
  first_price: '200000',
  fahuodidian: '重庆市重庆市江津区',
  fahuo_detail: '桑溪镇南坡6组',
  shouhuodidian: '四川省泸州市江阳区',
  shouhuo_detail: '南坡路17号屠宰场',
  jishufei: '240',
  yunfei: '1800',
  ...buyer(porkShop),
  ...supplier(farm),
}
const settled = (shiji_jine: string, big_shiji_jine: string) => ({
  shji_yunfei: '280',
  weiyuejin: '-120',
  weiyue_descc: '晚到半天',
  shiji_jine,
  big_shiji_jine,
})
const beef = {
  goods: [
    { goods_name: '牛腱子', goods_guige: 500, goods_num: 120, goods_price: '46', goods_money: '5520' },
    { goods_name: '牛腩', goods_guige: 1000, goods_num: 80, goods_price: '72', goods_money: '5760' },
  ],
  caigouriqi: day(2),
  jiaohuoriqi: day(6),
  jine: '11280',
  big_jine: '壹万壹仟贰佰捌拾元整',
  shouhuodidian: '重庆市重庆市江津区人民路86号',
  ...buyer(porkShop),
  ...supplier(farm),
}

const drawnUp = (
  id: number,
  owner: number,
  type: number,
  status: number,
  hours: number,
  more: TradeDocument,
): Kept => ({
  ...more,
  id,
  owner,
  type,
  status,
  order_num: numbered(id, hoursAgo(hours)),
  hetong_num: `ZZ-2026-${id}`,
  create_at: formatHoursAgo(hours),
  get_time: status === confirmed ? formatHoursAgo(hours - 3) : '',
})

const documents = table('tradeDocuments', (): Kept[] => [
  drawnUp(801, farm, purchase, open, 5, { ...maize, jiaohuoriqi: `${day(4)} 10:00` }),
  drawnUp(802, farm, purchase, confirmed, 170, { ...maize, jiaohuoriqi: `${day(-3)} 10:00`, shuliang: '160袋' }),
  drawnUp(803, farm, letter, open, 60, {
    ...maize,
    ...settled('23480', '贰万叁仟肆佰捌拾元整'),
    caigou_id: 802,
    jiaohuoriqi: day(-3),
  }),
  drawnUp(804, farm, letter, confirmed, 700, {
    ...maize,
    ...settled('19760', '壹万玖仟柒佰陆拾元整'),
    jiaohuoriqi: day(-30),
  }),
  drawnUp(805, porkShop, purchase, open, 9, { ...cattle, jiaohuoriqi: `${day(5)} 06:30` }),
  drawnUp(806, porkShop, purchase, confirmed, 400, { ...cattle, jiaohuoriqi: `${day(-15)} 06:30`, shuliang: '12头' }),
  drawnUp(807, farm, statement, open, 30, {
    ...cattle,
    ...settled('406760', '肆拾万陆仟柒佰陆拾元整'),
    jiaohuoriqi: day(-15),
  }),
  drawnUp(808, farm, statement, confirmed, 900, {
    ...cattle,
    ...settled('398200', '叁拾玖万捌仟贰佰元整'),
    jiaohuoriqi: day(-40),
  }),
  drawnUp(809, grocer, statement, open, 20, {
    ...maize,
    ...settled('23480', '贰万叁仟肆佰捌拾元整'),
    jiaohuoriqi: day(-3),
  }),
  drawnUp(810, porkShop, boxed, open, 12, beef),
])

const seen = ({ owner, ...told }: Kept): TradeDocument => told
/** Boxed goods stand among the purchase orders. */
const listedAs = ({ type }: Kept) => (type === boxed ? purchase : type)
const isOwn = (one: Kept, me: Person) => one.owner === firmOf(me)?.id
const isAddressed = (one: Kept, me: Person) => confirmerOf(one, one.type).phone === me.mobile

const listed = (fits: (one: Kept, me: Person) => boolean) =>
  requireLogin(({ type, status, page }, { me }) => {
    const found = documents.filter(
      (one) => listedAs(one) === Number(type) && one.status === Number(status) && fits(one, me),
    )
    return ok(paginate(found.toSorted((a, b) => b.id - a.id).map(seen), page))
  })

/** What a form may say of a document; all else is the server's. */
const told = [
  'merchant_name',
  'merchant_user',
  'merchant_user_phone',
  'wenjian_name',
  'hetong_name',
  'hetong_num',
  'yifang_name',
  'yifang_user',
  'yifang_phone',
  'pinming',
  'guige',
  'shuliang',
  'junjia',
  'all_weight',
  'jine',
  'yuji_jine',
  'first_price',
  'fahuodidian',
  'fahuo_province',
  'fahuo_city',
  'fahuo_area',
  'fahuo_detail',
  'shouhuodidian',
  'shouhuo_province',
  'shouhuo_city',
  'shouhuo_area',
  'shouhuo_detail',
  'jishufei',
]
const toldInLetters = [
  'yunfei',
  'shji_yunfei',
  'weiyuejin',
  'weiyue_descc',
  'shiji_jine',
  'big_shiji_jine',
  'jiaohuoriqi',
]
const toldInOrders = [
  'car',
  'peizhi',
  'xiangchang',
  'zaizhong',
  'zaifang',
  'wuliu_mer_id',
  'wuliu_mer_name',
  'fahuo_timea',
  'daohuo_time',
  'xiehuoshijian',
  'caigou_typp',
  'caigou_descc',
  'caigou_good_img_thumbnail',
  'caigou_need_xinpian',
  'caigou_niu_need_xinpians',
  'caigou_niu_erbiao',
  'caigou_postage',
  'caigou_pay_type',
]
const needed = { wenjian_name: '协议名称', yifang_name: '乙方', yifang_user: '乙方确认人', pinming: '品种' }

function draw(me: Person, type: number, fields: Fields, names: string[], more: TradeDocument) {
  const firm = firmOf(me)
  if (!firm) return refuse('您还不是商户')
  const said = pickTexts(fields, [...told, ...names])
  const missing = Object.entries(needed).find(([name]) => !said[name])
  if (missing) return refuse(`请填写${missing[1]}`)
  if (!/^1\d{10}$/.test(said.yifang_phone!)) return refuse('请填写正确的乙方电话')
  const id = nextId(documents)
  documents.push({
    ...said,
    ...more,
    id,
    type,
    owner: firm.id,
    status: open,
    order_num: numbered(id, nowInSeconds()),
    create_at: formatTime(nowInSeconds()),
    get_time: '',
  })
  return ok(null, '创建成功')
}

const missing = '没有找到这份单据'
const toConfirm = (id: unknown, me: Person) =>
  documents.find((one) => one.id === Number(id) && one.status === open && isAddressed(one, me))

/** Purchase orders, receipt letters and statements between two firms. */
export const tradeDocumentArea: Area = {
  cattel: {
    wuliumer: () => ok(carriers),
    getmerboss: requireLogin((_fields, { me }) => {
      const firm = firmOf(me)
      return firm ? ok(bossOf(firm.id)) : refuse('您还不是商户')
    }),
    getxinpian: requireLogin(({ niu_xinpian }, { me }) => {
      const chips = getHerd(findFarmId(me) ?? 0).penned.map(({ xinpian_num = '' }) => ({ xinpian_num }))
      return ok(chips.filter(({ xinpian_num }) => xinpian_num.includes(String(niu_xinpian ?? '').trim())))
    }),
    addcaigou: requireLogin((fields, { me }) =>
      draw(me, purchase, fields, toldInOrders, {
        jiaohuoriqi: String(fields.daohuo_time ?? ''),
        yunfei: String(fields.caigou_postage ?? ''),
      }),
    ),
    mycaigoulistbefore: requireLogin((_fields, { me }) =>
      ok(documents.filter((one) => one.type === purchase && isOwn(one, me)).map(seen)),
    ),
    addquerenhan: requireLogin((fields, { me }) => {
      const order = documents.find(
        (one) => one.id === Number(fields.caigou_id) && one.type === purchase && isOwn(one, me),
      )
      return order ? draw(me, letter, fields, toldInLetters, { caigou_id: order.id }) : refuse('请选择采购单')
    }),
    myjiaohuodan: listed(isOwn),
    jiaohuodan: listed(isAddressed),
    delmycaigou: requireLogin(({ id }, { me }) => {
      const at = documents.findIndex((one) => one.id === Number(id) && isOwn(one, me))
      if (at < 0) return refuse(missing)
      if (documents[at]!.status !== open) return refuse('对方已经确认，不能删除')
      documents.splice(at, 1)
      return ok(null, '删除成功')
    }),
    caigoudetail: requireLogin(({ order_id }, { me }) => {
      const one = documents.find(({ id }) => id === Number(order_id))
      return one && (isOwn(one, me) || isAddressed(one, me)) ? ok(seen(one)) : refuse(missing)
    }),
    sendcaigouMsg: requireLogin(({ order_id }, { me }) =>
      toConfirm(order_id, me) ? sendSmsCode(me.mobile) : refuse(missing),
    ),
    jiaohuoqianshou: requireLogin(({ order_id, code }, { me }) => {
      const one = toConfirm(order_id, me)
      if (!one) return refuse(missing)
      if (!redeemSmsCode(me.mobile, code)) return refuse('验证码不对')
      Object.assign(one, { status: confirmed, get_time: formatTime(nowInSeconds()) })
      return ok(null, '确认成功')
    }),
  },
}
