import { api } from '@/api'
import { getCoordinates } from '@/platform/location'
import { $on } from '@/runtime'
// Declares the type of the `userChanged` event, which is used below.
import '@/store'

const fiveMinutes = 300_000

/** The timer belongs to the app rather than a page, so that the reports continue after the rider leaves the page. */
let timer: ReturnType<typeof setInterval> | undefined

/** Starts sending the rider's coordinates to the server every five minutes, unless it has already started. */
export function startRiderLocationReports() {
  timer ??= setInterval(reportRiderLocation, fiveMinutes)
}

export function stopRiderLocationReports() {
  clearInterval(timer)
  timer = undefined
}
$on('userChanged', stopRiderLocationReports)

async function reportRiderLocation() {
  const timerAtStart = timer
  const coordinates = await getCoordinates()
  // The rider may have gone off duty while the phone was determining its location.
  const isStillOnDuty = timer === timerAtStart
  if (!coordinates || !isStillOnDuty) return
  // `loop` saves the rider's current coordinates.
  void api.leg_work.loop({ lat: coordinates.latitude, lng: coordinates.longitude })
}
