/*
 * Provides the sample data for housekeeping: categories, bookable services, reviews, orders,
 * registered workers and service halls. Services are the centre: they point to a category by ID,
 * while reviews and orders point to a service by ID. `getMerchantPrice` turns a service's base
 * price into what one of the two companies charges, based on the category. Sample orders are
 * derived from the services through `findHousekeepingService`, and copy the name, picture and
 * price. Reviews and orders are tables, and the other lists are plain arrays.
 */
import type {
  ServiceHall,
  ServiceOrder,
  ServiceReview,
  WorkerReply,
} from '../../src/areas/city/housekeeping/replies.ts'
import { ServiceOrderStatus } from '../../src/areas/city/housekeeping/serviceOrderStatus.ts'
import { formatTime } from '../../src/common/time.ts'
import { getBannerPath, getAvatarPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'

// Merchant IDs of the two housekeeping companies. Both offer all services, but each is cheaper in its specialty.
export const cleaningCompanyId = 29
/**
 * `getMerchantPrice` compares merchants with this ID only, so any other merchant gets the cleaning
 * company's prices.
 */
export const nannyAgencyId = 30

/**
 * Opened by the last category, which leads to a page of its own and has no services.
 */
const serviceHallsPage = '/pages/userModule/housekeeping/newHousekeeping/lifeHall'
/**
 * A category's ID is its position, starting at 1. Services, `popularCategoryIds` and the two care
 * constants below rely on these numbers: 月嫂 is the tenth entry and so has ID 10. Inserting or
 * moving an entry means updating all of them. `url` is empty unless the entry names a page.
 */
export const serviceCategories = (
  [
    ['日常保洁', 'broom', 'teal'],
    ['深度保洁', 'bucket', 'blue'],
    ['擦玻璃', 'window', 'blue'],
    ['油烟机清洗', 'cooking', 'amber'],
    ['空调清洗', 'snowflake', 'blue'],
    ['洗衣机清洗', 'soap', 'violet'],
    ['卫生间清洁', 'toilet', 'teal'],
    ['沙发清洗', 'couch-and-lamp', 'sand'],
    ['管道疏通', 'plunger', 'red'],
    ['月嫂', 'baby-bottle', 'pink'],
    ['老人陪护', 'manual-wheelchair', 'green'],
    ['服务馆', 'office-building', 'sand', serviceHallsPage],
  ] as [name: string, drawing: string, tint: Tint, url?: string][]
).map(([name, drawing, tint, url = ''], index) => ({
  id: index + 1,
  name,
  thumb: getPicturePath(drawing, tint),
  url,
}))

/** IDs of the categories whose services appear on the housekeeping home page. */
export const popularCategoryIds = [1, 4, 10]

export interface Service {
  id: number
  /**
   * ID from `serviceCategories`. It also decides which company has the service as its specialty.
   */
  categoryId: number
  name: string
  /**
   * Names of the drawings, not paths. The first one becomes the thumbnail of a sample order, so
   * the list can't be empty.
   */
  drawings: string[]
  /**
   * Shared by all pictures of the service.
   */
  tint: Tint
  description: string
  /**
   * Prices are in yuan, before the surcharge that `getMerchantPrice` may add. Sample orders use
   * the first variant, so each service needs at least one.
   */
  variants: [name: string, price: number][]
}
/** Creates a sample service. `drawings` lists the names of its pictures, separated by spaces. */
const createSampleHousekeepingService = (
  id: number,
  categoryId: number,
  name: string,
  drawings: string,
  tint: Tint,
  description: string,
  ...variants: Service['variants']
): Service => ({ id, categoryId, name, drawings: drawings.split(' '), tint, description, variants })

/**
 * The IDs are written out, so entries can be reordered freely, unlike those of
 * `serviceCategories`. Reviews and sample orders refer to them.
 */
export const services: Service[] = [
  createSampleHousekeepingService(
    101,
    1,
    '日常保洁',
    'broom bucket sponge',
    'teal',
    '扫地、拖地、擦灰，厨房和卫生间收拾干净。工具自带。',
    ['2小时', 80],
    ['3小时', 115],
    ['4小时', 150],
  ),
  createSampleHousekeepingService(
    102,
    1,
    '搬家前后保洁',
    'house broom soap',
    'green',
    '搬走前扫清，搬进前擦好。垃圾带下楼。',
    ['60平方米以内', 180],
    ['90平方米以内', 260],
  ),
  createSampleHousekeepingService(
    103,
    2,
    '深度保洁',
    'sponge lotion-bottle bucket',
    'blue',
    '柜顶、缝隙、灯罩都擦到，两个人一起做。',
    ['每平方米', 6],
  ),
  createSampleHousekeepingService(
    104,
    3,
    '擦玻璃',
    'window soap sponge',
    'blue',
    '里外两面都擦，纱窗拆下来洗。',
    ['5扇以内', 99.5],
    ['10扇以内', 180],
  ),
  createSampleHousekeepingService(
    105,
    4,
    '油烟机拆洗',
    'cooking soap sponge',
    'amber',
    '拆下来用蒸汽洗，装好再试机。',
    ['普通油烟机', 128],
    ['侧吸式', 148],
  ),
  createSampleHousekeepingService(
    106,
    4,
    '厨房去油',
    'pot-of-food sponge lotion-bottle',
    'amber',
    '灶台、墙砖、橱柜门上的油一次擦净。',
    ['一间', 160],
  ),
  createSampleHousekeepingService(
    107,
    5,
    '空调清洗',
    'snowflake wind-face soap',
    'blue',
    '拆滤网，洗内机，出风口消毒。',
    ['挂机', 80],
    ['柜机', 120],
  ),
  createSampleHousekeepingService(
    108,
    6,
    '洗衣机清洗',
    'soap bucket lotion-bottle',
    'violet',
    '拆出内筒洗，除霉去味。',
    ['波轮', 90],
    ['滚筒', 130],
  ),
  createSampleHousekeepingService(
    109,
    7,
    '卫生间清洁',
    'toilet shower soap',
    'teal',
    '去水垢、去霉斑，地漏也通一通。',
    ['一间', 70],
  ),
  createSampleHousekeepingService(
    110,
    8,
    '布艺沙发清洗',
    'couch-and-lamp sponge soap',
    'sand',
    '上门吸尘、干泡清洗，四小时能坐。',
    ['每座', 35],
  ),
  createSampleHousekeepingService(111, 9, '管道疏通', 'plunger toilet bucket', 'red', '不通不收钱。', ['一处', 80]),
  createSampleHousekeepingService(
    112,
    10,
    '月嫂',
    'baby-bottle baby pot-of-food',
    'pink',
    '住家照顾产妇和孩子，含月子餐。可以先见面。',
    ['26天', 6800],
    ['15天', 4200],
  ),
  createSampleHousekeepingService(
    113,
    10,
    '育儿嫂',
    'baby teddy-bear baby-bottle',
    'pink',
    '白天带孩子，做孩子的饭。',
    ['一天', 180],
  ),
  createSampleHousekeepingService(
    114,
    11,
    '老人陪护',
    'manual-wheelchair bowl-with-spoon stethoscope',
    'green',
    '陪着吃饭、吃药、散步，也陪去医院。',
    ['半天', 90],
    ['一天', 160],
  ),
]

/**
 * Accepts a number or a numeric string, so both 104 and "104" find the same service. Text that
 * isn't numeric becomes NaN, which equals no ID, and the result is undefined.
 */
export const findHousekeepingService = (id: unknown) => services.find((service) => service.id === Number(id))

/**
 * Keeps the order of `drawings`, so the first path is the same picture that a sample order shows
 * as `good_thumb`.
 */
export const getServicePicturePaths = ({ drawings, tint }: Service) =>
  drawings.map((drawing) => getPicturePath(drawing, tint))

/**
 * Must match the position of 月嫂 in `serviceCategories`. It affects both prices and the choice of
 * company for sample orders.
 */
const newbornCareCategoryId = 10
/**
 * Must match the position of 老人陪护 in `serviceCategories`. Only the price calculation uses it.
 */
const elderlyCareCategoryId = 11

/** Returns a merchant's price for a service. Merchants charge 10% more for services outside their specialty. */
export function getMerchantPrice(merchantId: number, { categoryId }: Service, basePrice: number) {
  const isNannyAgency = merchantId === nannyAgencyId
  const isCareService = [newbornCareCategoryId, elderlyCareCategoryId].includes(categoryId)
  // The nanny agency specializes in the two care categories, and the cleaning company in
  // everything else. For service 112 at 6800 yuan, the agency charges 6800 and the cleaning
  // company 7480.
  const isSpecialty = isNannyAgency ? isCareService : !isCareService
  // The caller passes the price of the chosen variant, which is returned without rounding here.
  if (isSpecialty) return basePrice
  // Add 10% and round the price to a tenth of a yuan.
  const priceInTenthsOfYuan = Math.round(basePrice * 11)
  // Multiplying by 11 gives the raised price in tenths, so rounding happens on whole numbers
  // before the division. A base price of 99.5 gives 1094.5, which rounds up to 1095 and returns
  // 109.5.
  return priceInTenthsOfYuan / 10
}

/**
 * `serviceId` links a review to its service, while the company appears only by name: the two
 * reviews of service 101 are about different companies. `evaluate_img` is an array, but one
 * element can hold several paths joined with commas, as in the first review.
 */
export const serviceReviews = table('serviceReviews', (): (ServiceReview & { serviceId: number })[] => [
  {
    serviceId: 101,
    user_nickname: '陈阿婆',
    image: getAvatarPath('old-woman-light', 'violet'),
    evaluate_xing: 5,
    evaluate_content: '准点到，边角都擦到了。走的时候把垃圾也带走了。',
    create_time: formatHoursAgo(52),
    evaluate_img: [[getPicturePath('broom', 'teal'), getPicturePath('window', 'blue')].join(',')],
    merchant_name: '放心家政',
  },
  {
    serviceId: 101,
    user_nickname: '何老师',
    image: getAvatarPath('woman-teacher-light', 'teal'),
    evaluate_xing: 4,
    evaluate_content: '两小时刚好打扫完两间屋。',
    create_time: formatHoursAgo(190),
    evaluate_img: [],
    merchant_name: '桂姐月嫂',
  },
])

/**
 * An order keeps its own copy of the service's name, variant, picture and price, so editing
 * `services` doesn't change an order that already exists. `serviceId` keeps the link to the
 * service.
 */
export interface BookedService extends ServiceOrder {
  id: number
  /**
   * A `ServiceOrderStatus`.
   */
  status: number
  user_id: number
  /**
   * The company that does the work. Sample orders use `cleaningCompanyId` or `nannyAgencyId`.
   */
  merchant_id: number
  serviceId: number
}

/**
 * Contact details by user ID, which are copied into the sample orders. A user without an entry
 * gets an order without these fields, because spreading undefined adds nothing.
 */
const customerAddresses: Record<number, { nickname: string; phone: string; detailed_address: string }> = {
  101: { nickname: '林小满', phone: '13800000001', detailed_address: '青禾县桑溪镇槐树街20号二楼' },
  107: { nickname: '陈阿婆', phone: '13800000007', detailed_address: '青禾县桑溪镇槐树街7号一楼' },
}

/** Creates a sample order for the first variant of a service. */
function createSampleServiceOrder(
  id: number,
  status: number,
  placedHoursAgo: number,
  serviceId: number,
  user_id = 101,
): BookedService {
  // The service must exist. With an unknown ID, the next line throws an error.
  const service = findHousekeepingService(serviceId)!
  // Uses the base price. For the services ordered below, this equals the result of
  // `getMerchantPrice`, because they all belong to the cleaning company's specialty.
  const [variantName, price] = service.variants[0]!
  const isNewbornCare = service.categoryId === newbornCareCategoryId
  // The order number adds the ID to a fixed number: order 74001 becomes JZ20261274001. The
  // appointment is at 9:00 on the day that falls 30 hours after the order was placed. For an order
  // placed 2 hours ago, `hoursAgo(-28)` gives a time 28 hours from now, and only its date is kept.
  return {
    id,
    status,
    user_id,
    merchant_id: isNewbornCare ? nannyAgencyId : cleaningCompanyId,
    serviceId,
    order_number: `JZ${20261200000 + id}`,
    good_name: service.name,
    specs_name: variantName,
    good_thumb: getPicturePath(service.drawings[0]!, service.tint),
    merchant_name: isNewbornCare ? '桂姐月嫂' : '放心家政',
    price: price.toFixed(2),
    time: `${formatTime(hoursAgo(placedHoursAgo - 30), 'YYYY-MM-DD')} 09:00`,
    create_time: formatHoursAgo(placedHoursAgo),
    ...customerAddresses[user_id],
  }
}

/**
 * Creates the sample service orders. The arguments are the order's ID and status, how many hours ago it was placed, the
 * service and the customer. The IDs don't overlap with those of shop orders.
 */
export const createSampleServiceOrders = () => [
  createSampleServiceOrder(74001, ServiceOrderStatus.unpaid, 2, 104),
  createSampleServiceOrder(74002, ServiceOrderStatus.paid, 26, 105),
  createSampleServiceOrder(74003, ServiceOrderStatus.inProgress, 30, 101),
  createSampleServiceOrder(74004, ServiceOrderStatus.finished, 34, 107),
  createSampleServiceOrder(74005, ServiceOrderStatus.confirmed, 58, 109),
  createSampleServiceOrder(74006, ServiceOrderStatus.reviewed, 120, 101),
  createSampleServiceOrder(74007, ServiceOrderStatus.refundRequested, 44, 110),
  createSampleServiceOrder(74008, ServiceOrderStatus.refunded, 240, 111),
  createSampleServiceOrder(74009, ServiceOrderStatus.cancelled, 300, 102),
  createSampleServiceOrder(74010, ServiceOrderStatus.paid, 27, 101, 107),
  createSampleServiceOrder(74011, ServiceOrderStatus.refundRequested, 50, 108, 107),
]
/**
 * Passes the function itself instead of its result. Each call creates new order objects, with
 * times relative to the moment of that call.
 */
export const serviceOrders = table('serviceOrders', createSampleServiceOrders)

/** The district's public register of domestic workers. */
export const workers: (WorkerReply & { housePeople: { id: number } })[] = [
  {
    housePeople: {
      id: 1,
      img: getAvatarPath('woman-light', 'teal'),
      number: 'QH-JZ-2024-0117',
      name: '田秀英',
      sex: '2',
      age: 46,
      city: '青禾县桑溪镇',
      IDCard: '50010119800412302X',
      work_year: 11,
      marriage: '已婚',
      education: '高中',
      healthy: '良好',
      credit_status: '良好',
      assessment: '合格',
      skills_level: '三级',
      limit_time: '2027年6月30日',
      employment: getPicturePath('scroll', 'amber'),
      skillset: getPicturePath('scroll', 'teal'),
      experience: [
        { exp_time: '2019年至今', exp_name: '放心家政', exp_content: '日常保洁、家电清洗，带过六个徒弟。' },
        { exp_time: '2015年至2019年', exp_name: '青禾县人民医院', exp_content: '病区保洁。' },
      ],
      glory: [
        { glory_time: '2023年', glory_name: '全县家政技能比赛二等奖', glory_content: '四十分钟收拾好一间厨房。' },
      ],
    },
    houseSkills: [
      { img: getPicturePath('broom', 'teal'), name: '保洁' },
      { img: getPicturePath('window', 'blue'), name: '擦玻璃' },
      { img: getPicturePath('soap', 'violet'), name: '家电清洗' },
      { img: getPicturePath('pot-of-food', 'amber'), name: '做饭' },
      { img: getPicturePath('manual-wheelchair', 'green'), name: '老人陪护' },
    ],
    merchant: {
      merchant_name: '放心家政',
      merchant_address: '青禾县书院街 15 号',
      merchant_introduce: '2016年开的家政公司，二十三位阿姨都有健康证。不满意重做，东西弄坏了照赔。',
    },
    count: 128,
    score: 4.7,
    houseComment: [
      {
        image: getAvatarPath('old-woman-light', 'violet'),
        user_nickname: '陈阿婆',
        create_time: '2026-12-18 16:20:00',
        level: 5,
        content: '手脚快，人也和气，还教我怎么洗纱窗。',
      },
      {
        image: '',
        user_nickname: '',
        create_time: '2026-12-02 10:05:00',
        level: 4,
        content: '比约好的晚到十分钟，活干得仔细。',
      },
    ],
  },
]

/**
 * Two fields depend on a hall's position. Only the first hall has a `url`, and the third has an
 * empty `carousel`, so reordering the list moves these cases to other halls. For the others,
 * `carousel` joins a banner and the hall's own picture with a comma. Coordinates are converted to
 * strings.
 */
export const serviceHalls: (ServiceHall & { id: number })[] = (
  [
    [
      '桑溪服务馆',
      '家政、缴费、寄件，一处办好',
      '青禾县桑溪镇槐树街 2 号',
      29.5483,
      106.556,
      'convenience-store',
      'teal',
    ],
    ['书院街服务馆', '可以先见阿姨，再下单', '青禾县书院街 30 号', 29.5465, 106.5509, 'office-building', 'sand'],
    ['石桥服务馆', '周末也开，老人有座', '青禾县石桥镇桥头 11 号', 29.5335, 106.5682, 'houses', 'green'],
  ] as const
).map(([name, synopsis, address, latitude, longitude, drawing, tint], index) => ({
  id: index + 1,
  name,
  synopsis,
  address,
  latitude: String(latitude),
  longitude: String(longitude),
  img: getPicturePath(drawing, tint),
  carousel:
    index === 2
      ? ''
      : [getBannerPath('有事进来问', synopsis, `${drawing}.broom`, tint), getPicturePath(drawing, tint)].join(','),
  url: index === 0 ? '/pages/userModule/housekeeping/jzIndex' : '',
}))
