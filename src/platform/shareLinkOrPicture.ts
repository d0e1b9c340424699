import { toast } from '@/common/feedback'
import { savePicture } from './camera'
import { withMock } from './mockPhone'
import { isNative } from './native'
import { copyTextInBrowser } from './phone'
import { isWeChatBrowser } from './weChatBrowser'

export interface ShareContent {
  title?: string
  text?: string
  url?: string
  /** A picture or its URL. */
  picture?: Blob | string
  /** Destination in WeChat. 'moments' is the user's feed, which all their friends can see. */
  to: 'chat' | 'moments' | 'favourites'
}

/** Shares a link, or a picture if there is no link. Returns false if sharing fails or the user cancels. */
export async function shareLinkOrPicture(content: ShareContent): Promise<boolean> {
  if (isNative) return (await import('./weChatApp')).shareInWeChatApp(content)
  return withMock('share', content, () => shareInBrowser(content))
}

async function shareInBrowser({ title, text, url, picture }: ShareContent) {
  if (!url && picture && isWeChatBrowser()) {
    // In WeChat's browser, `savePicture` shows the picture, and the user can send it to a chat with a long press. The
    // result is undefined then, because the app doesn't know whether the user has done that. Only `false` means a
    // failure.
    const isSaved = await savePicture(picture)
    return isSaved !== false
  }
  const files = picture instanceof Blob ? [new File([picture], 'lumaro.jpg', { type: picture.type })] : []
  const shareData = url ? { title, text, url } : { files }
  try {
    if (navigator.canShare?.(shareData)) {
      await navigator.share(shareData)
      return true
    }
    // If the browser can't share content, copy the link instead. Pictures can't be copied.
    if (!url) return false
    const isCopied = await copyTextInBrowser(url)
    toast(isCopied ? '链接已复制' : '链接复制失败，请重试')
    return isCopied
  } catch {
    return false
  }
}
