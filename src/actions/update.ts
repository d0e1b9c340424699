import { settings } from '@/common/settings'
import { ignoreCode, api } from '@/api'
import { getApiBaseUrl } from '@/api/request'
import { toText } from '@/common/coerce'
import { openInBrowser, system } from '@/platform/app'
import { installPackage } from '@/platform/files'
import { showConfirm, toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'

const isVersion = (text: string) => /^\d+(\.\d+)*$/.test(text)

/** The version that the server offers, or nothing. */
export async function fetchLatestVersion() {
  const { msg } = await ignoreCode(api.user.Edition({}))
  return isVersion(toText(msg)) ? toText(msg) : ''
}

/**
 * Offers the server's version of the app when it is another than the installed one. Android only:
 * elsewhere the store updates the app.
 */
export async function $update(offered: string, installed: string) {
  if (system !== 'android' || !isVersion(offered)) return
  if (offered === installed) return toast('当前为最新版本')
  const yes = await showConfirm({
    title: '版本更新',
    content: '有新的版本发布，是否立即进行新版本下载？',
    confirmText: '立即更新',
    cancelText: '下次再说',
  })
  if (!yes) return undefined
  if (settings.updatesFromStore) return openInBrowser(settings.androidStore)

  const address = `${getApiBaseUrl()}//uploads/${settings.edition === 'RV' ? 'marvo' : 'quenti'}.apk`
  try {
    const { status } = await withLoading(installPackage(address), '正在更新中')
    if (status !== 200) toast('下载失败，请检查网络链接')
  } catch (error) {
    const { code = '', message = '' } = error as { code?: string; message?: string }
    void showConfirm({ content: `安装apk文件失败[${code}]：${message}`, cancelText: false })
  }
}
