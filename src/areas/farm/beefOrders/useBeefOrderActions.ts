import { computed, ref } from 'vue'
import { createPayHandler } from '@/actions/payment/createPayHandler'
import { findCancelWarning } from '@/actions/payment/unconfirmedPayments'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm, toast } from '@/common/feedback'
import { toCents } from '@/common/money'
import { isSameNumber } from '@/common/numeric'
import { PayType } from '@/records/payType'
import { store } from '@/store'
import { BeefOrderStatus, type BeefOrder } from './beefOrder'

const statusChanges = {
  cancel: {
    status: BeefOrderStatus.cancelled,
    question: '是否取消订单？',
    confirmText: '取消订单',
    errorMessage: '取消订单失败',
  },
  receive: {
    status: BeefOrderStatus.completed,
    question: '是否确认收货？',
    confirmText: '确认收货',
    errorMessage: '确认收货失败',
  },
}

const orderListPage = 'pages/my/order/niuOrder'

/** Orders of 5000 yuan or more can't be paid with WeChat. */
const weChatLimitInCents = 500_000

/** Explains in a dialog why the customer can't use the chosen payment method, and offers to sell a payment card. */
async function explainPaymentProblemAndOfferCard(title: string, explanation: string) {
  const wantsCard = await showConfirm({ title, content: explanation, confirmText: '购买', cancelText: '关闭' })
  // The app doesn't sell these cards yet, so only say that this feature is in development.
  if (wantsCard) toast('开发中...')
}

interface BeefOrderSource {
  /** Returns the orders that the page shows. */
  getOrders: () => BeefOrder[]
  /** Loads the orders again. Called after each change. */
  reload: () => unknown
}

/** Lets customers pay for their beef orders, cancel them and confirm the delivery. */
export function useBeefOrderActions({ getOrders, reload }: BeefOrderSource) {
  /** Asks the customer to confirm the action, then cancels the order or marks it as received. */
  async function updateOrderAfterConfirmation({ id, order_number }: BeefOrder, action: keyof typeof statusChanges) {
    const { status, question, confirmText, errorMessage } = statusChanges[action]
    const warning = action === 'cancel' ? findCancelWarning(orderListPage, order_number) : undefined
    if (!(await showConfirm({ content: warning ?? question, confirmText }))) return
    const call = () => api.cattel.changeStatus({ id, status })
    const reply = await submit({ call, successMessage: `${confirmText}成功`, errorMessage })
    if (reply) await reload()
  }

  const isPaymentSheetOpen = ref(false)
  const idToPay = ref<BeefOrder['id']>()
  const orderToPay = computed(() => getOrders().find(({ id }) => id === idToPay.value))
  function openPaymentSheet(order: BeefOrder) {
    idToPay.value = order.id
    isPaymentSheetOpen.value = true
  }

  /**
   * Returns the fields of the payment request, or undefined if the order is already paid or cancelled. If the customer
   * can't use this payment method, explains why and returns false.
   */
  function findPaymentFields(payType?: PayType) {
    const { id, order_price, status } = orderToPay.value ?? {}
    if (!isSameNumber(status, BeefOrderStatus.unpaid)) return undefined
    const amountInCents = toCents(order_price)
    if (payType === PayType.weChat && amountInCents >= weChatLimitInCents) {
      void explainPaymentProblemAndOfferCard('支付限额', '订单限额,请购买卡。')
      return false
    }
    if (payType === PayType.balance && toCents(store.userInfo.balance) < amountInCents) {
      void explainPaymentProblemAndOfferCard('余额不足', '余额不足,请购买卡。')
      return false
    }
    // `niu_ka` tells the server that this is a beef order.
    const fields = { orderid: id, niu_ka: 1 }
    return payType === PayType.weChat ? { ...fields, openid: store.userInfo.openid ?? '' } : fields
  }
  const pay = createPayHandler({
    order: findPaymentFields,
    orderNumber: () => orderToPay.value?.order_number,
    // Don't wait for the reload, so that the customer can pay for the next order in the meantime.
    next: () => void reload(),
    statusPage: orderListPage,
  })

  return { updateOrderAfterConfirmation, isPaymentSheetOpen, orderToPay, openPaymentSheet, pay }
}
