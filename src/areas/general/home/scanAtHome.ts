import { openScanned, scanners } from '@/areas/general/scan/openScanned'
import { confirmPermission } from '@/components/content/confirmPermission'
import { scanCode } from '@/platform/scanner'

const why = '相机权限用于识别商品,扫描二维码,相册权限用于读取相册图片识别二维码'

/** Scans and does what the code asks for; gives back the worth of a redeemed exchange code. */
export async function scanAtHome() {
  if (!(await confirmPermission('camera', why, '相机和相册使用权限说明'))) return undefined
  const text = await scanCode({ album: true })
  return text ? openScanned(text, scanners.home) : undefined
}
