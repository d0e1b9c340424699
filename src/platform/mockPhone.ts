import { isLocalServer } from '@/common/settings'
import { isNative } from './native'
import type { PhoneContact } from './phone'
import type { TrackingPermissions } from './tracking'

/**
 * Whether the browser mocks the services of a phone. That is only the case with the local server. Any other server
 * would treat the made-up data as real.
 */
export const isPhoneMocked = isLocalServer && !isNative

/**
 * Results of the mocked phone services. The browser's console and tests can set a result, and see the
 * calls that a service has received:
 *
 *     lumaro.setMockResult('scan', '/pages/index/news')
 *     lumaro.getMockCalls('miniProgram')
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
type BrowserReplacement<S extends Service> = () => MockResults[S] | Promise<MockResults[S]>

const mockResults = new Map<Service, unknown>()
const mockCalls: { service: Service; params: unknown }[] = []

/** Sets the result of a mocked service. From now on, the service returns it without asking the user. */
export function setMockResult<S extends Service>(service: S, result: MockResults[S]) {
  mockResults.set(service, result)
}

/** Returns the parameters of all calls that a mocked service has received. */
export function getMockCalls(service: Service) {
  return mockCalls.filter((call) => call.service === service).map(({ params }) => params)
}

/**
 * Runs the browser's replacement for a phone service. With the local server, also records the call, and returns the
 * result from `setMockResult` instead if there is one.
 */
export async function withMock<S extends Service>(service: S, params: unknown, runInBrowser: BrowserReplacement<S>) {
  if (!isPhoneMocked) return runInBrowser()
  mockCalls.push({ service, params })
  return mockResults.has(service) ? (mockResults.get(service) as MockResults[S]) : runInBrowser()
}

/** Functions with which the browser's console and tests control the mocked phone. */
interface PhoneInBrowser {
  setMockResult(service: string, result: unknown): void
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
/** Available in the browser's console. Other files add the functions for their own services. */
export const lumaro = { setMockResult, getMockCalls } as PhoneInBrowser
if (isPhoneMocked) Object.assign(window, { lumaro })
