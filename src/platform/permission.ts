import { showConfirm } from '@/common/feedback'
import { openPhoneSettings } from './app'
import { isNative } from './native'
import { isPhoneMocked } from './mockPhone'

type Permission = 'camera' | 'album' | 'location' | 'phone'

/** Asks the phone or the browser for the state of a permission. */
async function readPermissionState(permission: Exclude<Permission, 'phone'>) {
  if (permission === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    const { location, coarseLocation } = await Geolocation.checkPermissions()
    // On Android, the user can allow the approximate location only.
    return coarseLocation === 'granted' ? coarseLocation : location
  }
  const { Camera } = await import('@capacitor/camera')
  const { camera, photos } = await Camera.checkPermissions()
  return permission === 'camera' ? camera : photos
}

/**
 * Returns whether the app has a permission. The state is 'undetermined' if the user hasn't been asked yet.
 *
 * Phone calls need no permission. Browsers ask the user themselves when the app uses the camera or a
 * picture, so these count as granted there. The location's real state matters, because the app also uses the
 * location without a tap by the user.
 */
export async function getPermissionState(permission: Permission): Promise<'granted' | 'denied' | 'undetermined'> {
  const isBrowserAsking = !isNative && permission !== 'location'
  if (isPhoneMocked || permission === 'phone' || isBrowserAsking) return 'granted'
  // Older browsers can't tell the state.
  const state = await (isNative
    ? readPermissionState(permission)
    : readPermissionState(permission).catch(() => 'prompt'))
  if (state === 'granted' || state === 'limited') return 'granted'
  return state === 'denied' ? 'denied' : 'undetermined'
}

/**
 * Android permissions, with the explanation that the app shows at the top of the screen while the phone asks the user.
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

/** Offers to open the phone's settings. Once a permission is denied, only the user can change it there. */
async function offerToOpenSettings() {
  const content = '操作权限已被拒绝，请手动前往设置'
  if (await showConfirm({ title: '提示', content, confirmText: '立即设置' })) void openPhoneSettings()
}

/** Returns false if the user has denied a permission, and then offers to open the phone's settings. */
export async function checkPermission(permission: Permission) {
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
 * Asks the user for a permission, and explains at the top of the page what it is for. Returns whether the app has the
 * permission now. If the user has denied it, offers to open the phone's settings.
 */
export async function requstPermission(name: keyof typeof explanations): Promise<boolean> {
  const { permission, title, content } = explanations[name]
  if ((await getPermissionState(permission)) === 'granted') return true
  const { closeNotify, showNotify } = await import('./lazyVant')
  const colours = { color: 'var(--ink)', background: 'var(--card)' }
  showNotify({ message: `${title}\n${content}`, ...colours, className: 'lm-card', teleport: '#frame', duration: 0 })
  // If the phone's location is turned off, this fails without showing a dialog.
  await showPermissionDialog(permission).catch(console.info)
  closeNotify()
  if (!(await checkPermission(permission))) return false
  return (await getPermissionState(permission)) === 'granted'
}
