import { settings } from '@/common/settings'
import { anyCode, api } from '@/api'
import { baseUrl } from '@/api/request'
import { textOf } from '@/common/given'
import { openOutside, system } from '@/platform/app'
import { installPackage } from '@/platform/files'
import { confirm, toast } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'

const isVersion = (text: string) => /^\d+(\.\d+)*$/.test(text)

/** The version that the server offers, or nothing. */
export async function newestVersion() {
  const { msg } = await anyCode(api.user.Edition({}))
  return isVersion(textOf(msg)) ? textOf(msg) : ''
}

/**
 * Offers the server's version of the app when it is another than the installed one. Android only:
 * elsewhere the store updates the app.
 */
export async function $update(offered: string, installed: string) {
  if (system !== 'android' || !isVersion(offered)) return
  if (offered === installed) return toast('当前为最新版本')
  const yes = await confirm({
    title: '版本更新',
    content: '有新的版本发布，是否立即进行新版本下载？',
    confirm: '立即更新',
    cancel: '下次再说',
  })
  if (!yes) return undefined
  if (settings.updatesFromStore) return openOutside(settings.androidStore)

  const address = `${baseUrl()}//uploads/${settings.edition === 'RV' ? 'marvo' : 'quenti'}.apk`
  try {
    const { status } = await whileLoading(installPackage(address), '正在更新中')
    if (status !== 200) toast('下载失败，请检查网络链接')
  } catch (error) {
    const { code = '', message = '' } = error as { code?: string; message?: string }
    void confirm({ content: `安装apk文件失败[${code}]：${message}`, cancel: false })
  }
}
