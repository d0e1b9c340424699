import { submit } from '@/actions/submit'
import type { Reply } from '@/api'

/** Submits an application. If the server rejects it without a reason, the user sees a general error message. */
export const submitApplicationForm = (options: {
  check: () => boolean
  call: () => Promise<Reply<null>>
  successMessage?: true
  loading?: true
}) =>
  submit({
    ...options,
    call: async () => {
      const reply = await options.call()
      if (reply.code === 1) return reply
      return { ...reply, msg: reply.msg || '无法预计的错误' }
    },
  })
