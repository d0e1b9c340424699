import { reactive } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import { submit } from '@/actions/submit'
import { toast, toastSuccess } from '@/common/feedback'
import { useFormFields } from '@/components/form/useFormFields'
import { scanCode } from '@/platform/scanner'

interface Printed {
  number: string
  secret: string
}

interface CardKind {
  /** What stands beside the number on the card. */
  secret: string
  hidden?: boolean
  bind(card: Printed): Promise<Reply>
  /** Reads a scanned text; nothing when it couldn't be read and that has been said. */
  read(text: string): Promise<Partial<Printed> | undefined>
  /** Said when nothing was scanned. */
  unread: string
}

const cards = {
  stored: {
    secret: '密码',
    hidden: true,
    bind: ({ number, secret }) => api.user.addCard({ card_no: number, card_key: secret }),
    async read(text) {
      const reply = await withErrorToast(() => api.user.getStCard({ qrcode: text }))
      if (!reply) return undefined
      toastSuccess('获取卡号密码成功')
      return { number: reply.data?.card_no ?? '', secret: reply.data?.card_key ?? '' }
    },
    unread: '未识别到卡号和密码',
  },
  goods: {
    secret: '核验码',
    bind: ({ number, secret }) => api.user.addTicket({ coupon_code: number, jiaoyan_code: secret }),
    read: async (text) => ({ number: text.split('code=')[1] ?? '' }),
    unread: '未识别到卡号',
  },
} satisfies Record<string, CardKind>

/** The form that binds a printed card, which can be typed or scanned. `bound` is called once it belongs to the user. */
export function useBinding(name: keyof typeof cards, bound: () => unknown, number = '') {
  const kind: CardKind = cards[name]
  const form = reactive<Printed>({ number, secret: '' })
  const fields = useFormFields(form, [
    { name: 'number', label: '卡号', required: '请输入卡号', placeholder: '请输入卡号或者扫码识别卡号' },
    {
      name: 'secret',
      label: kind.secret,
      kind: kind.hidden ? 'password' : 'text',
      required: `请输入${kind.secret}`,
      placeholder: `请输入${kind.secret}`,
    },
  ])
  return {
    form,
    fields,
    clearNumber: () => void (form.number = ''),
    async scan() {
      const text = await scanCode()
      if (text) Object.assign(form, await kind.read(text))
      else toast(kind.unread)
    },
    async bind() {
      if (!(await submit({ check: fields.check, call: () => kind.bind({ ...form }), successMessage: '绑定成功' })))
        return
      Object.assign(form, { number: '', secret: '' })
      bound()
    },
  }
}
