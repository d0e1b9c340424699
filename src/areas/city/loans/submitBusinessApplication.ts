import { submit } from '@/actions/submit'
import type { Reply } from '@/api'

/** Submits a company's application. Shows a general error message if the server rejects it without a reason. */
export const submitBusinessApplication = (options: {
  check: () => boolean
  call: () => Promise<Reply<null>>
  successMessage?: true
  loading?: true
}) =>
  submit({
    ...options,
    call: async () => {
      const reply = await options.call()
      const isAccepted = reply.code === 1
      return isAccepted ? reply : { ...reply, msg: reply.msg || '无法预计的错误' }
    },
  })
