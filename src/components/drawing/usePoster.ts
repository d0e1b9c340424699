import { onUnmounted } from 'vue'
import { toSuccessReply, AbortedError } from '@/api'
import { useAsyncData } from '../show/useAsyncData'

interface Poster {
  picture: Blob
  /** URL of the picture, for an `img` element. */
  url: string
}

/**
 * Draws a poster as soon as the page opens. If `drawPicture` returns undefined, the page shows no poster:
 *
 *     const poster = usePoster(() => drawPoster(size, steps))
 *
 *     <AsyncContent v-slot="{ data }" :source="poster"><img :src="data.url" /></AsyncContent>
 *     <ActionButton wide @click="saveToAlbum(poster.data?.picture)">保存图片</ActionButton>
 */
export function usePoster(drawPicture: () => Promise<Blob | undefined>) {
  let currentUrl = ''
  /** Lets the browser remove the current picture from memory. */
  const releasePicture = () => URL.revokeObjectURL(currentUrl)

  async function loadPoster() {
    const picture = await drawPicture().catch((error: unknown) => {
      // Usually, one of the poster's pictures has failed to load. An `AbortedError` makes the page offer a retry.
      console.warn(error)
      throw new AbortedError()
    })
    releasePicture()
    currentUrl = picture ? URL.createObjectURL(picture) : ''
    const poster: Poster | undefined = picture && { picture, url: currentUrl }
    return toSuccessReply(poster)
  }

  onUnmounted(releasePicture)
  return useAsyncData(loadPoster, { optional: true })
}
