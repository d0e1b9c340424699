import { isLocalServer } from '@/common/settings'
import { isNative } from './native'
import type { PhoneContact } from './phone'
import type { TrackingPermissions } from './tracking'

/** Whether a browser plays a phone. What it makes up would be saved and paid for by any other server than the local one. */
export const isPhoneMocked = isLocalServer && !isNative

/**
 * In a browser other things take the place of the phone's services, as long as the local server answers. Each notes what
 * it was handed, and can be told what to answer, from the console or from a test:
 *
 *     lumaro.setMockResult('scan', '/pages/index/news')    lumaro.handed('miniProgram')
 */
export interface MockResults {
  scan: string | undefined
  pictures: File[]
  video: File | undefined
  save: boolean | undefined
  place: { name: string; address: string; longitude: number; latitude: number } | undefined
  openMapApp: undefined
  contacts: PhoneContact[] | undefined
  trackingPermissions: TrackingPermissions
  call: undefined
  message: undefined
  copy: boolean
  share: boolean
  weChatLogin: { openid: string; unionId?: string; nickName?: string; image?: string } | undefined
  miniProgram: 'paid' | 'cancelled'
  customerChat: undefined
  weChatPay: { paid: boolean; reason?: string }
  alipay: { paid: boolean; reason?: string }
  notification: undefined
  badge: undefined
  openInBrowser: undefined
  document: undefined
  install: { status: number }
}

type Service = keyof MockResults

const answers = new Map<Service, unknown>()
const notes: { service: Service; what: unknown }[] = []

/** From now on this service answers so by itself, without asking anybody. */
export const setMockResult = <S extends Service>(service: S, answer: MockResults[S]) =>
  void answers.set(service, answer)

/** Everything that this service was handed. */
export const getMockCalls = (service: Service) =>
  notes.filter((note) => note.service === service).map(({ what }) => what)

/** Notes what was handed over, then answers as told, or asks whoever sits in front of the browser. Elsewhere it only asks. */
export async function withMock<S extends Service>(
  service: S,
  what: unknown,
  ask: () => MockResults[S] | Promise<MockResults[S]>,
): Promise<MockResults[S]> {
  if (!isPhoneMocked) return ask()
  notes.push({ service, what })
  return answers.has(service) ? (answers.get(service) as MockResults[S]) : ask()
}

/** What the console and tests can do to the phone. */
interface PhoneInBrowser {
  setMockResult(service: string, answer: unknown): void
  getMockCalls(service: string): unknown[]
  setLocation(longitude: number, latitude: number, address?: { city?: string }): void
  loseLocation(): void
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
export const lumaro = { setMockResult, getMockCalls } as PhoneInBrowser
if (isPhoneMocked) Object.assign(window, { lumaro })
