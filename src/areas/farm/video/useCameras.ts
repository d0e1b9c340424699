import { reactive } from 'vue'
import { api, withErrorToast, type Reply } from '@/api'
import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { cameraSlots, type CameraPair, type WrappedData } from './monitoredFarm'

/** Measurements of a camera. */
export interface CameraFigures {
  env_temp?: Numeric
  env_humidity?: Numeric
  /** Number of animals that the camera has counted. */
  dian?: Numeric
  /** Number of animals with an ear tag. */
  biao?: Numeric
}

/** A search result for a number plate: a monitored vehicle or barn. */
export interface DeviceSearchRow {
  /** 1 for a barn. All other values are vehicles. */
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

/**
 * Loading state of a camera's video. `refused`: the server returned an error message. `failed`: there was no response,
 * so the user can retry.
 */
export type CameraState = 'loading' | 'loaded' | 'refused' | 'failed'

type LoadStreamUrl = (deviceCode: string) => Promise<Reply<WrappedData<string> | null>>

/** Loads the videos and measurements of both cameras in a barn or vehicle. */
export function useCameras(pair: CameraPair) {
  const cameras = reactive(
    cameraSlots.map(({ number, codeField }) => ({
      number,
      deviceCode: pair[codeField] ?? '',
      streamUrl: '',
      figures: {} as CameraFigures,
      state: 'loading' as CameraState,
    })),
  )
  let requestCount = 0
  let latestLoadStreamUrl: LoadStreamUrl

  /** Loads both videos. Ignores responses that arrive after the user has already chosen another time. */
  async function loadStreams(loadStreamUrl: LoadStreamUrl) {
    const requestNumber = ++requestCount
    latestLoadStreamUrl = loadStreamUrl
    await Promise.all(
      cameras.map(async (camera) => {
        camera.state = 'loading'
        const request = loadStreamUrl(camera.deviceCode)
        const reply = await withErrorToast(request)
        if (requestNumber !== requestCount) return
        if (reply) {
          camera.streamUrl = toText(reply.data?.data)
          camera.state = 'loaded'
          return
        }
        // Don't keep the live video, which would look like the recording that the user has chosen.
        camera.streamUrl = ''
        // `request` is rejected if there was no response.
        const hasResponse = await request.then(
          () => true,
          () => false,
        )
        camera.state = hasResponse ? 'refused' : 'failed'
      }),
    )
  }

  async function loadFigures() {
    await Promise.all(
      cameras.map(async (camera) => {
        const reply = await withErrorToast(api.merchant.getInfoFromDeviceCode({ device_code: camera.deviceCode }))
        if (reply) camera.figures = reply.data ?? {}
      }),
    )
  }
  return { cameras, loadStreams, retryStreams: () => loadStreams(latestLoadStreamUrl), loadFigures }
}
