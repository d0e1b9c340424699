import { timeP } from '../../src/common/time.ts'
import {
  freightAgreeing,
  freightOffered,
  freightPublished,
  freightSigned,
  freightUnderWay,
  type FreightOrder,
  type FreightUpload,
} from '../../src/records/freight.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'
import { getDoorPicturePath, getPicturePath } from '../pictures/paths.ts'
import { findShopById } from './shops.ts'

export interface Freight extends FreightOrder {
  id: number
  status: number
  /** Whose goods they are. */
  shop: number
  /** Who has taken it. */
  driver?: number
  /** When drivers find it, in Unix seconds. */
  offered_at: number
  /** When the goods are signed for. */
  signed_at?: number
}

const first = {
  get_status: 0,
  guiji_status: 0,
  comment_status: 0,
  comment_star: 0,
  comment_descc: '',
  shiji_postage_status: 0,
  jishufei_status: 0,
}

/** Goods, vehicle and places are told by the rest. */
export const freight = (id: number, shop: number, status: number, hours: number, more: Partial<Freight>): Freight => ({
  id,
  shop,
  status,
  order_number: `QHHY20261223${id}`,
  form_type: 2,
  merchant_name: findShopById(shop)?.merchant_name,
  send_address: String(findShopById(shop)?.merchant_address),
  ...first,
  offered_at: hoursAgo(hours),
  create_at: formatHoursAgo(hours),
  pay_type: '到付',
  beizhu: '',
  ...more,
  shiji_postage: more.shiji_postage ?? more.postage,
})

const day = (days: number, hour: number) =>
  formatHoursAgo(-24 * days).replace(/ .*/, ` ${String(hour).padStart(2, '0')}:00`)
const zhou = { merchant_user_name: '周德海', merchant_user_phone: '13800000002' }
const small = { car: '3米8', peizhi: '厢式', xiangchang: '3.8～4.1米', zaizhong: '1.5～2.0吨', zaifang: '12.3～18.9方' }
const large = {
  car: '6米8',
  peizhi: '高栏',
  xiangchang: '6.4～7.2米',
  zaizhong: '6.0～10.0吨',
  zaifang: '35.3～43.2方',
}
const canteen = {
  get_user_danwei: '青禾县第一中学食堂',
  get_user_name: '何静',
  get_user_phone: '13800000008',
  get_user_address: '青禾县人民路 86 号，食堂后门',
}
const supermarket = {
  get_user_danwei: '万家大超市',
  get_user_name: '万国兴',
  get_user_phone: '13800000010',
  get_user_address: '青禾县人民路 20 号，东侧卸货口',
}
const rice = {
  goods_name: '桑溪镇一季稻',
  goods_num: '120袋',
  descc: '25公斤编织袋',
  good_img_thumbnail: getPicturePath('sheaf-of-rice', 'amber'),
}
const oil = {
  goods_name: '压榨菜籽油',
  goods_num: '60桶',
  descc: '纸箱，每箱两桶',
  good_img_thumbnail: getPicturePath('oil-drum', 'amber'),
}
const beans = {
  goods_name: '红芸豆',
  goods_num: '40袋',
  descc: '编织袋',
  good_img_thumbnail: getPicturePath('beans', 'red'),
}
const times = (from: number, to: number, wait = '1天') => ({
  fahuo_timea: day(from, 9),
  daohuo_time: day(to, 16),
  xiehuoshijian: wait,
})
const taken = { driver: 104 }

const farTown = {
  get_user_danwei: '成都城北粮油市场',
  get_user_name: '蒋文秀',
  get_user_phone: '13900000031',
  get_user_address: '成都市城北粮油市场 3 区 12 号',
}
const wayToTown = [
  [106.482, 29.602, '青禾县桑溪镇槐树街 12 号'],
  [106.23, 29.86, '铜梁服务区'],
  [105.87, 30.21, '潼南区'],
  [105.59, 30.49, '遂宁市'],
  [105.03, 30.58, '乐至县'],
  [104.52, 30.61, '龙泉驿区'],
  [104.07, 30.71, '成都市城北粮油市场'],
].map(([longitude, latitude, address], at) => ({
  address,
  longitude,
  latitude,
  locationQualityReport: { accuracy: 10, adviseMessage: '' },
  time: timeP(hoursAgo(100 - at * 0.8)),
}))

/** The door factory ships to those who trade in its doors. */
const factory = {
  merchant_name: '桑溪木门厂',
  merchant_user_name: '沈国梁',
  merchant_user_phone: '13800000021',
  send_address: '青禾县桑溪镇工业路 8 号',
  goods_name: '烤漆静音门',
  descc: '纸箱加护角',
  good_img_thumbnail: getDoorPicturePath('bars', 'white'),
  need_xinpian: 0,
}
const trader = {
  get_user_danwei: '永和门业贸易',
  get_user_name: '梁永和',
  get_user_phone: '13800000023',
  get_user_address: '青禾县石桥镇物流园 2 号楼',
}

export const orders = table('freightOrders', (): Freight[] => [
  freight(7101, 11, freightPublished, -12, {
    ...zhou,
    ...small,
    ...canteen,
    ...beans,
    ...times(3, 3),
    create_at: formatHoursAgo(1),
    postage: '260',
  }),
  freight(7102, 11, freightOffered, 3, {
    ...zhou,
    ...large,
    ...supermarket,
    ...rice,
    ...times(1, 1),
    postage: '480',
    jishufei: '24',
    beizhu: '怕雨，带上篷布',
  }),
  freight(7103, 12, freightOffered, 5, {
    merchant_user_name: '许木匠',
    merchant_user_phone: '13800000005',
    ...large,
    get_user_name: '陈阿婆',
    get_user_phone: '13800000007',
    get_user_address: '青禾县桑溪镇槐树街 7 号',
    goods_name: '实木门',
    goods_num: '6扇',
    descc: '毛毯和纸板包角',
    good_img_thumbnail: getDoorPicturePath('panels', 'walnut'),
    ...times(2, 2),
    postage: '350',
    jishufei: '18',
  }),
  freight(7104, 11, freightOffered, 8, {
    ...zhou,
    ...small,
    ...canteen,
    ...oil,
    ...times(1, 2),
    ...taken,
    order_id: 6011,
    end_time: timeP(hoursAgo(0) + 1800),
    postage: '300',
    jishufei: '15',
  }),
  freight(7105, 11, freightAgreeing, 20, {
    ...zhou,
    ...large,
    ...supermarket,
    ...rice,
    ...times(1, 2, '2天'),
    ...taken,
    order_id: 6024,
    postage: '520',
    jishufei: '26',
  }),
  freight(7106, 11, freightUnderWay, 30, {
    ...zhou,
    ...small,
    ...canteen,
    ...rice,
    ...times(0, 1),
    ...taken,
    order_id: 6012,
    sj_ok_time: formatHoursAgo(6),
    postage: '280',
    shiji_postage_pay_orderid: 6013,
    jishufei: '14',
    jishu_pay_orderid: 6014,
  }),
  freight(7107, 11, freightSigned, 120, {
    ...zhou,
    ...large,
    ...farTown,
    ...oil,
    ...times(-4, -3),
    ...taken,
    order_id: 6010,
    guiji_status: 1,
    get_status: 1,
    sj_ok_time: formatHoursAgo(100),
    get_time: formatHoursAgo(76),
    shiji_postage_status: 1,
    jishufei_status: 1,
    postage: '460',
    jishufei: '23',
  }),
  freight(7108, 3446, freightUnderWay, 9, {
    ...factory,
    ...large,
    ...trader,
    ...times(0, 1),
    ...taken,
    order_id: 6025,
    goods_num: '60樘',
    sj_ok_time: formatHoursAgo(4),
    postage: '380',
    shiji_postage_pay_orderid: 6015,
    jishufei: '19',
    jishu_pay_orderid: 6016,
  }),
  freight(7109, 3446, freightSigned, 90, {
    ...factory,
    ...large,
    ...trader,
    ...times(-3, -2),
    ...taken,
    goods_num: '24樘',
    need_xinpian: 1,
    get_status: 1,
    sj_ok_time: formatHoursAgo(80),
    get_time: formatHoursAgo(70),
    shiji_postage_status: 1,
    jishufei_status: 1,
    postage: '240',
    jishufei: '12',
  }),
  freight(7110, 3446, freightUnderWay, 12, {
    ...factory,
    ...small,
    ...times(0, 1),
    ...taken,
    order_id: 6026,
    get_user_danwei: '桑溪吴家牛场',
    get_user_name: '吴春生',
    get_user_phone: '13800000003',
    get_user_address: '青禾县桑溪镇后山牛场',
    goods_name: '牛栏门',
    goods_num: '8扇',
    good_img_thumbnail: getPicturePath('wood', 'sand'),
    sj_ok_time: formatHoursAgo(3),
    postage: '120',
    shiji_postage_pay_orderid: 6017,
    jishufei: '6',
    jishu_pay_orderid: 6018,
  }),
])

export const uploads = table('freightUploads', (): (FreightUpload & { order: number })[] => [
  {
    id: 1,
    order: 7106,
    create_at: formatHoursAgo(5),
    descc: '装好了，篷布也盖上了',
    content: [getPicturePath('sheaf-of-rice', 'amber'), getPicturePath('delivery-truck', 'blue')].join('|'),
    contentb: '',
  },
  {
    id: 2,
    order: 7107,
    create_at: formatHoursAgo(99),
    descc: '',
    content: getPicturePath('package', 'sand'),
    contentb: '/film/noodles.mp4',
  },
])

/** Where the drivers have recorded to have been, as the app tells it. */
export const ways = table('freightWays', (): { order_id: number; content: string }[] => [
  { order_id: 6010, content: JSON.stringify(wayToTown) },
])
