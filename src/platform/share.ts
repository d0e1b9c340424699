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
  /** A picture or its address. */
  picture?: Blob | string
  /** A chat, everybody's Moments, or what the user keeps in WeChat. */
  to: 'chat' | 'moments' | 'favourites'
}

/** Shares a link with WeChat, or without one a picture alone; false when it didn't happen. */
export async function share(content: ShareContent): Promise<boolean> {
  if (isNative) return (await import('./weChatApp')).shareInWeChatApp(content)
  return withMock('share', content, async () => {
    const { title, text, url, picture } = content
    // From where it stands large, its user also sends it.
    if (!url && picture && isWeChatBrowser()) return (await savePicture(picture)) !== false
    const files = picture instanceof Blob ? [new File([picture], 'lumaro.jpg', { type: picture.type })] : []
    const shared = url ? { title, text, url } : { files }
    try {
      if (navigator.canShare?.(shared)) await navigator.share(shared)
      else if (!url) throw new Error('a browser copies no pictures for WeChat')
      else {
        const isCopied = await copyInBrowser(url)
        toast(isCopied ? '链接已复制' : '链接没有复制成功，请再试一次')
        return isCopied
      }
      return true
    } catch {
      return false
    }
  })
}
