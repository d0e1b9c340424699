import { decide } from '@/common/feedback'
import { care } from './care'
import { LooksFirst, NoAnswer } from './noAnswer'

/** Deeds that got no answer, so that they may be done. */
const unsure = new Set<string>()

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
  if (unsure.has(deed)) {
    const again = await decide(question)
    if (!again) throw again === false ? new LooksFirst(path) : new NoAnswer(path)
  }
  unsure.delete(deed)
  try {
    return await send()
  } catch (error) {
    unsure.add(deed)
    throw error
  }
}
