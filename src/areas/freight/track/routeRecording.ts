import { shallowRef, watch } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toastSuccess, toastError } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { isTrackingRoute, checkTrackingPermissions, startRouteTracking, stopRouteTracking } from '@/platform/tracking'
import type { TrajectoryPoint } from '@/records/place'
import { $on, back, onRefetch, onShow, createPageCheck } from '@/runtime'
import { store } from '@/store'

/*
 * A driver's phone records the route of a freight order. The recording is kept in the phone's storage, because the
 * phone may close the app on the way.
 *
 * The server identifies a recorded route by the `order_id` of the freight order. This file calls that id `routeId`.
 */

/** Reads the recording from the phone's storage. `order` is undefined if no route is being recorded. */
const readRouteRecording = () => ({ order: storage.get('trajectories'), points: storage.get('trajectoriesList') ?? [] })

/** A reactive copy of the recording in the phone's storage. */
const recording = shallowRef(readRouteRecording())
function refreshRouteRecording() {
  recording.value = readRouteRecording()
}
// The storage hides a user's recording from other users, and restores it when the same user logs in again.
$on('userChanged', refreshRouteRecording)
watch(() => store.userInfo.id, refreshRouteRecording)

const isRecordingRoute = (routeId: Numeric) => isSameNumber(storage.get('trajectories')?.order_id, routeId)

function saveRoutePoint(point: TrajectoryPoint) {
  storage.set('trajectoriesList', [...(storage.get('trajectoriesList') ?? []), point])
  refreshRouteRecording()
}

function discardRouteRecording() {
  stopRouteTracking()
  storage.remove('trajectories', 'trajectoriesList')
  store.setTrajectoriesShow(false)
  refreshRouteRecording()
}

/**
 * Discards the recording if the server has already marked the route as complete. If the server's response got lost, the
 * app doesn't know that yet and wouldn't let the driver record another route.
 */
async function discardRecordingIfComplete() {
  refreshRouteRecording()
  const { order } = recording.value
  if (!order?.id) return
  const reply = await api.door.zizhuOrderDetail({ id: order.id }).catch(() => undefined)
  const isRouteComplete = Number(reply?.data?.guiji_status) === 1
  if (isRouteComplete && isRecordingRoute(order.order_id)) discardRouteRecording()
}

/**
 * Returns the route that this phone is recording: the freight order and the points so far. Each time the page appears,
 * checks whether the server has already completed the route.
 */
export function useRouteRecording() {
  onShow(discardRecordingIfComplete)
  onRefetch(discardRecordingIfComplete)
  return recording
}

/** Starts to record the route of a freight order, or continues the recording after the phone has closed the app. */
export async function startRouteRecording(routeId: Numeric, freightOrderId: Numeric) {
  const isStillHere = createPageCheck()
  if (!(await checkTrackingPermissions()) || !isStillHere()) return

  const isContinuing = Boolean(storage.get('trajectories'))
  if (!isContinuing) storage.remove('trajectoriesList')
  storage.set('trajectories', { show: true, order_id: routeId, id: freightOrderId })

  const result = await startRouteTracking(saveRoutePoint).then(
    (hasStarted) => (hasStarted ? 'started' : 'alreadyTracking'),
    () => 'failed',
  )
  if (result === 'failed') {
    // Otherwise, the app would treat this recording as running, and the driver couldn't start any other recording.
    if (!isContinuing) discardRouteRecording()
    toastError('定位启动失败，请重试')
    return
  }
  // Tracking has stopped if the driver has logged out meanwhile.
  if (!isTrackingRoute()) return
  store.setTrajectoriesShow(true)
  refreshRouteRecording()
  toastSuccess(result === 'started' ? '开始记录轨迹' : '已经开启定位')
}

/**
 * Sends the recorded route to the server and marks it as complete. The phone keeps recording until the server has
 * accepted both requests.
 */
export async function finishRouteRecording(routeId: Numeric, freightOrderId: Numeric) {
  const content = JSON.stringify(readRouteRecording().points)

  async function sendRoute() {
    const uploadReply = await api.door.upGuiji({ order_id: routeId, content, longitude: '', latitude: '', name: '' })
    if (uploadReply.code !== 1) return uploadReply
    // Unlike `upGuiji`, this method expects the id of the freight order in `order_id`.
    const completionReply = await api.door.upGuijiEnd({ order_id: freightOrderId })
    // Another driver may have logged in meanwhile and started to record a different route.
    if (completionReply.code === 1 && isRecordingRoute(routeId)) discardRouteRecording()
    return completionReply
  }

  await submit({ call: sendRoute, successMessage: true, next: back, messageDelay: 500 })
}
