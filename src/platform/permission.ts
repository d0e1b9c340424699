import { confirm } from '@/common/feedback'
import { openAppSettings } from './app'
import { isNative, phone, type Permission } from './native'

/** Whether the app may use something, or was never asked. The dialler needs no permission. */
export async function permissionState(name: Permission): Promise<'granted' | 'denied' | 'undetermined'> {
  if (!isNative || name === 'phone') return 'granted'
  const state =
    name === 'location'
      ? (await (await import('@capacitor/geolocation')).Geolocation.checkPermissions()).location
      : (await (await import('@capacitor/camera')).Camera.checkPermissions())[name === 'camera' ? 'camera' : 'photos']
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

/** Asks Android for a permission; who refused for good is led to the settings. */
export async function requstPermission(name: keyof typeof reasons): Promise<boolean> {
  const { is, ...reason } = reasons[name]
  if ((await permissionState(is)) === 'granted') return true
  const { result } = await phone('askPermission', { name, ...reason })
  if (result !== 'never') return result === 'granted'
  const content = '操作权限已被拒绝，请手动前往设置'
  if (await confirm({ title: '提示', content, confirm: '立即设置' })) void openAppSettings()
  return false
}
