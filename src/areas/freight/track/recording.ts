import { shallowRef, watch } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toastSuccess, toastError } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { isTracking, checkTrackingPermissions, startTracking, stopTracking } from '@/platform/tracking'
import type { TrajectoryPoint } from '@/records/place'
import { $on, back, onRefetch, onShow, createPageCheck } from '@/runtime'
import { store } from '@/store'

/** The phone's storage holds it, since the app may be closed on the way: here is what pages see of that. */
const read = () => ({ order: storage.get('trajectories'), points: storage.get('trajectoriesList') ?? [] })
const recording = shallowRef(read())
const look = () => (recording.value = read())
// The next one doesn't see it; whoever comes back finds his own once he is known.
$on('userChanged', look)
watch(() => store.userInfo.id, look)

const isOf = (orderId: Numeric) => isSameNumber(storage.get('trajectories')?.order_id, orderId)

function keep(point: TrajectoryPoint) {
  storage.set('trajectoriesList', [...(storage.get('trajectoriesList') ?? []), point])
  look()
}

function forget() {
  stopTracking()
  storage.remove('trajectories', 'trajectoriesList')
  store.setTrajectoriesShow(false)
  look()
}

/** An end that was accepted without an answer would keep the driver from recording any other way. */
async function check() {
  const { order } = look()
  if (!order?.id) return
  const reply = await api.door.zizhuOrderDetail({ id: order.id }).catch(() => undefined)
  if (Number(reply?.data?.guiji_status) === 1 && isOf(order.order_id)) forget()
}

/** The way that the user records on this phone: of which order, and where it has led so far. */
export function useRecording() {
  onShow(check)
  onRefetch(check)
  return recording
}

/** Begins to record a driver's way, or goes on after the app was closed. */
export async function record(orderId: Numeric, id: Numeric) {
  const isStillHere = createPageCheck()
  if (!(await checkTrackingPermissions()) || !isStillHere()) return
  const goesOn = Boolean(storage.get('trajectories'))
  if (!goesOn) storage.remove('trajectoriesList')
  storage.set('trajectories', { show: true, order_id: orderId, id })
  const begun = await startTracking(keep).catch(() => undefined)
  if (begun === undefined) {
    // It would count as running, and no other way could begin.
    if (!goesOn) forget()
    return toastError('手机没有开始定位，请再试一次')
  }
  const words = begun ? '开始记录轨迹' : '已经开启定位'
  // He may have signed out meanwhile.
  if (!isTracking()) return
  store.setTrajectoriesShow(true)
  look()
  toastSuccess(words)
}

/** Sends the way. Until the server has accepted its end nothing is deleted, and the phone is followed on. */
export async function finish(orderId: Numeric, id: Numeric) {
  const content = JSON.stringify(read().points)
  async function call() {
    const sent = await api.door.upGuiji({ order_id: orderId, content, longitude: '', latitude: '', name: '' })
    if (sent.code !== 1) return sent
    // It knows the order by another number here.
    const ended = await api.door.upGuijiEnd({ order_id: id })
    // By now somebody else may hold the phone, and record a way of his own.
    if (ended.code === 1 && isOf(orderId)) forget()
    return ended
  }
  await submit({ call, successMessage: true, next: back, messageDelay: 500 })
}
