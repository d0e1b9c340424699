import type { Location } from '@capgo/background-geolocation'
import { showConfirm, toast } from '@/common/feedback'
import { formatAddress } from '@/common/formatAddress'
import { timeP } from '@/common/time'
import type { TrajectoryPoint } from '@/records/place'
import { $on } from '@/runtime/events'
import { openSettings } from './app'
import { reverseGeocode, getLocationWithAddress } from './location'
import { isNative, system } from './native'
import { requestNotificationPermission, openNotificationSettings, showNotification } from './push'
import { isPhoneMocked, withMock } from './mockPhone'

/** What a phone must allow before it can be followed while the app is in the back. */
export interface TrackingPermissions {
  /** Where it is exactly, while the app is in use: the notice keeps it so. */
  position: boolean
  notifications: boolean
  /** The app isn't stopped to save battery. */
  battery: boolean
}

/** Asks for them, too. Fails while the phone's location is turned off. */
async function rights(): Promise<TrackingPermissions> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { location } = await Geolocation.requestPermissions({ permissions: ['location'] })
  const position = location === 'granted'
  if (system === 'ios') return { position, notifications: true, battery: true }
  const { BatteryOptimization } = await import('@capawesome-team/capacitor-android-battery-optimization')
  const { enabled } = await BatteryOptimization.isBatteryOptimizationEnabled()
  return { position, notifications: position && (await requestNotificationPermission()), battery: !enabled }
}

async function askForBattery() {
  const { BatteryOptimization } = await import('@capawesome-team/capacitor-android-battery-optimization')
  await BatteryOptimization.requestIgnoreBatteryOptimization()
}

/**
 * Whether the phone may be followed. If not, the user has been asked for what is missing and tries again. A browser ends with
 * its page, and can't be.
 */
export async function checkTrackingPermissions() {
  if (!isNative && !isPhoneMocked) {
    toast('请在手机App里记录轨迹')
    return false
  }
  const all = { position: true, notifications: true, battery: true }
  const found = await withMock('trackingPermissions', undefined, () => (isNative ? rights() : all)).catch(console.info)
  if (!found) {
    toast('请先打开手机的定位')
    return false
  }
  const { position, notifications, battery } = found
  if (!position) {
    const content = '该功能需要访问位置信息权限,请手动设置:应用权限->位置信息为“使用时允许”，并打开精确位置'
    if (await showConfirm({ content, confirmText: '去设置' })) void openSettings()
  } else if (!notifications) {
    const content = '您还没有开启通知权限，无法接受到消息通知，请前往设置！'
    if (await showConfirm({ title: '通知权限开启提醒', content, confirmText: '去设置' }))
      void openNotificationSettings()
  } else if (!battery) {
    if (isNative) await askForBattery()
  } else return true
  return false
}

/** Android names a position every second. */
const pause = 300_000
/** Metres; iOS names a position only after so many. */
const step = 1000
let running: { stop: () => unknown } | undefined

/** The phone is being followed, from whatever page that was started. */
export const isTracking = () => Boolean(running)

const notice = { title: 'Lumaro', content: '正在持续记录轨迹,请勿退出' }

/**
 * Follows the phone until `stopTracking`, also when the page is left or the app is in the back, which a notice tells
 * the user. Gives back false if it is being followed already. It ends with the app and with the user's login: what
 * was found must be kept at once, to go on from there.
 *
 *     if (await checkTrackingPermissions()) await startTracking((point) => storage.set('trajectoriesList', [...known(), point]))
 */
export async function startTracking(found: (point: TrajectoryPoint) => void) {
  if (running) return false
  let stop: () => unknown = () => {}
  const forget = $on('userChanged', () => void stopTracking())
  const mine = { stop: () => [forget(), stop()] }
  running = mine
  const note = async (fix: Fix) => {
    const point = await pointOf(fix)
    if (running === mine) found(point)
  }
  try {
    stop = await (isNative ? watch(note) : drive(note))
  } catch (error) {
    if (running === mine) stopTracking()
    throw error
  }
  // He may have signed out meanwhile.
  if (running !== mine) stop()
  return true
}

export function stopTracking() {
  running?.stop()
  running = undefined
}

type Fix = Pick<Location, 'longitude' | 'latitude' | 'accuracy' | 'time'> & { address?: string }

async function nameOf(point: { longitude: number; latitude: number }) {
  const { province, city, district, street, streetNum, poiName } = (await reverseGeocode(point)) ?? {}
  return formatAddress(province, city, district, street, streetNum, poiName)
}

async function pointOf({ longitude, latitude, accuracy, time, address }: Fix): Promise<TrajectoryPoint> {
  return {
    address: address ?? (await nameOf({ longitude, latitude })),
    longitude,
    latitude,
    locationQualityReport: { accuracy, adviseMessage: accuracy > 100 ? `误差约${Math.round(accuracy)}米` : '' },
    time: timeP((time ?? Date.now()) / 1000),
  }
}

async function watch(note: (fix: Fix) => void) {
  const { BackgroundGeolocation } = await import('@capgo/background-geolocation')
  // A page that was loaded anew finds the phone still followed, and would be refused.
  await BackgroundGeolocation.stop()
  let last = -Infinity
  await BackgroundGeolocation.start(
    {
      backgroundTitle: notice.title,
      backgroundMessage: notice.content,
      requestPermissions: false,
      distanceFilter: system === 'ios' ? step : 0,
      networkFallback: true,
    },
    (fix, error) => {
      if (!fix) return console.info(error)
      if (system === 'android' && Date.now() - last < pause) return undefined
      last = Date.now()
      return note(fix)
    },
  )
  return () => BackgroundGeolocation.stop()
}

/** The browser's phone drives out of town, so that there is a way to see. */
async function drive(note: (fix: Fix) => void) {
  void showNotification(notice)
  let driven = 0
  const go = async () => {
    const here = await getLocationWithAddress()
    if (!here?.longitude || !here.latitude) return
    const { province, city, district, street } = here.address
    const moved = (degrees: number, by: number) => Number((degrees + driven * by).toFixed(6))
    const [longitude, latitude] = [moved(here.longitude, 0.012), moved(here.latitude, 0.005)]
    driven++
    note({
      longitude,
      latitude,
      accuracy: 10,
      time: Date.now(),
      address: formatAddress(province, city, district, street),
    })
  }
  void go()
  const timer = setInterval(go, 5000)
  return () => clearInterval(timer)
}
