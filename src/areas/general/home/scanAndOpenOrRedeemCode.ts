import { openOrRedeemScannedCode, scanners } from '@/areas/general/scan/openOrRedeemScannedCode'
import { confirmPermission } from '@/components/content/confirmPermission'
import { scanCode } from '@/platform/scanner'

const permissionReason = '相机权限用于识别商品,扫描二维码,相册权限用于读取相册图片识别二维码'

/** Scans a code, then opens its page or link. If it's an exchange code, redeems it and returns the amount in yuan. */
export async function scanAndOpenOrRedeemCode() {
  if (!(await confirmPermission('camera', permissionReason, '相机和相册使用权限说明'))) return undefined
  const text = await scanCode({ album: true })
  return text ? openOrRedeemScannedCode(text, scanners.home) : undefined
}
