import { inTown } from '@/common/settings'
import { isNative } from './native'
import type { PhoneContact } from './phone'
import type { TrackingRights } from './track'

/** Whether a browser plays a phone. What it makes up would be saved and paid for by any other server than the local one. */
export const playsPhone = inTown && !isNative

/**
 * In a browser other things take the place of the phone's services, as long as the local server answers. Each notes what
 * it was handed, and can be told what to answer, from the console or from a test:
 *
 *     lumaro.answerWith('scan', '/pages/index/news')    lumaro.handed('miniProgram')
 */
export interface StandIns {
  scan: string | undefined
  pictures: File[]
  video: File | undefined
  save: boolean | undefined
  place: { name: string; address: string; longitude: number; latitude: number } | undefined
  openPlace: undefined
  contacts: PhoneContact[] | undefined
  trackingRights: TrackingRights
  call: undefined
  message: undefined
  copy: boolean
  share: boolean
  weChatLogin: { openid: string; unionId?: string; nickName?: string; image?: string } | undefined
  miniProgram: 'paid' | 'cancelled'
  customerChat: undefined
  weChatPay: { paid: boolean; reason?: string }
  alipay: { paid: boolean; reason?: string }
  notice: undefined
  badge: undefined
  openOutside: undefined
  document: undefined
  install: { status: number }
}

type Service = keyof StandIns

const answers = new Map<Service, unknown>()
const notes: { service: Service; what: unknown }[] = []

/** From now on this service answers so by itself, without asking anybody. */
export const answerWith = <S extends Service>(service: S, answer: StandIns[S]) => void answers.set(service, answer)

/** Everything that this service was handed. */
export const handed = (service: Service) => notes.filter((note) => note.service === service).map(({ what }) => what)

/** Notes what was handed over, then answers as told, or asks whoever sits in front of the browser. Elsewhere it only asks. */
export async function standIn<S extends Service>(
  service: S,
  what: unknown,
  ask: () => StandIns[S] | Promise<StandIns[S]>,
): Promise<StandIns[S]> {
  if (!playsPhone) return ask()
  notes.push({ service, what })
  return answers.has(service) ? (answers.get(service) as StandIns[S]) : ask()
}

/** What the console and tests can do to the phone. */
interface PhoneInBrowser {
  answerWith(service: string, answer: unknown): void
  handed(service: string): unknown[]
  place(longitude: number, latitude: number, address?: { city?: string }): void
  lose(): void
  launch(link: string): void
  push(message: object): void
  tapPush(payload: string): void
}
declare global {
  interface Window {
    lumaro: PhoneInBrowser
  }
}
/** Each service adds what is its own. */
export const lumaro = { answerWith, handed } as PhoneInBrowser
if (playsPhone) Object.assign(window, { lumaro })
