import { submit } from '@/actions/submit'
import type { Reply } from '@/api'

/** Sends an application. What is refused without a reason gets words of its own. */
export const apply = (deed: {
  check: () => boolean
  call: () => Promise<Reply<null>>
  successMessage?: true
  loading?: true
}) =>
  submit({
    ...deed,
    call: async () => {
      const reply = await deed.call()
      return reply.code === 1 ? reply : { ...reply, msg: reply.msg || '无法预计的错误' }
    },
  })
