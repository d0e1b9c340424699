import { toast } from '@/common/feedback'
import { savePicture } from './camera'
import { isNative } from './native'
import { copyInBrowser } from './phone'
import { withMock } from './mockPhone'
import { isWeChatBrowser } from './weChatBrowser'

export interface ShareContent {
  title?: string
  text?: string
  url?: string
  /** A picture or its URL. */
  picture?: Blob | string
  /** Where the content goes in WeChat: a chat, the user's Moments for all friends, or the user's favourites. */
  to: 'chat' | 'moments' | 'favourites'
}

/** Shares a link, or a picture if there is no link. Returns false if that has failed or the user has cancelled it. */
export async function shareLinkOrPicture(content: ShareContent): Promise<boolean> {
  if (isNative) return (await import('./weChatApp')).shareInWeChatApp(content)
  return withMock('share', content, () => shareInBrowser(content))
}

async function shareInBrowser({ title, text, url, picture }: ShareContent) {
  // WeChat's browser shows the picture, and the user can send it to a chat with a long press.
  if (!url && picture && isWeChatBrowser()) return (await savePicture(picture)) !== false
  const files = picture instanceof Blob ? [new File([picture], 'lumaro.jpg', { type: picture.type })] : []
  const shareData = url ? { title, text, url } : { files }
  try {
    if (navigator.canShare?.(shareData)) {
      await navigator.share(shareData)
      return true
    }
    // Without a share function, the browser can only copy a link, but no picture.
    if (!url) return false
    const isCopied = await copyInBrowser(url)
    toast(isCopied ? '链接已复制' : '链接没有复制成功，请再试一次')
    return isCopied
  } catch {
    return false
  }
}
