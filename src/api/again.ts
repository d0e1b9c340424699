import { decide } from '@/common/feedback'
import { lasting } from '@/runtime/lasting'
import { care } from './care'
import { LooksFirst, NoAnswer } from './noAnswer'

/** Deeds that got no answer, so that they may be done. */
const unsure = new Set<string>()
const underWay = new Set<string>()
/** The same from before the phone closed the app. */
const before = new Set<string>()

/** Tells a deed again, and nothing of what it said. */
function sumOf(deed: string) {
  let [one, other] = [0xdeadbeef, 0x41c6ce57]
  for (let at = 0; at < deed.length; at++) {
    one = Math.imul(one ^ deed.charCodeAt(at), 2654435761)
    other = Math.imul(other ^ deed.charCodeAt(at), 1597334677)
  }
  return `${one >>> 0} ${other >>> 0}`
}

/** Six digits are soon found from such a sum. */
const hasPassword = (deed: string) => /"\w*(pass|pwd)\w*":/i.test(deed)
lasting(
  {
    get sums() {
      return [...before, ...[...unsure, ...underWay].filter((deed) => !hasPassword(deed)).map(sumOf)]
    },
    set sums(kept) {
      for (const sum of kept) before.add(sum)
    },
  },
  'deeds',
)

const question = {
  title: '刚才没有收到答复',
  content: '可能已经办好了。先看看再决定，免得办两次。',
  confirm: '再办一次',
  cancel: '先看看',
}

/** Sends a request. A deed that got no answer before is sent again, with the same values, only when the user says so. */
export async function sureAgain<Sent>(path: string, fields: string, send: () => Promise<Sent>): Promise<Sent> {
  if (!care.isDeed(path)) return send()
  const deed = path + fields
  const sum = sumOf(deed)
  if (unsure.has(deed) || before.has(sum)) {
    const again = await decide(question)
    if (!again) throw again === false ? new LooksFirst(path) : new NoAnswer(path)
  }
  unsure.delete(deed)
  before.delete(sum)
  // The phone may close the app while the answer is on its way.
  underWay.add(deed)
  try {
    return await send()
  } catch (error) {
    unsure.add(deed)
    throw error
  } finally {
    underWay.delete(deed)
  }
}
