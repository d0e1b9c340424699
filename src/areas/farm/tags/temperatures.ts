import { NoResponseError, type Reply } from '@/api'
import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { settings } from '@/common/settings'
import { download } from '@/platform/files'

export interface SkinTemperature {
  /** A day and a time, with a blank between them. */
  collect_time?: string
  temperature?: number
}

/** What an ear tag measured from one day to the next. Its service is another server, which knows no users. */
export async function temperatures(number: string, start_time: string, end_time: string) {
  const path = '/index/index/getNiuInfoFromLabelOneday'
  const host = /^https?:/.test(settings.earTagDataHost) ? settings.earTagDataHost : `https://${settings.earTagDataHost}`
  const { file } = await download(`${host}${path}?${new URLSearchParams({ number, start_time, end_time })}`)
  const reply = parseJson<Reply<SkinTemperature[] | null>>(await file?.text())
  if (Number(reply?.code) !== 1) throw new NoResponseError(path)
  return arrayOrEmpty(reply?.data)
}

/** A reading comes each minute: the time is written at every 150th, and at the last. */
export const timesOf = (readings: readonly SkinTemperature[]) =>
  readings.map(({ collect_time }, index) =>
    index % 150 === 0 || index === readings.length - 1 ? (toText(collect_time).split(' ')[1] ?? '') : '',
  )
