import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { recordAnimalSale } from '../../data/chipSales.ts'
import { findAnimalByChip } from '../../data/farm.ts'
import {
  beefLabels,
  getAnimalsAvailableForOrder,
  getMeatPlantRole,
  getMeatOrderNumberPrefix,
  getSlaughterhouseContact,
  MeatOrderStatus,
  MeatOrderType,
  MeatPlantRole,
  meatOrders,
  type BeefLabel,
  type BeefProduct,
  type StoredMeatOrder,
  type StoredOrderAnimal,
} from '../../data/meatPlants.ts'
import type { Person } from '../../data/people.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Returns the type of order that the user's plant handles, or undefined if the user doesn't own a plant. */
function findOrderTypeOfUsersPlant(me: Person) {
  const role = getMeatPlantRole(me)
  if (role === MeatPlantRole.slaughterhouse) return MeatOrderType.slaughter
  if (role === MeatPlantRole.cuttingPlant) return MeatOrderType.cutting
  return undefined
}

type PlantHandler<Params, Data, Msg> = (params: Params) => Reply<Data, Msg>
/** Wraps a handler so that only the owner of the plant for this type of order can call it. */
function requirePlantOwner<Data, Msg, Params = Fields>(type: MeatOrderType, handler: PlantHandler<Params, Data, Msg>) {
  return requireLogin((params: Params, { me }) => {
    const isPlantOwner = findOrderTypeOfUsersPlant(me) === type
    return isPlantOwner ? handler(params) : refuse('无权限')
  })
}

/** Creates a list of testing institutions. The app expects their names in `staff_name`. */
const createTestingInstitutions = (...names: string[]) =>
  names.map((staff_name, index) => ({ id: index + 1, staff_name }))

/** Returns the names of the fields that describe these certificates: pictures, institution, number, result and date. */
const getCertificateFieldNames = (certificates: string[]) =>
  certificates.flatMap((name) => [name, `${name}_jigou_name`, `${name}_num`, `${name}_result`, `${name}_time`])
/** Returns the request fields with these names as strings. Leaves out fields that the request doesn't contain. */
function pickRequestFields(request: Fields, fieldNames: string[]) {
  const existingNames = fieldNames.filter((name) => name in request)
  return Object.fromEntries(existingNames.map((name) => [name, String(request[name] ?? '')]))
}

const createOrderNotFoundReply = () => refuse('没有找到这个订单')
const findOpenOrder = (id: unknown, type?: MeatOrderType) =>
  meatOrders.find((order) => order.id === Number(id) && order.type === type && order.status === MeatOrderStatus.open)

const createOrderListHandler = (type: MeatOrderType) =>
  requirePlantOwner(type, ({ status, page }) => {
    const matchingOrders = meatOrders.filter((order) => order.type === type && order.status === Number(status))
    const newestFirst = matchingOrders.toReversed()
    return ok(paginate(newestFirst, page))
  })

const createAnimalSearchHandler = (type: MeatOrderType) =>
  requirePlantOwner(type, ({ niu_xinpian, page, page_num: pageSize }) => {
    const searchText = String(niu_xinpian ?? '').trim()
    const matches = getAnimalsAvailableForOrder(type).filter(({ xinpian_num }) => xinpian_num.includes(searchText))
    return ok({ list: paginate(matches, page, Number(pageSize) || 5), count: matches.length })
  })

const createAddOrderHandler = (type: MeatOrderType) =>
  requirePlantOwner(type, (fields) => {
    const good_num = Number(fields.good_num)
    if (!Number.isInteger(good_num) || good_num < 1) return refuse('请输入数量')
    if (!fields.img_c_jigou_name) return refuse('请选择工厂合格证的检测机构')
    const id = nextId()
    const certificateFieldNames = getCertificateFieldNames(['img', 'img_a', 'img_b', 'img_c'])
    meatOrders.push({
      ...pickRequestFields(fields, [...certificateFieldNames, 'img_other', 'img_other_time']),
      id,
      type,
      good_num,
      status: MeatOrderStatus.open,
      shiji_count: 0,
      detail: [],
      create_at: formatTime(nowInSeconds()),
      order_num: `${getMeatOrderNumberPrefix(type)}${formatTime(nowInSeconds(), 'YYYYMMDD')}${id}`,
    })
    return ok(null, '创建成功')
  })

const createAddAnimalsHandler = (type: MeatOrderType) =>
  requirePlantOwner(type, ({ order_id, niu_xinpian }) => {
    const order = findOpenOrder(order_id, type)
    if (!order) return createOrderNotFoundReply()
    const chosenAnimals = niu_xinpian as { niu_xinpian: string; jieliuma: string }[]
    if (!chosenAnimals?.length) return refuse('请选择芯片')
    if (order.detail.length + chosenAnimals.length > Number(order.good_num)) return refuse('芯片比订单的数量多')

    const availableAnimals = new Map(getAnimalsAvailableForOrder(type).map((animal) => [animal.xinpian_num, animal]))
    const areAllAvailable = chosenAnimals.every((animal) => availableAnimals.has(animal.niu_xinpian))
    if (!areAllAvailable) return refuse('有芯片已经在别的订单里了')
    for (const { niu_xinpian: chip, jieliuma: enteredCode } of chosenAnimals) {
      // The slaughterhouse assigns a receiving code (`jieliuma`) to each animal. The cutting plant can't change it.
      const jieliuma = type === MeatOrderType.slaughter ? enteredCode : availableAnimals.get(chip)!.jieliuma
      order.detail.push({ id: nextId(), niu_xinpian: chip, jieliuma })
    }
    return ok(null, '添加成功')
  })

/** Records that a farm has sold an animal to the slaughterhouse, unless the animal's sale is already recorded. */
function recordSaleToSlaughterhouse(chip: string) {
  const animal = findAnimalByChip(chip)
  const isAlreadySold = Boolean(animal?.toInfo)
  if (!animal || isAlreadySold) return
  recordAnimalSale(animal, { ...getSlaughterhouseContact(), weight: animal.niu_weight, unit_price: '' })
}

const createFinishOrderHandler = (type: MeatOrderType) =>
  requirePlantOwner(type, ({ order_id }) => {
    const order = findOpenOrder(order_id, type)
    if (!order) return createOrderNotFoundReply()
    if (!order.detail.length) return refuse('请先添加芯片')
    Object.assign(order, { status: MeatOrderStatus.finished, shiji_count: order.detail.length })
    if (type === MeatOrderType.slaughter) {
      for (const animal of order.detail) recordSaleToSlaughterhouse(animal.niu_xinpian)
    }
    return ok(null, '确认成功')
  })

const findFinishedCuttingOrder = (orderNumber: unknown) =>
  meatOrders.find(
    ({ type, status, order_num }) =>
      type === MeatOrderType.cutting && status === MeatOrderStatus.finished && order_num === String(orderNumber),
  )

/**
 * Creates a handler that binds beef labels to a cutting order. Labels for packs are also bound to one of the order's
 * animals. The request contains either the ID of a single label or the ID of a whole roll of labels.
 */
const createBindLabelsHandler = (product: BeefProduct, codeType: 'label' | 'roll') =>
  requirePlantOwner(MeatOrderType.cutting, ({ id, order_num, niu_xinpian }) => {
    const order = findFinishedCuttingOrder(order_num)
    const animal = order?.detail.find((candidate) => candidate.niu_xinpian === String(niu_xinpian))
    if (!order || (product === 'pack' && !animal)) return createOrderNotFoundReply()
    const hasScannedCode = (label: BeefLabel) => (codeType === 'roll' ? label.rollId : label.id) === Number(id)
    const scannedLabels = beefLabels.filter((label) => label.product === product && hasScannedCode(label))
    if (!scannedLabels.length) return refuse(product === 'patty' ? '这不是牛肉饼码' : '这不是牛肉码')
    if (scannedLabels.some((label) => label.orderId)) return refuse('这个码已经绑定过了')
    for (const label of scannedLabels) Object.assign(label, { orderId: order.id, orderAnimalId: animal?.id })
    return ok(null, '绑定成功')
  })

const getLabelsOfAnimal = (orderAnimalId: number) => beefLabels.filter((label) => label.orderAnimalId === orderAnimalId)
/** Converts labels to the app's format, which only contains their numbers. */
const toLabelRows = (labels: BeefLabel[]) => labels.map(({ id }) => ({ code_num: String(id) }))
/** Returns one page of a list of labels, and the number of labels on all pages. */
const paginateLabels = (labels: BeefLabel[], page: unknown) => ({
  list: paginate(toLabelRows(labels), page),
  count: labels.length,
})

/** Returns a copy of an order that includes the beef labels of each animal. */
function getOrderWithLabels(order: StoredMeatOrder) {
  const getAnimalWithLabels = (animal: StoredOrderAnimal) => {
    const labels = getLabelsOfAnimal(animal.id)
    return { ...animal, count: labels.length, code_list: toLabelRows(labels) }
  }
  return { ...order, detail: order.detail.map(getAnimalWithLabels) }
}

/** API methods for the orders of the slaughterhouse and the cutting plant, and for the labels on the beef. */
export const meatPlantArea: Area = {
  door: {
    merTzStatus: requireLogin((_fields, { me }) => ok({ new_type: getMeatPlantRole(me) })),
    tuzaiOrder: createOrderListHandler(MeatOrderType.slaughter),
    fengeOrder: createOrderListHandler(MeatOrderType.cutting),
    getNiuFromXinpian: createAnimalSearchHandler(MeatOrderType.slaughter),
    getNiuFromXinpianb: createAnimalSearchHandler(MeatOrderType.cutting),
    orderAddGoods: createAddAnimalsHandler(MeatOrderType.slaughter),
    fengeOrderAddGoods: createAddAnimalsHandler(MeatOrderType.cutting),
    orderAddJiyin: requireLogin(({ order_id, this_jyjc: geneticTests }, { me }) => {
      const order = findOpenOrder(order_id, findOrderTypeOfUsersPlant(me))
      if (!order) return createOrderNotFoundReply()
      if (!geneticTests?.length) return refuse('请填写基因编码')
      const untestedAnimals = order.detail.filter((animal) => !animal.this_jyjc)
      if (geneticTests.length > untestedAnimals.length) return refuse('基因编码比未匹配的芯片多')
      for (const [index, geneticTest] of geneticTests.entries()) Object.assign(untestedAnimals[index]!, geneticTest)
      return ok(null, '添加成功')
    }),
    tuzaiOrderEnd: createFinishOrderHandler(MeatOrderType.slaughter),
    fengeOrderEnd: createFinishOrderHandler(MeatOrderType.cutting),
    createTuZaiOrder: createAddOrderHandler(MeatOrderType.slaughter),
    createfengeOrder: createAddOrderHandler(MeatOrderType.cutting),
    getzhengjianname: requireLogin(() =>
      ok({
        a: createTestingInstitutions('青禾县动物卫生监督所', '桑溪镇畜牧兽医站'),
        b: createTestingInstitutions('青禾县动物卫生监督所'),
        c: createTestingInstitutions('青禾县肉品检验站', '重庆市食品检验院'),
        d: createTestingInstitutions('桑溪牛羊屠宰点质检室', '青禾鲜牛肉分割厂质检室'),
      }),
    ),
    niuOrderDetail: requireLogin(({ order_id }, { me }) => {
      const order = meatOrders.find(({ id, type }) => id === Number(order_id) && type === findOrderTypeOfUsersPlant(me))
      return order ? ok(order) : createOrderNotFoundReply()
    }),
    fengeupdateimg: requirePlantOwner(MeatOrderType.cutting, (fields) => {
      const order = meatOrders.find(({ id, type }) => id === Number(fields.order_id) && type === MeatOrderType.cutting)
      if (order?.status !== MeatOrderStatus.finished) return createOrderNotFoundReply()
      Object.assign(order, pickRequestFields(fields, getCertificateFieldNames(['img_a', 'img_b'])))
      return ok(null, '上传成功')
    }),
    searchOrder: requirePlantOwner(MeatOrderType.cutting, ({ order_num }) => {
      const order = findFinishedCuttingOrder(order_num)
      return ok(order ? [getOrderWithLabels(order)] : [])
    }),
    getCodeList: requirePlantOwner(MeatOrderType.cutting, ({ order_detail_id, page }) =>
      ok(paginateLabels(getLabelsOfAnimal(Number(order_detail_id)), page)),
    ),
    getCodeListbing: requirePlantOwner(MeatOrderType.cutting, ({ order_id, page }) => {
      const labels = beefLabels.filter((label) => label.product === 'patty' && label.orderId === Number(order_id))
      return ok(paginateLabels(labels, page))
    }),
    codeBing: createBindLabelsHandler('pack', 'label'),
    codeBingBatch: createBindLabelsHandler('pack', 'roll'),
    codeBingbing: createBindLabelsHandler('patty', 'label'),
    codeBingbingBatch: createBindLabelsHandler('patty', 'roll'),
  },
}
