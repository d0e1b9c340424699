import { showConfirm } from '@/common/feedback'
import { openSettings } from './app'
import { isNative } from './native'
import { isPhoneMocked } from './mockPhone'

type Permission = 'camera' | 'album' | 'location' | 'phone'

async function stateOf(name: Exclude<Permission, 'phone'>) {
  if (name === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    const { location, coarseLocation } = await Geolocation.checkPermissions()
    // Android lets its user show only roughly where he is.
    return coarseLocation === 'granted' ? coarseLocation : location
  }
  const { Camera } = await import('@capacitor/camera')
  const { camera, photos } = await Camera.checkPermissions()
  return name === 'camera' ? camera : photos
}

/**
 * Whether the app may use something, or was never asked. The dialler needs no permission, and browsers ask by themselves
 * for all but the place, which the app wants to know without having been asked for it.
 */
export async function getPermissionState(name: Permission): Promise<'granted' | 'denied' | 'undetermined'> {
  if (isPhoneMocked || name === 'phone' || (!isNative && name !== 'location')) return 'granted'
  // Older browsers don't tell.
  const state = await (isNative ? stateOf(name) : stateOf(name).catch(() => 'prompt'))
  if (state === 'granted' || state === 'limited') return 'granted'
  return state === 'denied' ? 'denied' : 'undetermined'
}

/** Android permissions that are asked for with a box at the top of the screen that says why. */
const reasons = {
  CAMERA: {
    is: 'camera',
    title: '相机权限说明',
    content: '正在申请摄像头权限,方便您拍照,扫码识别,允许或拒绝均不会获取任何隐私信息。',
  },
  READ_EXTERNAL_STORAGE: {
    is: 'album',
    title: '读取存储权限申请说明:',
    content: '正在读取存储权限,方便您保存图片,允许或拒绝均不会获取任何隐私信息。',
  },
  ACCESS_COARSE_LOCATION: {
    is: 'location',
    title: '位置权限说明:',
    content: '需要获取您的位置信息，方便您填写收货地址信息，以便为您准确提供商品配送以及售后服务。',
  },
} as const

/** Where Android no longer asks, only the user can change it. */
async function offerSettings() {
  const content = '操作权限已被拒绝，请手动前往设置'
  if (await showConfirm({ title: '提示', content, confirmText: '立即设置' })) void openSettings()
}

/** Whether the app may use something, or may ask for it; who refused for good is led to the settings. */
export async function checkPermission(name: Permission) {
  const refused = (await getPermissionState(name)) === 'denied'
  if (refused) void offerSettings()
  return !refused
}

/** Shows the phone's question. */
async function ask(name: Exclude<Permission, 'phone'>) {
  if (name === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return Geolocation.requestPermissions({ permissions: ['coarseLocation'] })
  }
  const { Camera } = await import('@capacitor/camera')
  return Camera.requestPermissions({ permissions: [name === 'camera' ? 'camera' : 'photos'] })
}

/** Asks for a permission, while a box at the top of the page says why; who refused for good is led to the settings. */
export async function requstPermission(name: keyof typeof reasons): Promise<boolean> {
  const { is, title, content } = reasons[name]
  if ((await getPermissionState(is)) === 'granted') return true
  const { closeNotify, showNotify } = await import('./lazyVant')
  const colours = { color: 'var(--ink)', background: 'var(--card)' }
  showNotify({ message: `${title}\n${content}`, ...colours, className: 'lm-card', teleport: '#frame', duration: 0 })
  // With the phone's location turned off it asks nothing.
  await ask(is).catch(console.info)
  closeNotify()
  return (await checkPermission(is)) && (await getPermissionState(is)) === 'granted'
}
