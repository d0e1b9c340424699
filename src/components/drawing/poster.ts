import { onUnmounted } from 'vue'
import { found, NoAnswer } from '@/api'
import { useLoaded } from '../show/loaded'

/**
 * A poster that stands on a page, drawn when that is opened. Nothing stands there where `draw` gives nothing back:
 *
 *     const poster = usePoster(() => drawPoster(size, steps))
 *
 *     <Loaded v-slot="{ data }" :of="poster"><img :src="data.address" /></Loaded>
 *     <ActionButton wide @click="keepPicture(poster.data?.picture)">保存图片</ActionButton>
 */
export function usePoster(draw: () => Promise<Blob | undefined>) {
  let address = ''
  const forget = () => URL.revokeObjectURL(address)

  const poster = useLoaded(
    async () => {
      const picture = await draw().catch((error: unknown) => {
        // Mostly a picture that didn't come: one can try again.
        console.warn(error)
        throw new NoAnswer()
      })
      forget()
      address = picture ? URL.createObjectURL(picture) : ''
      return found(picture && { picture, address })
    },
    { beside: true },
  )
  onUnmounted(forget)
  return poster
}
