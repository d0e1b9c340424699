import { onUnmounted } from 'vue'
import { toSuccessReply, AbortedError } from '@/api'
import { useAsyncData } from '../show/useAsyncData'

interface Poster {
  picture: Blob
  /** URL of the picture, for an `img` element. */
  address: string
}

/**
 * Draws a poster as soon as the page opens, for pages that show the poster itself. `drawPicture` can return undefined if
 * there is nothing to show yet:
 *
 *     const poster = usePoster(() => drawPoster(size, steps))
 *
 *     <AsyncContent v-slot="{ data }" :source="poster"><img :src="data.address" /></AsyncContent>
 *     <ActionButton wide @click="saveToAlbum(poster.data?.picture)">保存图片</ActionButton>
 */
export function usePoster(drawPicture: () => Promise<Blob | undefined>) {
  let currentUrl = ''
  /** Lets the browser remove the current picture from memory. */
  const releasePicture = () => URL.revokeObjectURL(currentUrl)

  async function loadPoster() {
    const picture = await drawPicture().catch((error: unknown) => {
      // Usually, one of the pictures on the poster didn't load. `AbortedError` lets the user try again.
      console.warn(error)
      throw new AbortedError()
    })
    releasePicture()
    currentUrl = picture ? URL.createObjectURL(picture) : ''
    const poster: Poster | undefined = picture && { picture, address: currentUrl }
    return toSuccessReply(poster)
  }

  onUnmounted(releasePicture)
  return useAsyncData(loadPoster, { optional: true })
}
