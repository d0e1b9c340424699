import { createPayHandler } from '@/actions/payment/createPayHandler'
import { api, withErrorToast, moveMsgToData } from '@/api'
import type { RequestParams } from '@/api/replies'
import { getCurrentTimeInChina } from '@/common/chinaTime'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import type { ShopRecord } from '@/records/merchant'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import type { CampusCard, CardLogin, CardSystem } from './cardSystems'

/** Returns an error message if a top-up amount in yuan is invalid, otherwise an empty string. */
export function findTopUpAmountError(amount: string | number) {
  const text = String(amount)
  if (!text) return '请选择充值金额'
  if (!/^\d+$/.test(text)) return '充值金额必须为整数'
  return Number(text) < 1 ? '充值金额必须大于1元' : ''
}

/**
 * Loads a campus card together with the merchant record of its school. Returns an error if either is missing, because
 * payments need both.
 */
export async function loadCampusCardWithSchool(system: CardSystem, login: CardLogin) {
  const [cardReply, schoolReply] = await Promise.all([
    system.loadCard(login),
    moveMsgToData(api.merchant.getMerchantOne({ merchant_id: login.schoolId })),
  ])
  const card = cardReply.data
  if (!card) return { ...cardReply, data: undefined }
  if (schoolReply.code !== 1) return { ...schoolReply, data: undefined }
  return { ...cardReply, data: { card, school: schoolReply.data } }
}

interface CardTopUp {
  card?: CampusCard
  school?: ShopRecord | null
  /** Amount in yuan. */
  money: string | number
  /** Called with true before the card system reserves the top-up, and with false afterwards. */
  setReserving: (isReserving: boolean) => void
}

/**
 * Creates the handler that pays for a campus card top-up. The handler calls `getTopUp` when the user pays, to get the
 * latest card and amount.
 */
export function createCardTopUpHandler(getTopUp: () => CardTopUp) {
  const getSystem = () => getTopUp().card?.system
  function requiresMiniProgram() {
    if (getSystem()?.requiresMiniProgram) return true
    // `pay_type` 2 means that parents pay the school in the operator's WeChat mini program.
    return Number(getTopUp().school?.pay_type) === 2
  }

  function createOrderOrError() {
    const { card, school, money } = getTopUp()
    if (!card || !school) return '学生信息有误'
    const topUpError = card.findTopUpError(getCurrentTimeInChina())
    if (topUpError) return topUpError

    // Use the login of the displayed card. The user may have logged in to another child's card in a second window.
    const { login, topUpAccount } = card
    const { schoolType } = card.system
    // The mini program sends the payment request to `pay_url`.
    const paymentUrl = schoolType ? '/api/Pay/SchoolWx_DoPay' : '/api/index/doPay'
    const paymentMode = requiresMiniProgram() ? { pay_mode: 'wx', pay_url: paymentUrl } : { pay_mode: 'app' }
    const order = { student_name: card.name, school_name: school.merchant_name, money, ...paymentMode }
    if (!schoolType) {
      return {
        ...order,
        openid: storage.get('openid') ?? '',
        order_type: OrderKind.schoolCard,
        shop_id: login.schoolId,
        school_sc_code: login.schoolCode,
        school_code: topUpAccount,
      }
    }
    return {
      ...order,
      fueling_id: login.schoolId,
      use_type: 1,
      school_type: schoolType,
      land_acc: login.account,
      price: money,
      acc_no: topUpAccount,
    }
  }

  type TopUpOrder = Exclude<ReturnType<typeof createOrderOrError>, string>
  type Reservation = Pick<RequestParams['school.SchoolWx_DoPay'], 'recid'>

  async function reserveTopUp(order: TopUpOrder): Promise<Reservation | undefined> {
    // Only the DL card system (`school_type` 2) requires a reservation before the payment.
    if (!('school_type' in order) || order.school_type !== 2) return {}
    const { fueling_id, use_type, price, acc_no } = order
    const { setReserving } = getTopUp()
    setReserving(true)
    const request = api.school.DLdoPay({ fueling_id, use_type, price, idcard: acc_no })
    const reply = await withErrorToast(request, { loading: '支付预约中' }).finally(() => setReserving(false))
    if (!reply) return undefined
    const reservationId = reply.data?.data?.recId
    if (reservationId) return { recid: reservationId }
    return void toast('订单提交失败，请稍后再试')
  }

  async function sendOrder(order: TopUpOrder) {
    if (!('school_type' in order)) return api.payment.doPay(order)
    const reply = await api.school.SchoolWx_DoPay(order)
    // This API method returns the WeChat payment parameters in a nested `data` field.
    return { ...reply, data: reply.data?.data }
  }

  return createPayHandler({
    order: createOrderOrError,
    reserve: reserveTopUp,
    weChatInApp: () => !requiresMiniProgram(),
    statusPage: 'pages/userModule/school/balance',
    statusPageName: '校园卡',
    send: sendOrder,
    // For `type` 1, the success page shows no ads.
    next: () => replace('pages/publicPage/successpay', getSystem()?.schoolType ? {} : { type: 1 }),
  })
}
