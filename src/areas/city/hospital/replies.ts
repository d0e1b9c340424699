import type { Numeric } from '@/common/numeric'

/** Whom a user books for; he has one, who is bound to a hospital. */
export interface PatientRecord {
  merchant_id?: Numeric
  merchant?: { merchant_name?: string; merchant_img?: string }
  merchant_sketch?: string
  merchant_address?: string
  name?: string
  sex?: string
  age?: Numeric
  /** District, city and province. */
  address?: string
  detail_address?: string
  /** Both sides of the identity card. */
  idcard_a?: string
  idcard_b?: string
  idcard?: string
  mobile?: string
}

export interface DepartmentRecord {
  DepID?: Numeric
  DepName?: string
}

/** A time at a clinic, as the hospital's own system names it. */
export interface AppointmentSlotRecord {
  Price?: Numeric
  RegisterName?: string
  HBTime?: string
  StraPrice?: Numeric
  RegCount?: Numeric
  ResCount?: Numeric
  RegisterNO?: Numeric
  TimeRange?: string
  Yuyoukz?: Numeric
}

export interface AppointmentRecord {
  id?: number
  row_id?: Numeric
  merchant_id?: Numeric
  merchant_name?: string
  /** JSON of the slot as it was booked, with its day as `time`. */
  row_data?: string
  create_time?: string
  /** 1 booked, 3 waiting in the queue, 4 with the doctor, 2 over, 5 cancelled. */
  status?: Numeric
  /** 1 unpaid, 2 paid. */
  row_type?: Numeric
  order_number?: string
  room_number?: Numeric
  room_sort?: Numeric
}

/** A booking in the doctor's list, with what he knows of the patient. */
export interface DoctorAppointmentEntry {
  id?: number
  RegName?: string
  Name?: string
  Sex?: string
  Age?: Numeric
  RegTime?: string
  result?: AppointmentRecord
}

export interface DoctorRecord {
  doctor_name?: string
  doctor_img?: string
  tag?: string
  descript?: string
  merchant_id?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'registration.getPatient': PatientRecord | null
    'registration.getDepartment': { List?: DepartmentRecord[] | null } | null
    'registration.getDepartmentList': { ResulList?: AppointmentSlotRecord[] | null } | null
    'registration.getDoctor': DoctorRecord | null
    'registration.getRowLog': AppointmentRecord[] | null
    'registration.doctor_row_list': { doctor?: DoctorRecord; row_log?: DoctorAppointmentEntry[] | null } | null
  }

  interface RequestParams {
    'registration.getDepartment': { keyword: string; page: Numeric; merchant_id: Numeric }
    'registration.getDoctor': { doctor_id: Numeric }
    'registration.doctor_row_list': { row_type?: Numeric; time: string; status: Numeric }
    'registration.row': { merchant_id: Numeric; row_id: Numeric; row_data: string; time: string; pay_type: Numeric }
    'registration.editRowLog': { rowlog_id: Numeric; row_id: Numeric; status: Numeric }
    'registration.BindHospital': { merchant_id: Numeric }
  }
}
