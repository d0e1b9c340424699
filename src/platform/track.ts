import { isNative, phone, type TrackPoint } from './native'
import { locate } from './location'

/** How often the phone is asked where it went meanwhile. */
const pause = 5000

/**
 * Follows the phone, also while the app is in the back: `const stop = await startTracking(keep)`.
 * A notice tells the user that it does so.
 */
export async function startTracking(found: (points: TrackPoint[]) => void, title = '正在记录运输轨迹') {
  if (isNative) await phone('startTracking', { title, text: '点击返回应用' })
  const timer = setInterval(async () => {
    const points = isNative ? (await phone('trackedPoints')).points : await standingPoint()
    if (points.length) found(points)
  }, pause)
  return async () => {
    clearInterval(timer)
    if (isNative) await phone('stopTracking')
  }
}

async function standingPoint(): Promise<TrackPoint[]> {
  const here = await locate()
  if (!here || here.longitude === '' || here.latitude === '') return []
  return [{ longitude: here.longitude, latitude: here.latitude, time: Date.now() }]
}
