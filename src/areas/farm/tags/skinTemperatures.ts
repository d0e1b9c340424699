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
 * Loads the skin temperatures that an ear tag measured from one day to the next. They come from a separate server
 * that doesn't need a login.
 */
export async function loadSkinTemperatures(earTagNumber: string, startDay: string, endDay: string) {
  const path = '/index/index/getNiuInfoFromLabelOneday'
  const { earTagDataHost } = settings
  const origin = /^https?:/.test(earTagDataHost) ? earTagDataHost : `https://${earTagDataHost}`
  const query = new URLSearchParams({ number: earTagNumber, start_time: startDay, end_time: endDay })
  const { file } = await downloadFile(`${origin}${path}?${query}`)
  const reply = parseJson<Reply<SkinTemperature[] | null>>(await file?.text())
  if (Number(reply?.code) !== 1) throw new NoResponseError(path)
  return arrayOrEmpty(reply?.data)
}

/**
 * Returns the labels for the time axis of the chart. There is one reading per minute, so only every 150th reading and
 * the last one get a label. The others get an empty string.
 */
export function getTimeAxisLabels(readings: readonly SkinTemperature[]) {
  return readings.map(({ collect_time }, index) => {
    const hasLabel = index % 150 === 0 || index === readings.length - 1
    if (!hasLabel) return ''
    const [, time = ''] = toText(collect_time).split(' ')
    return time
  })
}
