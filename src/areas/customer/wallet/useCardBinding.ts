import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api, withErrorToast, type Reply } from '@/api'
import { toast, toastSuccess } from '@/common/feedback'
import { useFormFields } from '@/components/form/useFormFields'
import { scanCode } from '@/platform/scanner'

interface PrintedCard {
  number: string
  /** Password or check code that is printed on the card. */
  secret: string
}

/** Type of printed card that the user can add to the wallet. */
interface BindableCardType {
  secretLabel: string
  /** Hide the secret while the user types it. */
  hideSecret?: boolean
  bind(card: PrintedCard): Promise<Reply>
  /** Reads the card number, and possibly the secret, from a QR code. Undefined if the server rejects the code. */
  readQrCode(text: string): Promise<Partial<PrintedCard> | undefined>
  /** Message to show if the scanner finds no QR code. */
  noCodeMessage: string
}

const cardTypes = {
  stored: {
    secretLabel: '密码',
    hideSecret: true,
    bind: ({ number, secret }) => api.user.addCard({ card_no: number, card_key: secret }),
    async readQrCode(text) {
      const reply = await withErrorToast(() => api.user.getStCard({ qrcode: text }))
      if (!reply) return undefined
      toastSuccess('获取卡号密码成功')
      return { number: reply.data?.card_no ?? '', secret: reply.data?.card_key ?? '' }
    },
    noCodeMessage: '未识别到卡号和密码',
  },
  product: {
    secretLabel: '核验码',
    bind: ({ number, secret }) => api.user.addTicket({ coupon_code: number, jiaoyan_code: secret }),
    async readQrCode(text) {
      // The QR code contains a link that ends with "code=" and the card number.
      const [, number = ''] = text.split('code=')
      return { number }
    },
    noCodeMessage: '未识别到卡号',
  },
} satisfies Record<string, BindableCardType>

/**
 * Creates a form for adding a printed card to the user's wallet. The user types the card number or scans the QR code.
 * Calls `onBound` after adding the card.
 */
export function useCardBinding(type: keyof typeof cardTypes, onBound: () => unknown, initialNumber = '') {
  const cardType: BindableCardType = cardTypes[type]
  const form = reactive<PrintedCard>({ number: initialNumber, secret: '' })
  const fields = useFormFields(form, [
    { name: 'number', label: '卡号', required: '请输入卡号', placeholder: '请输入卡号或者扫码识别卡号' },
    {
      name: 'secret',
      label: cardType.secretLabel,
      kind: cardType.hideSecret ? 'password' : 'text',
      required: `请输入${cardType.secretLabel}`,
      placeholder: `请输入${cardType.secretLabel}`,
    },
  ])
  return {
    form,
    fields,
    clearNumber: () => void (form.number = ''),
    async scanCard() {
      const text = await scanCode()
      if (text) Object.assign(form, await cardType.readQrCode(text))
      else toast(cardType.noCodeMessage)
    },
    async bindCard() {
      const call = () => cardType.bind({ ...form })
      // Cover the form until the reply arrives. Otherwise, the reply could clear the number of the next card.
      if (!(await submit({ check: fields.check, call, loading: true, successMessage: '绑定成功' }))) return
      Object.assign(form, { number: '', secret: '' })
      onBound()
    },
  }
}
