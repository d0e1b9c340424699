import type { AppointmentRecord } from './replies'

export const AppointmentStatus = { booked: 1, diagnosed: 2, waiting: 3, inConsultation: 4, cancelled: 5 } as const

/** Values of an appointment's `row_type`. */
export const AppointmentPayment = { unpaid: 1, paid: 2 } as const
type AppointmentPayment = (typeof AppointmentPayment)[keyof typeof AppointmentPayment]

interface StatusTag {
  /** If this text is missing, the patient sees the consulting room and the queue number instead, such as "2室 12号". */
  patientText?: string
  doctorText: string
  /** CSS class that sets the colour of the tag. */
  tagClass: 'wait' | 'ok' | 'off'
}

const statusTags: Record<string, StatusTag> = {
  [AppointmentStatus.booked]: { patientText: '暂无排号', doctorText: '', tagClass: 'wait' },
  [AppointmentStatus.waiting]: { doctorText: '待就诊', tagClass: 'wait' },
  [AppointmentStatus.inConsultation]: { doctorText: '就诊中', tagClass: 'wait' },
  [AppointmentStatus.diagnosed]: { patientText: '已确诊', doctorText: '已完成', tagClass: 'ok' },
  [AppointmentStatus.cancelled]: { patientText: '已取消', doctorText: '', tagClass: 'off' },
}

/** Returns the text and the CSS class of an appointment's status tag. */
export function getAppointmentStatusTag(viewer: 'patient' | 'doctor', appointment: AppointmentRecord) {
  const statusTag = statusTags[String(appointment.status)]
  if (!statusTag) return { text: '', tagClass: 'off' }
  const { patientText, doctorText, tagClass } = statusTag
  if (viewer === 'doctor') return { text: doctorText, tagClass }
  const roomAndQueueNumber = `${appointment.room_number ?? ''}室 ${formatQueueNumber(appointment)}`
  return { text: patientText ?? roomAndQueueNumber.trim(), tagClass }
}

/** Returns the patient's number in the queue, such as "14号", or an empty string if the patient has none yet. */
export const formatQueueNumber = ({ room_sort }: AppointmentRecord) => (Number(room_sort) ? `${room_sort}号` : '')

/** Whether the patient has paid for an appointment but hasn't joined the queue yet. */
export const isAppointmentPaidButNotQueued = ({ status, row_type: payment }: AppointmentRecord) =>
  Number(payment) === AppointmentPayment.paid && Number(status) === AppointmentStatus.booked

interface Action {
  type: string
  /** Text of the button. */
  text: string
  /** Offer the action only for appointments with this status. */
  status: number
  /** Offer the action only for appointments with this `row_type`. */
  row_type?: AppointmentPayment
  /** Status of the appointment after the action. */
  newStatus?: number
  successMessage?: string
}

const actions = {
  patient: [
    {
      type: 'cancel',
      text: '取消预约',
      status: AppointmentStatus.booked,
      row_type: AppointmentPayment.unpaid,
      newStatus: AppointmentStatus.cancelled,
      successMessage: '已取消',
    },
    { type: 'review', text: '立即评价', status: AppointmentStatus.diagnosed },
  ],
  doctor: [
    {
      type: 'changeStatus',
      text: '加入就诊',
      status: AppointmentStatus.booked,
      row_type: AppointmentPayment.paid,
      newStatus: AppointmentStatus.waiting,
      successMessage: '加入成功',
    },
    { type: 'confirmPayment', text: '确认缴费', status: AppointmentStatus.booked, row_type: AppointmentPayment.unpaid },
    { type: 'callPatient', text: '叫号', status: AppointmentStatus.waiting, successMessage: '叫号成功' },
    {
      type: 'changeStatus',
      text: '就诊',
      status: AppointmentStatus.waiting,
      newStatus: AppointmentStatus.inConsultation,
      successMessage: '就诊中',
    },
    {
      type: 'changeStatus',
      text: '已确诊',
      status: AppointmentStatus.inConsultation,
      newStatus: AppointmentStatus.diagnosed,
      successMessage: '已确诊',
    },
  ],
} as const satisfies Record<string, readonly Action[]>

export type AppointmentAction<User extends keyof typeof actions> = (typeof actions)[User][number]

/** Returns the actions that an appointment currently offers to the patient or the doctor. */
export function getAppointmentActions<User extends keyof typeof actions>(user: User, appointment: AppointmentRecord) {
  const allActions: readonly Action[] = actions[user]
  const availableActions = allActions.filter((action) => {
    const matchesStatus = action.status === Number(appointment.status)
    const matchesPayment = !action.row_type || action.row_type === Number(appointment.row_type)
    // Once the hospital has issued a bill, which has an `order_number`, patients can't cancel in the app.
    const isBlockedByBill = action.type === 'cancel' && Boolean(appointment.order_number)
    return matchesStatus && matchesPayment && !isBlockedByBill
  })
  return availableActions as AppointmentAction<User>[]
}

/**
 * Tabs of the doctor's appointment list, each with a label and the appointment status that the app requests from the
 * server.
 */
export const doctorTabs = [
  [AppointmentStatus.booked, '预约记录'],
  [AppointmentStatus.waiting, '候诊列表'],
  [AppointmentStatus.diagnosed, '就诊记录'],
] as const

/** Whether an appointment belongs in the tab for `tabStatus` in the doctor's appointment list. */
export function isAppointmentInDoctorTab(tabStatus: number, appointment: AppointmentRecord) {
  const isUnpaid = Number(appointment.row_type) === AppointmentPayment.unpaid
  const hasBill = Boolean(appointment.order_number)
  // Patients can still cancel unpaid appointments without a bill, so the doctor doesn't see them yet.
  if (isUnpaid && !hasBill) return false

  const status = Number(appointment.status)
  // The waiting list also contains the patient who is with the doctor.
  if (tabStatus === AppointmentStatus.waiting && status === AppointmentStatus.inConsultation) return true
  return status === tabStatus
}
