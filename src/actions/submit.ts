import { ask, LooksFirst, needsLogin, refusal, Unanswered, type Reply } from '@/api'
import { storage } from '@/common/storage'
import { goesOn, pageKnown, renewTop, stillHere } from '@/runtime'
import { $emit } from '@/runtime/events'
import { signInToGoOn } from '@/runtime/signInFirst'
import { topPage } from '@/runtime/stack'
import { lastSaid, toast, toastDone } from '@/common/feedback'
import { lookAt, type Place } from './lookAt'
import { userKnown } from './user'
import { uploadsOf } from './upload'

export interface Submission<Data, Msg> {
  /** Says whether everything needed is there, and tells the user what isn't: `fields.check`. */
  check?: () => boolean
  /** Makes the request once the checks have passed, and makes another one for whoever has had to sign in. */
  call: () => Promise<Reply<Data, Msg>>
  /** Whether the server agreed, where another `code` than 1 says so, or its words do: `({ code }) => code === 2`. */
  agrees?: (reply: Reply<Data, Msg>) => boolean
  /** It keeps only a part of what stands in the form: who leaves the rest unsent is still asked first. */
  part?: boolean
  /** Shows the loading indicator over the whole page meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, since it may be done all the same: where one can see whether it is. */
  lost?: string
  /** The page that this names. It opens for whoever would rather look there than do the same again. */
  look?: Place
  /** What to say in place of the server's words when it refuses. */
  refused?: string
  /** What to say when it worked; `true` takes the server's own words. */
  done?: string | true
  /** What follows, once that could be read: `back`, `() => replace('pages/…')`. Without it the page stays. */
  next?: () => unknown
  /** What follows comes at once, and `done` is said there, so many ms later. */
  sayAfter?: number
  /** For how many ms `done` or a refusal can be read, if longer than usual. */
  doneFor?: number
  refusedFor?: number
}

const readingTime = 500
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Where, and whose, a deed got no answer. That the next one is refused there may only mean that the first was done. */
const unsure = new Set<string>()

/** The deed that was refused last, and what takes away the words that said so. */
let lastRefusal: { deed: string; unsay: () => void } | undefined

/**
 * Does what the user asked for, once the page knows what it shows: checks, request, what to say, where to go. After a
 * refusal or without an answer the page stays and asks anew for what it loads with `show: true`: it may be done all the
 * same, or somebody was faster. A user who isn't signed in does so, and then it begins anew. What changes when it worked is
 * up to the page. Give the promise to an `ActionButton`, which is held meanwhile.
 *
 *     const save = () =>
 *       submit({
 *         check: fields.check,
 *         call: () => api.user.edit_address({ ...form }),
 *         done: '添加成功',
 *         next: back,
 *       })
 */
export async function submit<Data, Msg>(deed: Submission<Data, Msg>): Promise<Reply<Data, Msg> | undefined> {
  const {
    check,
    call,
    agrees,
    loading = false,
    lost = '网络不太好，可能已经办好了',
    refused,
    done,
    next,
    sayAfter,
    doneFor,
  } = deed
  if (uploadsOf()) return void toast('照片还在上传，请稍等')
  const here = stillHere()
  const tapped = performance.now()
  if (!(await pageKnown()) || (check && !check())) return undefined
  const page = topPage()
  const { url, typed = {} } = page ?? {}
  const place = `${url} ${storage.get('user_id')}`
  // Each tap makes a new function, but of the same words.
  const same = place + String(call)
  let answer: Reply<Data, Msg> | undefined
  let looksFirst = false
  async function send() {
    try {
      return (answer = await call())
    } catch (error) {
      if (error instanceof Unanswered) unsure.add(place)
      looksFirst = error instanceof LooksFirst
      throw error
    }
  }

  const reply = await ask(send(), { agrees, loading, lost, refused })
  // Not signed in: log in, come back to the same page, submit again. A tab is rebuilt by the login, so there he taps again.
  if (answer && needsLogin(answer)) {
    if (!(await signInToGoOn(page)) || topPage() !== page) return undefined
    // What it sends may name his shop, of which nothing is known since he signed in.
    if (!(await goesOn(userKnown()))) return undefined
    const done = await submit(deed)
    // What the page has asked for when he came back may not know of it.
    if (done && topPage() === page) renewTop()
    return done
  }
  const doubt = answer && unsure.delete(place) ? '（刚才没有收到答复，可能那次已经办好了）' : ''
  if (!reply) {
    const readable = deed.refusedFor ?? (doubt && 4000)
    if (answer && readable) toast((refused ?? refusal(answer)) + doubt, readable)
    if (answer) lastRefusal = { deed: same, unsay: lastSaid() }
    if (looksFirst && deed.look) await lookAt(deed.look)
    else renewTop()
    return undefined
  }

  $emit('done', tapped)
  if (!deed.part) for (const name in typed) delete typed[name]
  const words = done === true ? String(reply.msg ?? '') : done
  // Or a shop that reads below the paid sum why it was refused before would take the money twice.
  if (!words && lastRefusal?.deed === same) lastRefusal.unsay()
  if (words && sayAfter === undefined) {
    toastDone(words, doneFor)
    if (next) await pause(readingTime)
  }
  // Whoever has left the page in the meantime is not sent anywhere, but may look at what was loaded before the answer.
  if (here()) await next?.()
  else renewTop()
  if (words && sayAfter !== undefined) setTimeout(() => toastDone(words, doneFor), sayAfter)
  return reply
}
