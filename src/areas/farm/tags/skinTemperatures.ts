import { NoResponseError, type Reply } from '@/api'
import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { settings } from '@/common/settings'
import { downloadFile } from '@/platform/files'

export interface SkinTemperature {
  /** Time of the reading: "2026-03-05 07:10:00". */
  collect_time?: string
  temperature?: number
}

/**
 * Loads the skin temperatures that an ear tag measured from `startDay` up to, but not including, `endDay`. The readings
 * come from a separate server, which doesn't need a login.
 */
export async function loadSkinTemperatures(earTagNumber: string, startDay: string, endDay: string) {
  const path = '/index/index/getNiuInfoFromLabelOneday'
  const { earTagDataHost } = settings
  // In the settings for the local server, the host already includes the scheme (`http://`).
  const origin = /^https?:/.test(earTagDataHost) ? earTagDataHost : `https://${earTagDataHost}`
  const query = new URLSearchParams({ number: earTagNumber, start_time: startDay, end_time: endDay })
  const { file } = await downloadFile(`${origin}${path}?${query}`)
  const reply = parseJson<Reply<SkinTemperature[] | null>>(await file?.text())
  // Handle an error reply like a missing response.
  if (Number(reply?.code) !== 1) throw new NoResponseError(path)
  return arrayOrEmpty(reply?.data)
}

const readingsPerLabel = 150

/** Returns a time label for each reading in the chart. Most labels are empty, to keep the time axis readable. */
export function getTimeAxisLabels(readings: readonly SkinTemperature[]) {
  return readings.map(({ collect_time }, index) => {
    const isLastReading = index === readings.length - 1
    const hasLabel = index % readingsPerLabel === 0 || isLastReading
    if (!hasLabel) return ''
    const [, time = ''] = toText(collect_time).split(' ')
    return time
  })
}
