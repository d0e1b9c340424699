import { showConfirm } from '@/common/feedback'
import { system } from '@/platform/app'
import { getPermissionState } from '@/platform/permission'

const permissionTitles = {
  camera: '相机权限说明',
  album: '存储权限说明',
  location: '位置权限说明',
  phone: '拨打电话权限说明',
}

type Permission = keyof typeof permissionTitles

/** Shows a dialog that explains why the app needs a permission. Returns whether the user agrees. */
export const showPermissionDialog = (title: string, content: string) =>
  showConfirm({ title, content, confirmText: '允许', cancelText: '拒绝' })

/**
 * Shows a dialog that explains why the app needs a permission, and returns whether the user agrees. Call this before an
 * action that makes Android ask for the permission, because Android's own dialog gives no reason. Returns true
 * without a dialog if Android isn't going to ask:
 *
 *     if (await confirmPermission('camera', '拍照上传头像')) await choosePictures({ source: 'camera' })
 */
export async function confirmPermission(permission: Permission, reason: string, title = permissionTitles[permission]) {
  const willAndroidAsk = system === 'android' && (await getPermissionState(permission)) === 'undetermined'
  return willAndroidAsk ? showPermissionDialog(title, reason) : true
}
