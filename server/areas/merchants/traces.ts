/*
 * Answers two lookups from sample records held in module constants: the origin of a farm product
 * by its numeric ID, and a door order by its order number. A product's record names its shop only
 * by ID, so its handler looks up the shop on each request and adds a `merchant` part to the reply.
 * A door order already contains its shop and address and is returned as stored. Neither handler
 * goes through `requireLogin` or changes the records.
 */
import { ok, refuse, type Area } from '../../area.ts'
import { findShopById } from '../../data/shops.ts'
import { getAvatarPath, getHomeBannerPath, getPicturePath } from '../../pictures/paths.ts'
import { hoursAgo } from '../../tables.ts'

/**
 * The sample records call this while the module loads, so their times stay fixed until the server
 * restarts. An age of 2 days becomes `hoursAgo(48)`.
 */
const getUnixTimeDaysAgo = (days: number) => hoursAgo(days * 24)

/**
 * `picturePath` may be left out or empty, and `img` is then an empty string. The `planting` list
 * isn't sorted anywhere, so write its steps oldest first, as the rice does with 250, 222, 190, 86
 * and 2 days.
 */
const createSampleCultivationStep = (
  title: string,
  workerName: string,
  daysAgo: number,
  description: string,
  picturePath = '',
) => ({
  title,
  operation: workerName,
  content: description,
  img: picturePath,
  create_time: getUnixTimeDaysAgo(daysAgo),
})
/**
 * `imgs` is a single string: three paths are joined with two commas, and one path stands alone. A
 * path that contains a comma would therefore be split wrongly by a reader of the list.
 */
const createSampleTestReport = (
  title: string,
  laboratory: string,
  reportNumber: string,
  daysAgo: number,
  picturePaths: string[],
) => ({
  title,
  institutions: laboratory,
  number: reportNumber,
  issues_time: getUnixTimeDaysAgo(daysAgo),
  imgs: picturePaths.join(','),
})

/**
 * The rice trace sends this whole list as `typeTwo` and points to its own grade with `type_id: 2`.
 * Its `typeOne` name is written out separately, so change both together.
 */
const riceTypes = [
  { id: 1, img: getPicturePath('cooked-rice', 'amber'), name: '一级', level: 3, detail: '碎米少于 5%，适合天天吃' },
  { id: 2, img: getPicturePath('cooked-rice', 'red'), name: '特级', level: 4, detail: '碎米少于 3%，当年新米' },
  { id: 3, img: getPicturePath('cooked-rice', 'green'), name: '有机', level: 5, detail: '三年不用化肥农药，有认证' },
]

/** Sample farm products with proof of their origin, which users see when they scan the code on the package. */
const traces = [
  {
    id: 1,
    product: {
      img: getPicturePath('sheaf-of-rice', 'green'),
      name: '桑溪镇一季稻',
      content: '南坡梯田，山泉水灌溉，一年只种一季。收割后低温储存，下单才碾。',
      collect_time: '2026-09-28',
      variety: '宜香优 2115',
      type_id: 2,
      longitude: 106.5405,
      latitude: 29.565,
      address: '重庆市青禾县桑溪镇南坡村梯田 3 号田',
      merchant_id: 11,
    },
    typeOne: { name: '特级大米' },
    typeTwo: riceTypes,
    authoritative: [
      createSampleTestReport('农药残留检测', '青禾县农产品质量检验站', 'QH-2026-0931', 78, [
        getPicturePath('scroll', 'sand'),
        getPicturePath('microscope', 'teal'),
        getPicturePath('page-facing-up', 'blue'),
      ]),
      createSampleTestReport('重金属检测', '重庆市粮油检测中心', 'CQ-LY-26-11806', 74, [
        getPicturePath('test-tube', 'violet'),
      ]),
    ],
    planting: [
      createSampleCultivationStep(
        '育秧',
        '周德海',
        250,
        '选种后温水浸泡，大棚里育 28 天。',
        getPicturePath('seedling', 'green'),
      ),
      createSampleCultivationStep(
        '插秧',
        '周德海',
        222,
        '人工插秧，行距一尺。',
        getPicturePath('woman-farmer-light', 'green'),
      ),
      createSampleCultivationStep('施肥', '吴春生', 190, '只用牛场发酵过的牛粪。', ''),
      createSampleCultivationStep('收割', '周德海', 86, '晴天收，当天入仓。', getPicturePath('sheaf-of-rice', 'amber')),
      createSampleCultivationStep('碾米装袋', '周德海', 2, '', getPicturePath('package', 'sand')),
    ],
    intoA: { business_license_img: getPicturePath('scroll', 'red'), customer_phone: '0771-6810011' },
  },
  {
    id: 2,
    product: {
      img: getPicturePath('honey-pot', 'amber'),
      name: '南坡百花蜜',
      content: '四十箱蜂，一年摇两次。不加糖，不加热。',
      collect_time: '2026-06-12',
      variety: '中华蜜蜂',
      type_id: 0,
      longitude: 106.5391,
      latitude: 29.5688,
      address: '重庆市青禾县南坡村 2 组',
      merchant_id: 16,
    },
    typeOne: { name: '土蜂蜜' },
    typeTwo: [],
    authoritative: [
      createSampleTestReport('蜂蜜真实性检测', '青禾县农产品质量检验站', 'QH-2026-0417', 180, [
        getPicturePath('scroll', 'sand'),
      ]),
    ],
    planting: [],
    intoA: { business_license_img: getPicturePath('scroll', 'red'), customer_phone: '' },
  },
]

/** Sample orders for doors. The chip inside a door contains the number of its order. */
const doorOrders = [
  {
    order_number: 'KS20261108007',
    normList: [
      { good_name: '橡木卧室门 2100×900', out_time: '2026-11-25 09:20', in_time: '2026-11-23 16:45' },
      { good_name: '橡木门套', out_time: '', in_time: '' },
    ],
    address_data: { nickname: '林小满', phone: '13800000001', address: '重庆市青禾县桑溪镇槐花巷 12 号' },
    merchantInfo: { merchant_name: '许木匠门铺', merchant_address: '青禾县石桥镇木器巷 3 号' },
    merchant_addressb: '青禾县工业园 8 号成品仓',
    order_pay_way: '微信支付',
  },
  {
    order_number: 'KS20261219002',
    normList: [{ good_name: '松木书房门 2000×800', out_time: '', in_time: '2026-12-20 10:05' }],
    address_data: { nickname: '何青', phone: '13800000008', address: '重庆市青禾县书院街 8 号' },
    merchantInfo: { merchant_name: '许木匠门铺', merchant_address: '青禾县石桥镇木器巷 3 号' },
    merchant_addressb: '',
    order_pay_way: '余额支付',
  },
]

export const traceArea: Area = {
  merchant: {
    suyuan({ id }) {
      // `Number` lets an ID sent as text match, such as "2" for the honey. A missing ID becomes
      // NaN, which equals no ID.
      const trace = traces.find(({ id: traceId }) => traceId === Number(id))
      // Runs even if no trace was found, in which case the shop's ID is undefined. The check below
      // covers both results.
      const shop = findShopById(trace?.product.merchant_id)
      // A trace whose `merchant_id` has no shop gets the same refusal as an unknown ID, so each
      // sample needs an existing shop.
      if (!trace || !shop) return refuse('没有查到这件产品')
      const { merchant_name, merchant_sketch } = shop
      return ok({
        ...trace,
        merchant: {
          merchant_img: getAvatarPath('man-farmer-light', 'green'),
          merchant_name,
          merchant_sketch,
          merchant_introduce: `${merchant_sketch}。每一批都留样，送检结果贴在店里，谁都能看。`,
          merchant_imgs: [
            getHomeBannerPath('看得见的田', '南坡梯田，常年开放参观', 'sheaf-of-rice.sunrise-over-mountains', 'green'),
            getHomeBannerPath('自己的仓', '低温存放，下单才装', 'package.house', 'sand'),
          ].join(','),
        },
      })
    },
  },
  door: {
    orderDetailXinpain: ({ orderNo }) => {
      // The whole number must match, including the letters and their case.
      const order = doorOrders.find(({ order_number }) => order_number === String(orderNo))
      return order ? ok(order) : refuse('没有这个订单')
    },
  },
}
