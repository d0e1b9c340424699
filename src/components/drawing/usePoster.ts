import { onUnmounted } from 'vue'
import { toSuccessReply, AbortedError } from '@/api'
import { useAsyncData } from '../show/useAsyncData'

/**
 * A poster that stands on a page, drawn when that is opened. Nothing stands there where `draw` gives nothing back:
 *
 *     const poster = usePoster(() => drawPoster(size, steps))
 *
 *     <AsyncContent v-slot="{ data }" :source="poster"><img :src="data.address" /></AsyncContent>
 *     <ActionButton wide @click="saveToAlbum(poster.data?.picture)">保存图片</ActionButton>
 */
export function usePoster(draw: () => Promise<Blob | undefined>) {
  let address = ''
  const forget = () => URL.revokeObjectURL(address)

  const poster = useAsyncData(
    async () => {
      const picture = await draw().catch((error: unknown) => {
        // Mostly a picture that didn't come: one can try again.
        console.warn(error)
        throw new AbortedError()
      })
      forget()
      address = picture ? URL.createObjectURL(picture) : ''
      return toSuccessReply(picture && { picture, address })
    },
    { optional: true },
  )
  onUnmounted(forget)
  return poster
}
