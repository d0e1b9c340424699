import type { DeliveredOrder } from '../../../src/areas/farm/chips/replies.ts'
import { cancelled, deposit, paid, signed, unpaid, type ChipSale } from '../../../src/areas/farm/chips/sale.ts'
import { formatTime } from '../../../src/common/time.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { chipSaleKind, guest, pay, registerOrderKind } from '../../pay.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import {
  cart,
  deliverSoldAnimals,
  removeFromChipCart,
  createChipCartLine,
  findSaleByChip,
  findSellableAnimal,
  getRoleForAnimal,
  sales,
  transferSoldAnimals,
  getDeliveryStatus,
  cancelUnpaidSales,
  type Sale,
  type Sold,
} from '../../data/chipSales.ts'
import { findAnimalByChip, animals } from '../../data/farm.ts'
import { findFarmId } from '../../data/farmPeople.ts'
import { notify } from '../../data/notices.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'

const missing = '没有找到订单'
function told({ id, farm, status, sold, created, nickname, phone, address }: Sale) {
  const { merchant_name, merchant_phone, merchant_img, merchant_sketch, merchant_address } = findShopById(farm)!
  const record: ChipSale = {
    id,
    status,
    order_number: `${formatTime(created, 'YYYYMMDD')}${id}`,
    order_price: (Number(deposit) * sold.length).toFixed(2),
    address_data: { nickname, phone, detailed_address: address },
    merchant_info: { merchant_name, merchant_phone, merchant_img, merchant_sketch, merchant_address },
    merchant_addressb: merchant_address,
  }
  const lines = sold.map((one) => {
    const { niu_cate, niu_color } = findAnimalByChip(one.xinpian_num) ?? {}
    return { niu_cate, niu_color, ...one }
  })
  return { record, lines }
}

const saleOf = ({ orderid, orderId, order_id }: Fields) =>
  sales.find(({ id }) => id === Number(orderid ?? orderId ?? order_id))
const notOpen = '订单不用付款'

registerOrderKind(chipSaleKind, {
  price(fields) {
    const one = saleOf(fields)
    return one?.status === unpaid ? Number(deposit) * 100 * one.sold.length : notOpen
  },
  paid(fields, me) {
    const one = saleOf(fields)!
    // The seller has mistyped the number: animals of nobody could neither be signed for nor sold again.
    if (me !== guest && !findPersonByMobile(one.phone)) one.phone = me.mobile
    transferSoldAnimals(one)
    const page = `/pages/buysellcattle/order-qianshou?xinpian_num=${one.sold[0]!.xinpian_num}`
    notify(findPersonByMobile(one.phone)?.id, '牛在路上了，到了请签收', page)
    return one.id
  },
  shop: (fields) => saleOf(fields)?.farm,
})

/** Only who has bought them signs for animals. */
const toSign = (one: Sale | undefined, me: Person) =>
  one?.status === paid && one.phone === me.mobile ? one : undefined
function sign(one: Sale | undefined, code: unknown) {
  if (!one) return refuse(missing)
  if (!redeemSmsCode(one.phone, code)) return refuse('验证码不对')
  deliverSoldAnimals(one)
  return ok(null, '签收成功')
}
const codeFor = requireLogin((fields, { me }) => {
  const one = toSign(saleOf(fields), me)
  return one ? sendSmsCode(one.phone) : refuse(missing)
})

/** What a farm sells: one animal, or several from its cart. */
function chosen({ form_car, goodData, weight, unit_price }: Fields, farm: number): Sold[] {
  if (!Number(form_car)) {
    const { xinpian_num } =
      findSellableAnimal(farm, animals.find(({ id }) => id === Number(goodData))?.xinpian_num) ?? {}
    return xinpian_num && weight && unit_price
      ? [{ xinpian_num, weight: String(weight), unit_price: String(unit_price) }]
      : []
  }
  const ids = String(goodData).split('|')
  return cart
    .filter((one) => one.farm === farm && ids.includes(String(one.id)) && findSellableAnimal(farm, one.xinpian_num))
    .map(({ xinpian_num, weight, unit_price }) => ({
      xinpian_num,
      weight: String(weight),
      unit_price: String(unit_price),
    }))
}

/** Animals sold by their chips, from the farm's cart to the pen of their buyer. */
export const chipArea: Area = {
  cattel: {
    checkAuthFromXp: requireLogin(({ xinpian_num }, { me }) => {
      const found = findAnimalByChip(xinpian_num)
      return found
        ? ok({ auth: getRoleForAnimal(me, found), xinpianStatus: getDeliveryStatus(xinpian_num) })
        : refuse('没有找到这个芯片')
    }),
    getBaseInfoXp: requireFarm((_fields, farm) => {
      const { merchant_name, merchant_address, merchant_img, merchant_phone } = findShopById(farm)!
      return ok({ merchant_name, merchant_address, merchant_img, merchant_phone })
    }),
    addCar: requireFarm(({ xinpian_num, weight, unit_price }, farm) => {
      const animal = findSellableAnimal(farm, xinpian_num)
      if (!animal) return refuse('没有找到这头牛')
      if (cart.some((one) => one.xinpian_num === animal.xinpian_num)) return refuse('这头牛已经在销售车里了')
      cart.push(createChipCartLine(nextId(cart), animal.id, String(weight), String(unit_price)))
      return ok(null, '操作成功')
    }),
    carList: requireFarm(({ page }, farm) => ok(paginate(cart.filter((one) => one.farm === farm).toReversed(), page))),
    delCar: requireFarm(({ id }, farm) => {
      const at = cart.findIndex((one) => one.id === Number(id) && one.farm === farm)
      if (at < 0) return refuse('已经不在销售车里了')
      cart.splice(at, 1)
      return ok()
    }),
    delGood: requireFarm(({ xinpian_num }, farm) => {
      const animal = findSellableAnimal(farm, xinpian_num)
      if (!animal) return refuse('没有找到这头牛')
      removeFromChipCart([animal.xinpian_num!])
      // Its vet's cases still name it.
      Object.assign(animal, { farm: 0, xinpian_num: '' })
      return ok()
    }),
    sendMakeOrderMsg: requireFarm((_fields, farm) => sendSmsCode(findShopById(farm)!.merchant_phone)),
    makeOrderFromXp: requireFarm((fields, farm) => {
      const { toUser, toUserPhone, toUserAddress, code, descc } = fields
      const sold = chosen(fields, farm)
      if (!sold.length) return refuse('没有找到这头牛')
      if (!toUser || !toUserAddress || !/^1\d{10}$/.test(String(toUserPhone))) return refuse('请填写正确的收货信息')
      if (!redeemSmsCode(findShopById(farm)!.merchant_phone, code)) return refuse('验证码不对')
      const chips = sold.map(({ xinpian_num }) => xinpian_num)
      removeFromChipCart(chips)
      cancelUnpaidSales(chips)
      const id = nextId(sales)
      sales.push({
        id,
        farm,
        status: unpaid,
        sold,
        created: nowInSeconds(),
        message: String(descc ?? ''),
        nickname: String(toUser),
        phone: String(toUserPhone),
        address: String(toUserAddress),
      })
      return ok({ orderId: id }, '下单成功')
    }),
    orderInfo(fields) {
      const one = saleOf(fields)
      if (!one) return refuse(missing)
      const { record, lines } = told(one)
      return ok({
        ...record,
        order_data: lines.map(({ weight, xinpian_num, ...rest }) => ({ niu_weight: weight, ...rest })),
      })
    },
    /** Only WeChat's own browser needs an order prepared; the mini program does it by itself. */
    doPayniu(fields, { me = guest }) {
      if (saleOf(fields)?.status !== unpaid) return refuse(notOpen)
      if (Number(fields.type) !== PayType.inWeChat) return ok()
      if (!fields.openid) return refuse('没有收到微信授权')
      const { code, msg, data } = pay(me, chipSaleKind, fields)
      if (code !== 1) return refuse(String(msg))
      const { appid, noncestr, timestamp, prepayid } = data as Record<string, string>
      const order = { appId: appid, nonceStr: noncestr, timeStamp: timestamp, package: `prepay_id=${prepayid}` }
      return ok({ pay_info: { ...order, signType: 'RSA', paySign: 'local' } })
    },
    orderInfoFromXp: requireLogin(({ xinpian_num }, { me }) => {
      const one = findSaleByChip(xinpian_num, paid, signed)
      if (one?.phone !== me.mobile) return refuse(missing)
      const { record, lines } = told(one)
      return ok({
        ...record,
        good_data: lines.map(({ niu_cate, niu_color, weight, unit_price }) => ({
          good_name: niu_cate,
          niu_color,
          weight: `${weight}斤`,
          unit_price,
        })),
      })
    }),
    sendShouhuoMsg: codeFor,
    sendMsgOrder: codeFor,
    qianshou: requireLogin((fields, { me }) => sign(toSign(saleOf(fields), me), fields.code)),
    qianshoub: requireLogin(({ xinpian_num, code }, { me }) =>
      sign(toSign(findSaleByChip(xinpian_num, paid), me), code),
    ),
    getOrderFormXinpian: requireLogin(({ xinpian_num }, { me }) => {
      const one = findSaleByChip(xinpian_num, unpaid, paid, signed, cancelled)
      if (!one || !(one.phone === me.mobile || one.farm === findFarmId(me))) return refuse(missing)
      const { record, lines } = told(one)
      const [first] = one.sold.map((animal) => findAnimalByChip(animal.xinpian_num))
      return ok<DeliveredOrder>({
        id: one.id,
        status: one.status,
        order_number: record.order_number,
        order_price: record.order_price,
        create_at: formatTime(one.created),
        wuliu_num: '',
        order_message: one.message,
        cancel_descc: '',
        order_detail: lines.map(({ niu_cate, xinpian_num: chip }, id) => ({
          id,
          good_name: niu_cate,
          good_num: 1,
          price: deposit,
          good_img: findAnimalByChip(chip)?.good_img_thumbnail,
        })),
        goodInfo: {
          good_img: [first?.good_img_thumbnail, first?.good_img].filter(Boolean).join(','),
          good_details: `<p>${first?.niu_cate ?? ''}，${first?.yangzhimuchang ?? ''}长大，一牛一标，随车有检疫证明。</p>`,
        },
        address_data: JSON.stringify({
          address: '重庆市',
          detailed_address: one.address,
          nickname: one.nickname,
          phone: one.phone,
        }),
      })
    }),
  },
}
