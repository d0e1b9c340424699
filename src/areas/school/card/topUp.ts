import { api, withErrorToast, msgToData } from '@/api'
import { createPayHandler } from '@/actions/createPayHandler'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import type { ShopRecord } from '@/records/merchant'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import { cardSchool, loadCard } from './session'
import type { PupilCard } from './systems'

/** What is wrong with an amount; nothing if it can be paid. */
export function amountFault(typed: string | number) {
  const text = String(typed)
  if (!text) return '请选择充值金额'
  if (!/^\d+$/.test(text)) return '充值金额必须为整数'
  return Number(text) < 1 ? '充值金额必须大于1元' : ''
}

/** The card that is signed in, with its school: a parent may sign in to another child's card in a second window. */
export async function loadForTopUp() {
  const [reply, school] = await Promise.all([
    loadCard(),
    msgToData(api.merchant.getMerchantOne({ merchant_id: cardSchool() })),
  ])
  return { ...reply, data: reply.data && { card: reply.data, school: school.code === 1 ? school.data : undefined } }
}

interface TopUp {
  card?: PupilCard
  school?: ShopRecord | null
  money: string | number
  /** Called with true while the card system reserves the top-up, and with false afterwards. */
  reserving: (now: boolean) => void
}

/** Pays for what `topUp` says when it comes to that. */
export function payTopUp(topUp: () => TopUp) {
  const system = () => topUp().card?.system
  const inMiniProgram = () => Boolean(system()?.outside) || Number(topUp().school?.pay_type) === 2

  function order() {
    const { card, school, money } = topUp()
    if (!card || !school) return void toast('学生信息有误')
    const closed = card.closed(new Date())
    if (closed) return void toast(closed)
    const { login, account } = card
    const { schoolType } = card.system
    const common = { student_name: card.name, school_name: school.merchant_name, money }
    const path = schoolType ? '/api/Pay/SchoolWx_DoPay' : '/api/index/doPay'
    const road = inMiniProgram() ? { pay_mode: 'wx', pay_url: path } : { pay_mode: 'app' }
    if (!schoolType) {
      return {
        ...common,
        ...road,
        openid: storage.get('openid') ?? '',
        order_type: OrderKind.schoolCard,
        shop_id: login.school,
        school_sc_code: login.code,
        school_code: account,
      }
    }
    return {
      ...common,
      ...road,
      fueling_id: login.school,
      use_type: 1,
      school_type: schoolType,
      land_acc: login.account,
      price: money,
      acc_no: account,
    }
  }

  async function reserve({ school_type, fueling_id, use_type, price, acc_no }: Record<string, unknown>) {
    // The other systems needn't know before.
    if (school_type !== 2) return {}
    const { reserving } = topUp()
    reserving(true)
    const call = api.school.DLdoPay({ fueling_id, use_type, price, idcard: acc_no })
    const reply = await withErrorToast(call, { loading: '支付预约中' }).finally(() => reserving(false))
    if (!reply) return undefined
    const recid = reply.data?.data?.recId
    if (!recid) toast('支付预约没有成功，请稍后再试')
    return recid ? { recid } : undefined
  }

  async function send(fields: Record<string, unknown>) {
    if (!fields.school_type) return api.payment.doPay(fields)
    // The cashier of the card systems wraps what WeChat needs once more.
    const reply = await api.school.SchoolWx_DoPay(fields)
    return { ...reply, data: reply.data?.data }
  }

  return createPayHandler({
    order,
    reserve,
    weChatInApp: () => !inMiniProgram(),
    statusPage: 'pages/userModule/school/balance',
    statusPageName: '余额',
    send,
    next: () => replace('pages/publicPage/successpay', system()?.schoolType ? {} : { type: 1 }),
  })
}
