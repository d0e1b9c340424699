import { reactive } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { slots, type CameraPair, type Wrapped } from './farms'

/** What a camera measures and counts. */
export interface CameraFigures {
  env_temp?: Numeric
  env_humidity?: Numeric
  dian?: Numeric
  biao?: Numeric
}

/** A monitored place, as it is found by a plate. */
export interface DeviceSearchRow {
  /** 1: a farm's barn. */
  type?: Numeric
  farm_name?: string
  place_name?: string
  staff_name?: string
  phone?: Numeric
  car_num?: string
  car_numb?: string
  device_code?: string
  device_codeb?: string
}

type Stream = (deviceCode: string) => Promise<Reply<Wrapped<string> | null>>

/** Both cameras of a place: what they show, and what they measure. */
export function useCameras(pair: CameraPair) {
  const cameras = reactive(
    slots.map(({ no, code }) => ({
      no,
      code: pair[code] ?? '',
      stream: '',
      figures: {} as CameraFigures,
      /** Why there is no picture. */
      state: 'waiting' as 'waiting' | 'refused' | 'lost' | 'there',
    })),
  )
  let query = 0
  let latest: Stream

  /** Shows what both are asked for. An answer that comes after the user has chosen something else is dropped. */
  async function show(stream: Stream) {
    const current = ++query
    latest = stream
    await Promise.all(
      cameras.map(async (camera) => {
        camera.state = 'waiting'
        const answer = stream(camera.code)
        const reply = await withErrorToast(answer)
        if (current !== query) return
        if (reply) camera.stream = toText(reply.data?.data)
        const came = await answer.then(Boolean, () => false)
        camera.state = reply ? 'there' : came ? 'refused' : 'lost'
      }),
    )
  }

  async function measure() {
    await Promise.all(
      cameras.map(async (camera) => {
        const reply = await withErrorToast(api.merchant.getInfoFromDeviceCode({ device_code: camera.code }))
        if (reply) camera.figures = reply.data ?? {}
      }),
    )
  }
  return { cameras, show, again: () => show(latest), measure }
}
