import { api, ask } from '@/api'
import { payFlow } from '@/actions/payFlow'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import type { ShopRecord } from '@/records/merchant'
import { pageUrl } from '@/runtime'
import { cardSchool, cardSystem } from './session'
import type { PupilCard } from './systems'

/** What is wrong with an amount; nothing if it can be paid. */
export function amountFault(typed: string | number) {
  const text = String(typed)
  if (!text) return '请选择充值金额'
  if (!/^\d+$/.test(text)) return '充值金额必须为整数'
  return Number(text) < 1 ? '充值金额必须大于1元' : ''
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
  const { schoolType, outside, reserves } = cardSystem()
  const inMiniProgram = () => outside || Number(topUp().school?.pay_type) === 2

  function order() {
    const { card, school, money } = topUp()
    if (!card || !school) return void toast('学生信息有误')
    const closed = card.closed(new Date())
    if (closed) return void toast(closed)
    const common = { student_name: card.name, school_name: school.merchant_name, money }
    const path = schoolType ? '/api/Pay/SchoolWx_DoPay' : '/api/index/doPay'
    const road = inMiniProgram() ? { pay_mode: 'wx', pay_url: path } : { pay_mode: 'app' }
    if (!schoolType) {
      return {
        ...common,
        ...road,
        openid: storage.get('openid') ?? '',
        order_type: 4,
        shop_id: cardSchool(),
        school_sc_code: storage.get('school_sc_code'),
        school_code: card.account,
      }
    }
    return {
      ...common,
      ...road,
      fueling_id: cardSchool(),
      use_type: 1,
      school_type: schoolType,
      land_acc: storage.get('student_code'),
      price: money,
      acc_no: card.account,
    }
  }

  async function reserve({ fueling_id, use_type, price, acc_no }: Record<string, unknown>) {
    const { reserving } = topUp()
    reserving(true)
    const call = api.school.DLdoPay({ fueling_id, use_type, price, idcard: acc_no })
    const reply = await ask(call, { loading: '支付预约中' }).finally(() => reserving(false))
    const recid = reply?.data?.data?.recId
    if (reply && !recid) toast('支付预约没有成功，请稍后再试')
    return recid ? { recid } : undefined
  }

  /** The cashier of the card systems wraps what WeChat needs once more. */
  async function prepare(fields: Record<string, unknown>) {
    const reply = await api.school.SchoolWx_DoPay(fields)
    return { ...reply, data: reply.data?.data }
  }

  return payFlow({
    order,
    reserve: reserves && reserve,
    weChatInApp: () => !inMiniProgram(),
    send: schoolType ? prepare : api.payment.doPay,
    result: pageUrl('pages/publicPage/successpay', schoolType ? {} : { type: 1 }),
  })
}
