import { showConfirm } from '@/common/feedback'
import { isPhoneMocked } from './mockPhone'
import { isNative } from './native'

type Permission = 'camera' | 'album' | 'location' | 'phone'

/** Returns the state of a permission, as the phone or the browser reports it. */
async function readPermissionState(permission: Exclude<Permission, 'phone'>) {
  if (permission === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    const { location, coarseLocation } = await Geolocation.checkPermissions()
    // Android users can grant access to only their approximate location. That is enough for the app.
    return coarseLocation === 'granted' ? coarseLocation : location
  }
  const { Camera } = await import('@capacitor/camera')
  const { camera, photos } = await Camera.checkPermissions()
  return permission === 'camera' ? camera : photos
}

/**
 * Returns whether the user has granted or denied a permission. The state is 'undetermined' if the user hasn't been
 * asked yet.
 */
export async function getPermissionState(permission: Permission): Promise<'granted' | 'denied' | 'undetermined'> {
  // Phone calls need no permission.
  if (isPhoneMocked || permission === 'phone') return 'granted'
  // Browsers ask the user themselves when the app opens the camera or the album. The app also uses the location without
  // a tap by the user, so it must know the real state of that permission.
  if (!isNative && permission !== 'location') return 'granted'
  const request = readPermissionState(permission)
  // Older browsers can't report the state.
  const state = await (isNative ? request : request.catch(() => 'undetermined'))
  // 'limited' means that the app can only read the photos that the user has selected.
  if (state === 'granted' || state === 'limited') return 'granted'
  return state === 'denied' ? 'denied' : 'undetermined'
}

/**
 * Explanations of the permissions, keyed by Android's permission name. The app shows an explanation at the top of the
 * screen while the phone asks the user for the permission.
 */
const explanations = {
  CAMERA: {
    permission: 'camera',
    title: '相机权限说明',
    content: '正在申请摄像头权限,方便您拍照,扫码识别,允许或拒绝均不会获取任何隐私信息。',
  },
  READ_EXTERNAL_STORAGE: {
    permission: 'album',
    title: '读取存储权限申请说明:',
    content: '正在读取存储权限,方便您保存图片,允许或拒绝均不会获取任何隐私信息。',
  },
  ACCESS_COARSE_LOCATION: {
    permission: 'location',
    title: '位置权限说明:',
    content: '需要获取您的位置信息，方便您填写收货地址信息，以便为您准确提供商品配送以及售后服务。',
  },
} as const

/** Opens this app's page in the phone's settings, or the app's notification settings. */
export async function openPhoneSettings(section: 'app' | 'notifications' = 'app') {
  if (!isNative) return
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  const options = {
    app: { optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App },
    notifications: { optionAndroid: AndroidSettings.AppNotification, optionIOS: IOSSettings.AppNotification },
  }
  await NativeSettings.open(options[section])
}

/** Offers to open the phone's settings, because the user can only grant a denied permission there. */
async function offerToOpenSettings() {
  const content = '操作权限已被拒绝，请手动前往设置'
  if (await showConfirm({ title: '提示', content, confirmText: '立即设置' })) void openPhoneSettings()
}

/** Returns false if the user has denied a permission. In that case, also offers to open the phone's settings. */
export async function checkPermissionOrOfferSettings(permission: Permission) {
  const isDenied = (await getPermissionState(permission)) === 'denied'
  if (isDenied) void offerToOpenSettings()
  return !isDenied
}

/** Shows the phone's own dialog that asks the user for a permission. */
async function showPermissionDialog(permission: Exclude<Permission, 'phone'>) {
  if (permission === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return Geolocation.requestPermissions({ permissions: ['coarseLocation'] })
  }
  const { Camera } = await import('@capacitor/camera')
  return Camera.requestPermissions({ permissions: [permission === 'camera' ? 'camera' : 'photos'] })
}

/**
 * Asks the user for a permission, and explains at the top of the page what the permission is for. Returns whether the
 * user has granted the permission. If the user has denied it, offers to open the phone's settings.
 */
export async function requstPermission(name: keyof typeof explanations): Promise<boolean> {
  const { permission, title, content } = explanations[name]
  if ((await getPermissionState(permission)) === 'granted') return true
  const { closeNotify, showNotify } = await import('./lazyVant')
  const colours = { color: 'var(--ink)', background: 'var(--card)' }
  // With a duration of 0, the explanation stays until `closeNotify` is called.
  showNotify({ message: `${title}\n${content}`, ...colours, className: 'lm-card', teleport: '#frame', duration: 0 })
  // If the phone's location is turned off, this fails without showing a dialog.
  await showPermissionDialog(permission).catch(console.info)
  closeNotify()
  const isDenied = !(await checkPermissionOrOfferSettings(permission))
  if (isDenied) return false
  // If no dialog was shown, the state is still 'undetermined'.
  return (await getPermissionState(permission)) === 'granted'
}
