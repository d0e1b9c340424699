import { ChipSaleStatus, depositPerAnimal, type ChipSale } from '../../../src/areas/farm/chips/chipSale.ts'
import type { ChipSaleAsOrder } from '../../../src/areas/farm/chips/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import {
  chipCartLines,
  markChipSaleAsDelivered,
  withdrawAnimalsFromSale,
  createChipCartLine,
  findLatestSaleByChip,
  findSellableAnimal,
  getRoleForAnimal,
  chipSales,
  markChipSaleAsPaid,
  getAnimalDeliveryStatus,
  type SoldAnimal,
  type StoredChipSale,
} from '../../data/chipSales.ts'
import { findAnimalByChip, animals } from '../../data/farm.ts'
import { findManagedFarmId } from '../../data/farmPeople.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { chipSaleKind, guest, registerOrderKind, startPaymentInWeChatBrowser } from '../../pay.ts'
import { requireFarm } from '../../requireFarm.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

const createSaleNotFoundReply = () => refuse('没有找到订单')

/** Converts a sale to the app's format. Leaves out the animals, because each API method formats them differently. */
function toChipSaleWithoutAnimals(sale: StoredChipSale): ChipSale {
  const { id, farmId, status, soldAnimals, createdAt, nickname, phone, address } = sale
  const { merchant_name, merchant_phone, merchant_img, merchant_sketch, merchant_address } = findShopById(farmId)!
  return {
    id,
    status,
    order_number: `${formatTime(createdAt, 'YYYYMMDD')}${id}`,
    order_price: (Number(depositPerAnimal) * soldAnimals.length).toFixed(2),
    address_data: { nickname, phone, detailed_address: address },
    merchant_info: { merchant_name, merchant_phone, merchant_img, merchant_sketch, merchant_address },
    merchant_addressb: merchant_address,
  }
}
/** Returns the animals of a sale, including their breed (`niu_cate`) and sex (`niu_color`). */
const getSoldAnimalsWithBreed = (sale: StoredChipSale) =>
  sale.soldAnimals.map((soldAnimal) => {
    const { niu_cate, niu_color } = findAnimalByChip(soldAnimal.xinpian_num) ?? {}
    return { niu_cate, niu_color, ...soldAnimal }
  })

/** Finds the sale whose ID is in the request. Each API method uses a different field name for the ID. */
const findRequestedSale = ({ orderid, orderId, order_id }: Fields) =>
  chipSales.find(({ id }) => id === Number(orderid ?? orderId ?? order_id))

/** Returns the deposit for a sale in cents, or an error message if the buyer can't pay for it. */
function getDepositOrError(sale: StoredChipSale | undefined) {
  if (!sale) return '没有找到订单'
  if (sale.status === ChipSaleStatus.cancelled) return '该订单已取消'
  if (sale.status !== ChipSaleStatus.unpaid) return '该订单已支付'
  return Number(depositPerAnimal) * 100 * sale.soldAnimals.length
}

registerOrderKind(chipSaleKind, {
  getPriceOrError: (fields) => getDepositOrError(findRequestedSale(fields)),
  onPaid(fields, me) {
    const sale = findRequestedSale(fields)!
    // If the buyer's phone number doesn't belong to any user, the seller has probably mistyped it. Replace it with the
    // payer's number, so that somebody can sign for the animals.
    if (me !== guest && !findPersonByMobile(sale.phone)) sale.phone = me.mobile
    markChipSaleAsPaid(sale)
    const signOffPage = `/pages/buysellcattle/order-qianshou?xinpian_num=${sale.soldAnimals[0]!.xinpian_num}`
    notifyUser(findPersonByMobile(sale.phone)?.id, '牛在路上了，到了请签收', signOffPage)
    return sale.id
  },
  getShopId: (fields) => findRequestedSale(fields)?.farmId,
})

/** Whether the user can sign for the delivery of a sale. Only the buyer can do so, and only after paying. */
const canSignForDelivery = (sale: StoredChipSale | undefined, me: Person): sale is StoredChipSale =>
  sale?.status === ChipSaleStatus.paid && sale.phone === me.mobile

/** Marks a sale as delivered, if the buyer has entered the correct SMS code. */
function signForDelivery(sale: StoredChipSale | undefined, me: Person, smsCode: unknown) {
  if (!canSignForDelivery(sale, me)) return createSaleNotFoundReply()
  if (!redeemSmsCode(sale.phone, smsCode)) return refuse('验证码不对')
  markChipSaleAsDelivered(sale)
  return ok(null, '签收成功')
}
const sendSignOffCode = requireLogin((fields, { me }) => {
  const sale = findRequestedSale(fields)
  return canSignForDelivery(sale, me) ? sendSmsCode(sale.phone) : createSaleNotFoundReply()
})

/**
 * Returns the animals that a farm wants to sell. `goodData` contains either the ID of a single animal, or the IDs of
 * several lines in the farm's sales cart. Returns an error message if the farm can't sell all of them.
 */
function getAnimalsToSellOrError(
  { form_car, goodData, weight, unit_price }: Fields,
  farmId: number,
): SoldAnimal[] | string {
  const isFromCart = Number(form_car) === 1
  if (isFromCart) {
    const cartLineIds = String(goodData).split('|')
    const lines = chipCartLines.filter((line) => line.farmId === farmId && cartLineIds.includes(String(line.id)))
    // A colleague may have sold or deleted an animal since the user has selected it.
    if (lines.length < cartLineIds.length) return '牛只有变动，请核对后再提交'
    return lines.map((line) => ({
      xinpian_num: line.xinpian_num,
      weight: String(line.weight),
      unit_price: String(line.unit_price),
    }))
  }
  const chip = animals.find(({ id }) => id === Number(goodData))?.xinpian_num
  const xinpian_num = findSellableAnimal(farmId, chip)?.xinpian_num
  if (!xinpian_num || !weight || !unit_price) return '没有找到这头牛'
  return [{ xinpian_num, weight: String(weight), unit_price: String(unit_price) }]
}

/** API methods for selling cattle by their chips, from the farm's sales cart to the delivery at the buyer's farm. */
export const chipArea: Area = {
  cattel: {
    checkAuthFromXp: requireLogin(({ xinpian_num }, { me }) => {
      const animal = findAnimalByChip(xinpian_num)
      if (!animal) return refuse('没有找到这个芯片')
      return ok({ auth: getRoleForAnimal(me, animal), xinpianStatus: getAnimalDeliveryStatus(xinpian_num) })
    }),
    getBaseInfoXp: requireFarm((_fields, farmId) => {
      const { merchant_name, merchant_address, merchant_img, merchant_phone } = findShopById(farmId)!
      return ok({ merchant_name, merchant_address, merchant_img, merchant_phone })
    }),
    addCar: requireFarm(({ xinpian_num, weight, unit_price }, farmId) => {
      const animal = findSellableAnimal(farmId, xinpian_num)
      if (!animal) return refuse('没有找到这头牛')
      const isInCart = chipCartLines.some((line) => line.xinpian_num === animal.xinpian_num)
      if (isInCart) return refuse('这头牛已经在销售车里了')
      chipCartLines.push(
        createChipCartLine({
          id: nextId(),
          animalId: animal.id,
          weight: String(weight),
          unit_price: String(unit_price),
        }),
      )
      return ok(null, '操作成功')
    }),
    carList: requireFarm(({ page }, farmId) => {
      const newestFirst = chipCartLines.filter((line) => line.farmId === farmId).toReversed()
      return ok(paginate(newestFirst, page))
    }),
    delCar: requireFarm(({ id }, farmId) => {
      const index = chipCartLines.findIndex((line) => line.id === Number(id) && line.farmId === farmId)
      if (index < 0) return refuse('已经不在销售车里了')
      chipCartLines.splice(index, 1)
      return ok()
    }),
    delGood: requireFarm(({ xinpian_num }, farmId) => {
      const animal = findSellableAnimal(farmId, xinpian_num)
      if (!animal) return refuse('没有找到这头牛')
      withdrawAnimalsFromSale([animal.xinpian_num!])
      // Don't delete the record, because the vet's cases refer to it. Only clear the animal's farm and chip number.
      Object.assign(animal, { farm: 0, xinpian_num: '' })
      return ok()
    }),
    sendMakeOrderMsg: requireFarm((_fields, farmId) => sendSmsCode(findShopById(farmId)!.merchant_phone)),
    makeOrderFromXp: requireFarm((fields, farmId) => {
      const { toUser, toUserPhone, toUserAddress, code, descc } = fields
      const soldAnimals = getAnimalsToSellOrError(fields, farmId)
      if (typeof soldAnimals === 'string') return refuse(soldAnimals)
      const hasValidPhone = /^1\d{10}$/.test(String(toUserPhone))
      if (!toUser || !toUserAddress || !hasValidPhone) return refuse('请填写正确的收货信息')
      if (!redeemSmsCode(findShopById(farmId)!.merchant_phone, code)) return refuse('验证码不对')
      withdrawAnimalsFromSale(soldAnimals.map(({ xinpian_num }) => xinpian_num))
      const id = nextId()
      chipSales.push({
        id,
        farmId,
        status: ChipSaleStatus.unpaid,
        soldAnimals,
        createdAt: nowInSeconds(),
        message: String(descc ?? ''),
        nickname: String(toUser),
        phone: String(toUserPhone),
        address: String(toUserAddress),
      })
      return ok({ orderId: id }, '下单成功')
    }),
    orderInfo(fields) {
      const sale = findRequestedSale(fields)
      if (!sale) return createSaleNotFoundReply()
      return ok({
        ...toChipSaleWithoutAnimals(sale),
        order_data: getSoldAnimalsWithBreed(sale).map(({ niu_cate, niu_color, weight, unit_price }) => ({
          niu_cate,
          niu_color,
          niu_weight: weight,
          unit_price,
        })),
      })
    },
    /** Prepares a payment in WeChat's built-in browser. For the mini program, only checks that the sale is unpaid. */
    doPayniu(fields, { me = guest }) {
      const depositOrError = getDepositOrError(findRequestedSale(fields))
      if (typeof depositOrError === 'string') return refuse(depositOrError)
      if (Number(fields.type) !== PayType.inWeChat) return ok()
      return startPaymentInWeChatBrowser(me, chipSaleKind, fields)
    },
    orderInfoFromXp: requireLogin(({ xinpian_num }, { me }) => {
      const sale = findLatestSaleByChip(xinpian_num, ChipSaleStatus.paid, ChipSaleStatus.signed)
      if (sale?.phone !== me.mobile) return createSaleNotFoundReply()
      return ok({
        ...toChipSaleWithoutAnimals(sale),
        good_data: getSoldAnimalsWithBreed(sale).map(({ niu_cate, niu_color, weight, unit_price }) => ({
          good_name: niu_cate,
          niu_color,
          weight: `${weight}斤`,
          unit_price,
        })),
      })
    }),
    sendShouhuoMsg: sendSignOffCode,
    sendMsgOrder: sendSignOffCode,
    qianshou: requireLogin((fields, { me }) => signForDelivery(findRequestedSale(fields), me, fields.code)),
    qianshoub: requireLogin(({ xinpian_num, code }, { me }) => {
      const paidSale = findLatestSaleByChip(xinpian_num, ChipSaleStatus.paid)
      return signForDelivery(paidSale, me, code)
    }),
    getOrderFormXinpian: requireLogin(({ xinpian_num }, { me }) => {
      const sale = findLatestSaleByChip(xinpian_num, ...Object.values(ChipSaleStatus))
      if (!sale) return createSaleNotFoundReply()
      const isBuyer = sale.phone === me.mobile
      const isSeller = sale.farmId === findManagedFarmId(me)
      if (!isBuyer && !isSeller) return createSaleNotFoundReply()

      const { order_number, order_price } = toChipSaleWithoutAnimals(sale)
      const firstAnimal = findAnimalByChip(sale.soldAnimals[0]?.xinpian_num)
      return ok<ChipSaleAsOrder>({
        id: sale.id,
        status: sale.status,
        order_number,
        order_price,
        create_at: formatTime(sale.createdAt),
        wuliu_num: '',
        order_message: sale.message,
        cancel_descc: '',
        order_detail: getSoldAnimalsWithBreed(sale).map((animal, id) => ({
          id,
          good_name: animal.niu_cate,
          good_num: 1,
          price: depositPerAnimal,
          good_img: findAnimalByChip(animal.xinpian_num)?.good_img_thumbnail,
        })),
        goodInfo: {
          good_img: [firstAnimal?.good_img_thumbnail, firstAnimal?.good_img].filter(Boolean).join(','),
          good_details: `<p>${firstAnimal?.niu_cate ?? ''}，${firstAnimal?.yangzhimuchang ?? ''}长大，一牛一标，随车有检疫证明。</p>`,
        },
        address_data: JSON.stringify({
          address: '重庆市',
          detailed_address: sale.address,
          nickname: sale.nickname,
          phone: sale.phone,
        }),
      })
    }),
  },
}
