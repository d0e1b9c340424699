import { shallowRef, watch } from 'vue'
import { submit } from '@/actions/submit'
import { api, needsLogin, retryOnce } from '@/api'
import { askYesNo, toastSuccess, toastError } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { isTrackingRoute, checkTrackingPermissions, startRouteTracking, stopRouteTracking } from '@/platform/tracking'
import type { TrajectoryPoint } from '@/records/place'
import { $on, back, onRefetch, onShow, createPageCheck } from '@/runtime'
import { store } from '@/store'

/*
 * Records a driver's route while the goods of a freight order are on their way. The phone may close the app during the
 * journey, so the recording is kept in the phone's storage.
 */

/**
 * Storage key of the freight order whose route the phone is recording. The order's `order_id` identifies the route, so
 * this file calls that id `routeId`.
 */
const recordedOrderKey = 'trajectories'
/** Storage key of the route's points so far. */
const recordedPointsKey = 'trajectoriesList'

/** Reads the recording from the phone's storage. `order` is undefined if the phone isn't recording a route. */
function readRouteRecording() {
  return { order: storage.get(recordedOrderKey), points: storage.get(recordedPointsKey) ?? [] }
}

/** A reactive copy of the recording in the phone's storage, for the pages. */
const recording = shallowRef(readRouteRecording())
/** Copies the recording from the phone's storage to `recording`, so that the pages show its current state. */
function refreshRouteRecording() {
  recording.value = readRouteRecording()
}
// Each user has a separate recording in the phone's storage, so read the storage again when another user logs in.
$on('userChanged', refreshRouteRecording)
watch(() => store.userInfo.id, refreshRouteRecording)

/** Whether `routeId` identifies the route that this phone is recording. */
function isRecordingRoute(routeId: Numeric) {
  const recordedOrder = readRouteRecording().order
  return isSameNumber(recordedOrder?.order_id, routeId)
}

/** Adds a point to the recorded route in the phone's storage. */
function saveRoutePoint(point: TrajectoryPoint) {
  const earlierPoints = readRouteRecording().points
  storage.set(recordedPointsKey, [...earlierPoints, point])
  refreshRouteRecording()
}

/** Stops the recording and deletes the recorded points from the phone. */
function stopAndDeleteRouteRecording() {
  stopRouteTracking()
  storage.remove(recordedOrderKey, recordedPointsKey)
  // The store's `trajectoriesShow` tells the pages whether the phone is recording.
  store.setTrajectoriesShow(false)
  refreshRouteRecording()
}

/**
 * ID of a route that the app must not ask the driver about. Either the dialog is already open, or the driver has chosen
 * to continue recording.
 */
let routeIdNotToAskAbout: Numeric | undefined

/**
 * Asks the driver whether to stop recording a route whose order can't be opened. Stops and deletes the recording if the
 * driver agrees.
 */
async function confirmAndStopRecording(routeId: Numeric) {
  routeIdNotToAskAbout = routeId
  const wantsToStop = await askYesNo({
    title: '停止记录轨迹？',
    content: '正在记录轨迹的货运单打不开，可能已取消或换了司机。停止后，已记录的轨迹会被删除。',
    confirmText: '停止记录',
    cancelText: '继续记录',
  })
  const hasChosenToContinue = wantsToStop === false
  // Let the app ask about this route again later, unless the driver has chosen to continue recording. A driver who
  // dismissed the dialog may not have read it, and a driver who stopped the recording may start the same route again.
  if (!hasChosenToContinue) routeIdNotToAskAbout = undefined
  if (wantsToStop && isRecordingRoute(routeId)) stopAndDeleteRouteRecording()
}

/**
 * Deletes a recording that the driver no longer needs, because the phone can only record one route at a time. There are
 * two such cases:
 *
 * - The server already has the complete route, but the app got no response when the driver finished the recording.
 * - The driver can no longer open the order, because the operator has cancelled it or given it to another driver. The
 *   server could also just be busy, so the app asks the driver first.
 */
async function deleteObsoleteRecording() {
  refreshRouteRecording()
  const { order } = recording.value
  if (!order?.id) return
  const { id, order_id: routeId } = order
  const isStillHere = createPageCheck()
  const reply = await retryOnce(() => api.door.zizhuOrderDetail({ id })).catch(() => undefined)
  // Keep the recording if there was no response, or if the driver only has to log in again.
  if (!reply || needsLogin(reply) || !isRecordingRoute(routeId)) return
  if (Number(reply.data?.guiji_status) === 1) {
    stopAndDeleteRouteRecording()
    return
  }
  // If another driver can take the order, the server returns it without the id of the route.
  const isOwnOrder = isSameNumber(reply.data?.order_id, routeId)
  const canAskDriver = !isSameNumber(routeIdNotToAskAbout, routeId) && isStillHere()
  if (!isOwnOrder && canAskDriver) await confirmAndStopRecording(routeId)
}

/**
 * Returns the route that this phone is recording: the freight order and the points so far. Each time the page is shown,
 * deletes the recording if the driver no longer needs it.
 */
export function useRouteRecording() {
  onShow(deleteObsoleteRecording)
  onRefetch(deleteObsoleteRecording)
  return recording
}

/** Starts to record the route of a freight order, or continues the recording after the phone has closed the app. */
export async function startRouteRecording(routeId: Numeric, freightOrderId: Numeric) {
  const isStillHere = createPageCheck()
  if (!(await checkTrackingPermissions()) || !isStillHere()) return

  const isContinuing = Boolean(storage.get(recordedOrderKey))
  if (!isContinuing) storage.remove(recordedPointsKey)
  storage.set(recordedOrderKey, { show: true, order_id: routeId, id: freightOrderId })

  const result = await startRouteTracking(saveRoutePoint).then(
    (hasStarted) => (hasStarted ? 'started' : 'alreadyTracking'),
    () => 'failed',
  )
  if (result === 'failed') {
    // Delete a new recording that couldn't start. Otherwise, the driver couldn't record any other route.
    if (!isContinuing) stopAndDeleteRouteRecording()
    toastError('定位启动失败，请重试')
    return
  }
  // The driver may have logged out in the meantime, which stops the recording.
  if (!isTrackingRoute()) return
  store.setTrajectoriesShow(true)
  refreshRouteRecording()
  toastSuccess(result === 'started' ? '开始记录轨迹' : '已经开启定位')
}

/**
 * Uploads the recorded route, marks it as complete, and leaves the page. If one of the two requests fails, the phone
 * continues recording.
 */
export async function finishRouteRecordingAndGoBack(routeId: Numeric, freightOrderId: Numeric) {
  const pointsJson = JSON.stringify(readRouteRecording().points)

  async function uploadAndCompleteRoute() {
    // All coordinates are in `content`, so the fields for a single location stay empty.
    const route = { order_id: routeId, content: pointsJson, longitude: '', latitude: '', name: '' }
    const uploadReply = await api.door.upGuiji(route)
    if (uploadReply.code !== 1) return uploadReply
    // Here, `order_id` is the id of the freight order instead of the route.
    const completionReply = await api.door.upGuijiEnd({ order_id: freightOrderId })
    // In the meantime, another driver may have logged in and started a different recording. Keep that one.
    if (completionReply.code === 1 && isRecordingRoute(routeId)) stopAndDeleteRouteRecording()
    return completionReply
  }

  // `messageDelay` shows the message on the previous page, after going back.
  await submit({ call: uploadAndCompleteRoute, successMessage: true, next: back, messageDelay: 500 })
}
