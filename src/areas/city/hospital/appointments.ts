import type { AppointmentRecord } from './replies'

export const AppointmentStatus = { booked: 1, diagnosed: 2, waiting: 3, inConsultation: 4, cancelled: 5 } as const

/** Values of an appointment's `row_type`. */
const unpaid = 1
const paid = 2

interface StatusTag {
  /** Text for the patient. Without it, patients see their room and queue number. */
  patient?: string
  /** Text for the doctor. */
  doctor: string
  /** CSS class that sets the colour of the tag. */
  tagClass: 'wait' | 'ok' | 'off'
}

const statusTags: Record<string, StatusTag> = {
  [AppointmentStatus.booked]: { patient: '暂无排号', doctor: '', tagClass: 'wait' },
  [AppointmentStatus.waiting]: { doctor: '待就诊', tagClass: 'wait' },
  [AppointmentStatus.inConsultation]: { doctor: '就诊中', tagClass: 'wait' },
  [AppointmentStatus.diagnosed]: { patient: '已确诊', doctor: '已完成', tagClass: 'ok' },
  [AppointmentStatus.cancelled]: { patient: '已取消', doctor: '', tagClass: 'off' },
}

/** Returns the text and the CSS class of an appointment's status tag. */
export function getAppointmentStatusTag(viewer: 'patient' | 'doctor', appointment: AppointmentRecord) {
  const { status, room_number, room_sort } = appointment
  const statusTag = statusTags[String(status)]
  if (!statusTag) return { text: '', tagClass: 'off' }
  const queueNumber = `${room_number ?? ''}室 ${room_sort ?? ''}号`
  const text = viewer === 'doctor' ? statusTag.doctor : (statusTag.patient ?? queueNumber)
  return { text, tagClass: statusTag.tagClass }
}

/** Whether the patient has paid for an appointment but hasn't joined the queue yet. */
export const isAppointmentPaidInAdvance = ({ status, row_type }: AppointmentRecord) =>
  Number(status) === AppointmentStatus.booked && Number(row_type) === paid

interface Action {
  type: string
  /** Text of the button. */
  text: string
  /** Offer the action only for appointments with this status. */
  status: number
  /** Offer the action only for appointments with this `row_type`. */
  row_type?: typeof unpaid | typeof paid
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
      row_type: unpaid,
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
      row_type: paid,
      newStatus: AppointmentStatus.waiting,
      successMessage: '加入成功',
    },
    { type: 'confirmPayment', text: '确认缴费', status: AppointmentStatus.booked, row_type: unpaid },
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
  const availableActions = allActions.filter(({ type, status, row_type }) => {
    if (status !== Number(appointment.status)) return false
    if (row_type && row_type !== Number(appointment.row_type)) return false
    // Patients can't cancel in the app once the hospital has issued a bill.
    return type !== 'cancel' || !appointment.order_number
  })
  return availableActions as AppointmentAction<User>[]
}

/** Tabs of the doctor's appointment list. Each tab has the status that the page requests from the server. */
export const doctorTabs = [
  [AppointmentStatus.booked, '预约记录'],
  [AppointmentStatus.waiting, '候诊列表'],
  [AppointmentStatus.diagnosed, '就诊记录'],
] as const

/** Whether a tab of the doctor's list shows an appointment. `tabStatus` is a status from `doctorTabs`. */
export function isShownInDoctorTab(tabStatus: number, { status, row_type, order_number }: AppointmentRecord) {
  // The patient can still cancel an unpaid appointment without a bill, so the doctor doesn't see it yet.
  if (Number(row_type) === unpaid && !order_number) return false
  const isInConsultation = Number(status) === AppointmentStatus.inConsultation
  return Number(status) === tabStatus || (tabStatus === AppointmentStatus.waiting && isInConsultation)
}
