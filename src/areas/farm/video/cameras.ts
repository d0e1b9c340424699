import { reactive, ref } from 'vue'
import { api, ask, type Reply } from '@/api'
import { textOf } from '@/common/given'
import type { Numeric } from '@/common/same'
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

/** Both cameras of a place: what they show, and what they measure. */
export function useCameras(pair: CameraPair) {
  const cameras = reactive(
    slots.map(({ no, code }) => ({ no, code: pair[code] ?? '', stream: '', figures: {} as CameraFigures })),
  )
  const waiting = ref(true)
  let query = 0

  /** Shows what both are asked for. An answer that comes after the user has chosen something else is dropped. */
  async function show(stream: (deviceCode: string) => Promise<Reply<Wrapped<string> | null>>) {
    const current = ++query
    waiting.value = true
    await Promise.all(
      cameras.map(async (camera) => {
        const reply = await ask(stream(camera.code))
        if (reply && current === query) camera.stream = textOf(reply.data?.data)
      }),
    )
    if (current === query) waiting.value = false
  }

  async function measure() {
    await Promise.all(
      cameras.map(async (camera) => {
        const reply = await ask(api.merchant.getInfoFromDeviceCode({ device_code: camera.code }))
        if (reply) camera.figures = reply.data ?? {}
      }),
    )
  }
  return { cameras, waiting, show, measure }
}
