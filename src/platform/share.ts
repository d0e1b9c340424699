import { asDataAddress } from './camera'
import { isNative, phone } from './native'
import { standIn } from './standIn'

interface Shared {
  title: string
  text?: string
  url?: string
  /** A picture or its address. */
  picture?: Blob | string
  /** A chat, everybody's Moments, or what the user keeps in WeChat. */
  to: 'chat' | 'moments' | 'favourites'
}

/** Shares with WeChat; false when it didn't happen. */
export async function share(content: Shared): Promise<boolean> {
  if (isNative) {
    const { picture } = content
    const shared = { ...content, picture: picture instanceof Blob ? await asDataAddress(picture) : picture }
    return phone('shareToWeChat', shared).then(
      () => true,
      () => false,
    )
  }
  return standIn('share', content, async () => {
    const { title, text, url } = content
    const shared = navigator.share ? navigator.share({ title, text, url }) : navigator.clipboard.writeText(url ?? title)
    return shared.then(
      () => true,
      () => false,
    )
  })
}
