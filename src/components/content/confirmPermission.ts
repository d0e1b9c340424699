import { showConfirm } from '@/common/feedback'
import { system } from '@/platform/app'
import { getPermissionState } from '@/platform/permission'

const titles = {
  camera: '相机权限说明',
  album: '存储权限说明',
  location: '位置权限说明',
  phone: '拨打电话权限说明',
}

/** The words of a permission dialog, wherever it is shown. */
export const explainPermission = (title: string, content: string) =>
  showConfirm({ title, content, confirmText: '允许', cancelText: '拒绝' })

/**
 * Says why the app is about to ask for a permission; false when the user doesn't want it. Android's own
 * question gives no reason, so this one comes before it, and only as long as it is still to be asked:
 *
 *     if (await confirmPermission('camera', '拍照上传头像')) await choosePictures({ source: 'camera' })
 */
export async function confirmPermission(permission: keyof typeof titles, why: string, title = titles[permission]) {
  if (system !== 'android' || (await getPermissionState(permission)) !== 'undetermined') return true
  return explainPermission(title, why)
}
