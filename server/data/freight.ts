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
import { getDoorPicturePath, getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'
import { findShopById } from './shops.ts'

/** A freight order as the server stores it. Of the fields below, the app only receives `id` and `status`. */
export interface StoredFreightOrder extends FreightOrder {
  id: number
  status: number
  /** Id of the shop that ships the goods. */
  shopId: number
  /** User id of the driver who has taken the order. */
  driverId?: number
  /** Unix time at which drivers can first see the order. */
  offeredAt: number
  /** Unix time at which the simulated recipient signs for the goods. */
  signedAt?: number
}

const newOrderFields = {
  get_status: 0,
  guiji_status: 0,
  comment_status: 0,
  comment_star: 0,
  comment_descc: '',
  shiji_postage_status: 0,
  jishufei_status: 0,
}

/**
 * Creates a freight order. `offeredHoursAgo` says when drivers could first see the order, and is negative if they can't
 * see it yet. `fields` contains the goods, the vehicle and other details.
 */
export const createFreightOrder = (
  id: number,
  shopId: number,
  status: number,
  offeredHoursAgo: number,
  fields: Partial<StoredFreightOrder>,
): StoredFreightOrder => ({
  id,
  shopId,
  status,
  order_number: `QHHY20261223${id}`,
  form_type: 2,
  merchant_name: findShopById(shopId)?.merchant_name,
  send_address: String(findShopById(shopId)?.merchant_address),
  ...newOrderFields,
  offeredAt: hoursAgo(offeredHoursAgo),
  create_at: formatHoursAgo(offeredHoursAgo),
  pay_type: '到付',
  beizhu: '',
  ...fields,
  shiji_postage: fields.shiji_postage ?? fields.postage,
})

/** Formats a time on a day relative to today: `formatHourOnDay(1, 9)` returns tomorrow at 9:00. */
function formatHourOnDay(daysFromNow: number, hour: number) {
  const hoursFromNow = 24 * daysFromNow
  const [date] = formatHoursAgo(-hoursFromNow).split(' ')
  const paddedHour = String(hour).padStart(2, '0')
  return `${date} ${paddedHour}:00`
}

const zhouDehai = { merchant_user_name: '周德海', merchant_user_phone: '13800000002' }
const smallVehicle = {
  car: '3米8',
  peizhi: '厢式',
  xiangchang: '3.8～4.1米',
  zaizhong: '1.5～2.0吨',
  zaifang: '12.3～18.9方',
}
const largeVehicle = {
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
/**
 * Creates the dates of a sample order. The goods are loaded at 9:00 and arrive at 16:00. Both days are relative to
 * today: 1 is tomorrow. `maxUnloadingTime` is how long the driver waits while the goods are unloaded.
 */
const createSampleShipmentDates = (loadingDay: number, arrivalDay: number, maxUnloadingTime = '1天') => ({
  fahuo_timea: formatHourOnDay(loadingDay, 9),
  daohuo_time: formatHourOnDay(arrivalDay, 16),
  xiehuoshijian: maxUnloadingTime,
})
const takenByDriver = { driverId: 104 }

const distantMarket = {
  get_user_danwei: '成都城北粮油市场',
  get_user_name: '蒋文秀',
  get_user_phone: '13900000031',
  get_user_address: '成都市城北粮油市场 3 区 12 号',
}
const routeToMarket = [
  [106.482, 29.602, '青禾县桑溪镇槐树街 12 号'],
  [106.23, 29.86, '铜梁服务区'],
  [105.87, 30.21, '潼南区'],
  [105.59, 30.49, '遂宁市'],
  [105.03, 30.58, '乐至县'],
  [104.52, 30.61, '龙泉驿区'],
  [104.07, 30.71, '成都市城北粮油市场'],
].map(([longitude, latitude, address], index) => ({
  address,
  longitude,
  latitude,
  locationQualityReport: { accuracy: 10, adviseMessage: '' },
  time: timeP(hoursAgo(100 - index * 0.8)),
}))

/** The door factory, which ships its doors to dealers. */
const doorFactory = {
  merchant_name: '桑溪木门厂',
  merchant_user_name: '沈国梁',
  merchant_user_phone: '13800000021',
  send_address: '青禾县桑溪镇工业路 8 号',
  goods_name: '烤漆静音门',
  descc: '纸箱加护角',
  good_img_thumbnail: getDoorPicturePath('bars', 'white'),
  need_xinpian: 0,
}
const doorDealer = {
  get_user_danwei: '永和门业贸易',
  get_user_name: '梁永和',
  get_user_phone: '13800000023',
  get_user_address: '青禾县石桥镇物流园 2 号楼',
}

export const freightOrders = table('freightOrders', (): StoredFreightOrder[] => [
  createFreightOrder(7101, 11, freightPublished, -12, {
    ...zhouDehai,
    ...smallVehicle,
    ...canteen,
    ...beans,
    ...createSampleShipmentDates(3, 3),
    create_at: formatHoursAgo(1),
    postage: '260',
  }),
  createFreightOrder(7102, 11, freightOffered, 3, {
    ...zhouDehai,
    ...largeVehicle,
    ...supermarket,
    ...rice,
    ...createSampleShipmentDates(1, 1),
    postage: '480',
    jishufei: '24',
    beizhu: '怕雨，带上篷布',
  }),
  createFreightOrder(7103, 12, freightOffered, 5, {
    merchant_user_name: '许木匠',
    merchant_user_phone: '13800000005',
    ...largeVehicle,
    get_user_name: '陈阿婆',
    get_user_phone: '13800000007',
    get_user_address: '青禾县桑溪镇槐树街 7 号',
    goods_name: '实木门',
    goods_num: '6扇',
    descc: '毛毯和纸板包角',
    good_img_thumbnail: getDoorPicturePath('panels', 'walnut'),
    ...createSampleShipmentDates(2, 2),
    postage: '350',
    jishufei: '18',
  }),
  createFreightOrder(7104, 11, freightOffered, 8, {
    ...zhouDehai,
    ...smallVehicle,
    ...canteen,
    ...oil,
    ...createSampleShipmentDates(1, 2),
    ...takenByDriver,
    order_id: 6011,
    end_time: timeP(hoursAgo(0) + 1800),
    postage: '300',
    jishufei: '15',
  }),
  createFreightOrder(7105, 11, freightAgreeing, 20, {
    ...zhouDehai,
    ...largeVehicle,
    ...supermarket,
    ...rice,
    ...createSampleShipmentDates(1, 2, '2天'),
    ...takenByDriver,
    order_id: 6024,
    postage: '520',
    jishufei: '26',
  }),
  createFreightOrder(7106, 11, freightUnderWay, 30, {
    ...zhouDehai,
    ...smallVehicle,
    ...canteen,
    ...rice,
    ...createSampleShipmentDates(0, 1),
    ...takenByDriver,
    order_id: 6012,
    sj_ok_time: formatHoursAgo(6),
    postage: '280',
    shiji_postage_pay_orderid: 6013,
    jishufei: '14',
    jishu_pay_orderid: 6014,
  }),
  createFreightOrder(7107, 11, freightSigned, 120, {
    ...zhouDehai,
    ...largeVehicle,
    ...distantMarket,
    ...oil,
    ...createSampleShipmentDates(-4, -3),
    ...takenByDriver,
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
  createFreightOrder(7108, 3446, freightUnderWay, 9, {
    ...doorFactory,
    ...largeVehicle,
    ...doorDealer,
    ...createSampleShipmentDates(0, 1),
    ...takenByDriver,
    order_id: 6025,
    goods_num: '60樘',
    sj_ok_time: formatHoursAgo(4),
    postage: '380',
    shiji_postage_pay_orderid: 6015,
    jishufei: '19',
    jishu_pay_orderid: 6016,
  }),
  createFreightOrder(7109, 3446, freightSigned, 90, {
    ...doorFactory,
    ...largeVehicle,
    ...doorDealer,
    ...createSampleShipmentDates(-3, -2),
    ...takenByDriver,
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
  createFreightOrder(7110, 3446, freightUnderWay, 12, {
    ...doorFactory,
    ...smallVehicle,
    ...createSampleShipmentDates(0, 1),
    ...takenByDriver,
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

/** Pictures and videos that drivers have uploaded. */
export const freightUploads = table('freightUploads', (): (FreightUpload & { orderId: number })[] => [
  {
    id: 1,
    orderId: 7106,
    create_at: formatHoursAgo(5),
    descc: '装好了，篷布也盖上了',
    content: [getPicturePath('sheaf-of-rice', 'amber'), getPicturePath('delivery-truck', 'blue')].join('|'),
    contentb: '',
  },
  {
    id: 2,
    orderId: 7107,
    create_at: formatHoursAgo(99),
    descc: '',
    content: getPicturePath('package', 'sand'),
    contentb: '/film/noodles.mp4',
  },
])

/**
 * The routes that drivers have recorded. `order_id` is the id of the driver's service fee. `content` contains the
 * points of the route as JSON.
 */
export const recordedRoutes = table('freightWays', (): { order_id: number; content: string }[] => [
  { order_id: 6010, content: JSON.stringify(routeToMarket) },
])
