import type { Location } from '@capgo/background-geolocation'
import { showConfirm, toast } from '@/common/feedback'
import { formatAddress } from '@/common/formatAddress'
import { timeP } from '@/common/time'
import type { TrajectoryPoint } from '@/records/place'
import { $on } from '@/runtime/events'
import { reverseGeocode, getLocationWithAddress } from './location'
import { isPhoneMocked, withMock } from './mockPhone'
import { isNative, system } from './native'
import { openPhoneSettings } from './permission'
import { requestNotificationPermission, openNotificationSettings, showNotification } from './push'

/** The permissions that the app needs to record a route in the background. */
interface TrackingPermissions {
  /**
   * Access to the exact location while the app is in use. While the app shows a notification, the phone counts it as in
   * use even in the background.
   */
  position: boolean
  notifications: boolean
  /** Whether the app is exempt from battery saving, which could stop the app in the background. */
  battery: boolean
}

/**
 * Asks the user for access to the location and for permission to show notifications. Returns which permissions the app
 * has. Throws an error if the phone's location service is turned off.
 */
async function requestTrackingPermissions(): Promise<TrackingPermissions> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { location } = await Geolocation.requestPermissions({ permissions: ['location'] })
  const position = location === 'granted'
  // On iPhones, the app only needs access to the location.
  if (system === 'ios') return { position, notifications: true, battery: true }
  const { BatteryOptimization } = await import('@capawesome-team/capacitor-android-battery-optimization')
  const { enabled: isBatterySavingOn } = await BatteryOptimization.isBatteryOptimizationEnabled()
  // Don't ask for notifications if the user has just refused the location.
  const notifications = position && (await requestNotificationPermission())
  return { position, notifications, battery: !isBatterySavingOn }
}

/** Asks the user to exempt the app from Android's battery saving. */
async function requestBatterySavingExemption() {
  const { BatteryOptimization } = await import('@capawesome-team/capacitor-android-battery-optimization')
  await BatteryOptimization.requestIgnoreBatteryOptimization()
}

/**
 * Returns whether the app can record a route. If a permission is missing, asks the user for it and returns false. The
 * user then has to start the recording again. Browsers can't record routes, because they stop when the page is closed.
 */
export async function checkTrackingPermissions() {
  if (!isNative && !isPhoneMocked) {
    toast('请在手机App里记录轨迹')
    return false
  }
  const allGranted = { position: true, notifications: true, battery: true }
  const permissions = await withMock('trackingPermissions', undefined, () =>
    isNative ? requestTrackingPermissions() : allGranted,
  ).catch(console.info)
  if (!permissions) {
    toast('请先打开手机的定位')
    return false
  }
  const { position, notifications, battery } = permissions
  if (!position) {
    const content = '该功能需要访问位置信息权限,请手动设置:应用权限->位置信息为“使用时允许”，并打开精确位置'
    if (await showConfirm({ content, confirmText: '去设置' })) void openPhoneSettings()
    return false
  }
  if (!notifications) {
    const content = '您还没有开启通知权限，无法接受到消息通知，请前往设置！'
    if (await showConfirm({ title: '通知权限开启提醒', content, confirmText: '去设置' })) {
      void openNotificationSettings()
    }
    return false
  }
  if (!battery) {
    if (isNative) await requestBatterySavingExemption()
    return false
  }
  return true
}

/** Minimum time between two recorded points on Android, in ms. Android itself reports the location every second. */
const androidInterval = 300_000
/** Distance between two recorded points on iPhones, in metres. */
const iosDistance = 1000

let currentTracking: { stop: () => unknown } | undefined

/** Returns whether the phone's route is being recorded. Any page may have started the recording. */
export const isTrackingRoute = () => Boolean(currentTracking)

const trackingNotification = { title: 'Lumaro', content: '正在持续记录轨迹,请勿退出' }

/**
 * Records the phone's route until `stopRouteTracking` is called, even after the user has left the page or switched to
 * another app. A notification tells the user about the recording. Returns false if a route is already being recorded.
 *
 * The recording also ends when the app is closed or the user logs out. Save each point immediately, so that the route
 * can be continued later:
 *
 *     if (!(await checkTrackingPermissions())) return
 *     await startRouteTracking((point) => storage.set('trajectoriesList', [...points, point]))
 */
export async function startRouteTracking(onPoint: (point: TrajectoryPoint) => void) {
  if (currentTracking) return false
  let stopLocationUpdates: () => unknown = () => {}
  const stopListening = $on('userChanged', () => void stopRouteTracking())
  const tracking = {
    stop() {
      stopListening()
      stopLocationUpdates()
    },
  }
  currentTracking = tracking
  async function addPoint(fix: LocationFix) {
    const point = await createTrajectoryPoint(fix)
    if (currentTracking === tracking) onPoint(point)
  }
  try {
    stopLocationUpdates = await (isNative ? watchLocation(addPoint) : simulateDrive(addPoint))
  } catch (error) {
    if (currentTracking === tracking) stopRouteTracking()
    throw error
  }
  // The user may have logged out while the recording was starting.
  if (currentTracking !== tracking) stopLocationUpdates()
  return true
}

export function stopRouteTracking() {
  currentTracking?.stop()
  currentTracking = undefined
}

type LocationFix = Pick<Location, 'longitude' | 'latitude' | 'accuracy' | 'time'> & { address?: string }

/** Returns the address of a point as text, or an empty string if the phone finds none. */
async function getAddressText(point: { longitude: number; latitude: number }) {
  const { province, city, district, street, streetNum, poiName } = (await reverseGeocode(point)) ?? {}
  return formatAddress(province, city, district, street, streetNum, poiName)
}

/** Converts a location from the phone to a point of the recorded route. */
async function createTrajectoryPoint(fix: LocationFix): Promise<TrajectoryPoint> {
  const { longitude, latitude, accuracy } = fix
  const address = fix.address ?? (await getAddressText({ longitude, latitude }))
  const timeInSeconds = (fix.time ?? Date.now()) / 1000
  // `accuracy` is the possible error in metres, so a high value means a poor accuracy.
  const isInaccurate = accuracy > 100
  return {
    address,
    longitude,
    latitude,
    locationQualityReport: { accuracy, adviseMessage: isInaccurate ? `误差约${Math.round(accuracy)}米` : '' },
    time: timeP(timeInSeconds),
  }
}

/**
 * Calls `onFix` with the phone's location from time to time, even in the background. Returns a function that stops the
 * updates.
 */
async function watchLocation(onFix: (fix: LocationFix) => void) {
  const { BackgroundGeolocation } = await import('@capgo/background-geolocation')
  // If the web view has reloaded the app, the plugin is still running and would refuse to start again.
  await BackgroundGeolocation.stop()
  let lastFixTime = -Infinity
  await BackgroundGeolocation.start(
    {
      backgroundTitle: trackingNotification.title,
      backgroundMessage: trackingNotification.content,
      requestPermissions: false,
      distanceFilter: system === 'ios' ? iosDistance : 0,
      networkFallback: true,
    },
    (fix, error) => {
      if (!fix) return console.info(error)
      const isTooEarly = system === 'android' && Date.now() - lastFixTime < androidInterval
      if (isTooEarly) return undefined
      lastFixTime = Date.now()
      return onFix(fix)
    },
  )
  return () => BackgroundGeolocation.stop()
}

/** Simulates a drive out of town for the mocked phone in the browser. Returns a function that stops the drive. */
async function simulateDrive(onFix: (fix: LocationFix) => void) {
  void showNotification(trackingNotification)
  let stepCount = 0
  async function driveOn() {
    const start = await getLocationWithAddress()
    if (!start?.longitude || !start.latitude) return
    const { province, city, district, street } = start.address
    const longitude = Number((start.longitude + stepCount * 0.012).toFixed(6))
    const latitude = Number((start.latitude + stepCount * 0.005).toFixed(6))
    stepCount++
    onFix({
      longitude,
      latitude,
      accuracy: 10,
      time: Date.now(),
      address: formatAddress(province, city, district, street),
    })
  }
  void driveOn()
  const timer = setInterval(driveOn, 5000)
  return () => clearInterval(timer)
}
