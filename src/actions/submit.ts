import { ask, type Reply } from '@/api'
import { stillHere } from '@/runtime'
import { toast, toastDone } from '@/common/feedback'
import { uploads } from './upload'

export interface Submission<Data, Msg> {
  /** Says whether everything needed is there, and tells the user what isn't: `fields.check`. */
  check?: () => boolean
  /** The request, made once the checks have passed. */
  call: () => Promise<Reply<Data, Msg>>
  /** Shows the loading indicator over the whole page meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, when it may be done all the same. */
  lost?: string
  /** What to say in place of the server's words when it refuses. */
  refused?: string
  /** What to say when it worked; `true` takes the server's own words. */
  done?: string | true
  /** What follows, once that could be read: `back`, `() => replace('pages/…')`. Without it the page stays. */
  next?: () => unknown
}

const readingTime = 500

/**
 * Sends a form: checks, request, what to say, where to go. A refusal is shown and the page stays as it is.
 * Give its promise to an `ActionButton`, which is held meanwhile.
 *
 *     const save = () =>
 *       submit({
 *         check: fields.check,
 *         call: () => api.user.edit_address({ ...form }),
 *         done: '添加成功',
 *         next: back,
 *       })
 */
export async function submit<Data, Msg>({ check, call, done, next, ...how }: Submission<Data, Msg>) {
  if (uploads.running) return void toast('照片还在上传，请稍等')
  if (check && !check()) return undefined
  const here = stillHere()
  const reply = await ask(call(), how)
  if (!reply) return undefined
  const words = done === true ? String(reply.msg ?? '') : done
  if (words) toastDone(words)
  if (next) {
    if (words) await new Promise((resolve) => setTimeout(resolve, readingTime))
    // Whoever has left the page in the meantime is not sent anywhere.
    if (here()) await next()
  }
  return reply
}
