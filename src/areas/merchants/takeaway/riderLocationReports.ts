import { api } from '@/api'
import { getCoordinates } from '@/platform/location'
import { $on } from '@/runtime'
// Declares the `userChanged` event.
import '@/store'

const fiveMinutes = 300_000

/** The whole app shares one timer, so that the reports continue after the rider has left the page. */
let timer: ReturnType<typeof setInterval> | undefined

/** Starts sending the rider's coordinates to the server every five minutes, unless the reports are already running. */
export function startRiderLocationReports() {
  timer ??= setInterval(reportRiderLocation, fiveMinutes)
}

export function stopRiderLocationReports() {
  clearInterval(timer)
  timer = undefined
}
$on('userChanged', stopRiderLocationReports)

async function reportRiderLocation() {
  const initialTimer = timer
  const coordinates = await getCoordinates()
  // The rider may have gone off duty while the phone was determining its location.
  const isStillOnDuty = timer === initialTimer
  if (coordinates && isStillOnDuty) {
    void api.leg_work.loop({ lat: coordinates.latitude, lng: coordinates.longitude })
  }
}
