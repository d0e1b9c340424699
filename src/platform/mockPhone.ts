import { isLocalServer } from '@/common/settings'
import { isNative } from './native'

/**
 * Whether the browser mocks the phone's services, such as the camera or payment apps. This only happens with the local
 * server, because a real server would treat the mocked data as real.
 */
export const isPhoneMocked = isLocalServer && !isNative

/**
 * The mocked phone services, with the type of their results. Tests and the browser's console can set a service's result
 * and list the calls it has received:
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
  contacts: { displayName?: string | null; phoneNumbers?: { value?: string | null }[] }[] | undefined
  trackingPermissions: { position: boolean; notifications: boolean; battery: boolean }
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
type ServiceCall<S extends Service> = () => MockResults[S] | Promise<MockResults[S]>

const mockResults = new Map<Service, unknown>()
const mockCalls: { service: Service; params: unknown }[] = []

/** Sets the result that a mocked service returns from now on. If no result is set, most mocks ask the user for one. */
export function setMockResult<S extends Service>(service: S, result: MockResults[S]) {
  mockResults.set(service, result)
}

/** Returns the parameters of each call that a mocked service has received. */
export function getMockCalls(service: Service) {
  return mockCalls.filter((call) => call.service === service).map(({ params }) => params)
}

/**
 * Calls a phone service that tests can mock. If a test has set a result with `setMockResult`, returns that result
 * instead of calling the service. Also records the call for `getMockCalls`.
 */
export async function withMock<S extends Service>(service: S, params: unknown, callService: ServiceCall<S>) {
  if (!isPhoneMocked) return callService()
  mockCalls.push({ service, params })
  return mockResults.has(service) ? (mockResults.get(service) as MockResults[S]) : callService()
}

/** Functions for controlling the mocked phone. */
interface MockPhoneControls {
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
    lumaro: MockPhoneControls
  }
}
/** Lets tests and the browser's console control the mocked phone. Other files add functions for their services. */
export const lumaro = { setMockResult, getMockCalls } as MockPhoneControls
if (isPhoneMocked) Object.assign(window, { lumaro })
