import { acceptAnySuccessCode, api } from '@/api'
import { getApiBaseUrl } from '@/api/request'
import { toText } from '@/common/coerce'
import { showConfirm, toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { withLoading } from '@/common/withLoading'
import { openInBrowser, system } from '@/platform/app'
import { installAppUpdate } from '@/platform/files'

const isVersionNumber = (text: string) => /^\d+(\.\d+)*$/.test(text)

/** Asks the server for the latest version of the app. Returns '' if the reply isn't a version number. */
export async function fetchLatestAppVersion() {
  // The server returns the version in `msg`, where other replies have an error message.
  const { msg } = await acceptAnySuccessCode(api.user.Edition({}))
  const version = toText(msg)
  return isVersionNumber(version) ? version : ''
}

/**
 * Offers to install the latest version of the app if it differs from the installed one. Only works on Android. On other
 * systems, the app store installs updates.
 */
export async function $update(latestVersion: string, installedVersion: string) {
  if (system !== 'android' || !isVersionNumber(latestVersion)) return
  if (latestVersion === installedVersion) return toast('当前为最新版本')
  const shouldUpdate = await showConfirm({
    title: '版本更新',
    content: '有新的版本发布，是否立即进行新版本下载？',
    confirmText: '立即更新',
    cancelText: '下次再说',
  })
  if (!shouldUpdate) return undefined
  if (settings.updatesFromStore) return openInBrowser(settings.androidStore)

  const fileName = settings.edition === 'RV' ? 'marvo' : 'quenti'
  const packageUrl = `${getApiBaseUrl()}//uploads/${fileName}.apk`
  try {
    const { status } = await withLoading(installAppUpdate(packageUrl), '正在更新中')
    if (status !== 200) toast('下载失败，请检查网络链接')
  } catch (error) {
    const { code = '', message = '' } = error as { code?: string; message?: string }
    void showConfirm({ content: `安装apk文件失败[${code}]：${message}`, cancelText: false })
  }
}
