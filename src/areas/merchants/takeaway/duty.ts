import { api } from '@/api'
import { getCoordinates } from '@/platform/location'
import { $on } from '@/runtime'
// The event of another user is declared there.
import '@/store'

const period = 300_000

/** One for the whole app: it goes on when the rider leaves his pages. */
let timer: ReturnType<typeof setInterval> | undefined

/** Tells the server every five minutes where the rider is. */
export function startReports() {
  timer ??= setInterval(report, period)
}

export function stopReports() {
  clearInterval(timer)
  timer = undefined
}
$on('userChanged', stopReports)

async function report() {
  const current = timer
  const here = await getCoordinates()
  // He may have gone off duty meanwhile.
  if (here && timer === current) void api.leg_work.loop({ lat: here.latitude, lng: here.longitude })
}
