import type { Numeric } from '@/common/numeric'

/** The patient for whom a user books appointments. Each user can enter one patient and choose one hospital. */
export interface PatientRecord {
  merchant_id?: Numeric
  merchant?: { merchant_name?: string; merchant_img?: string }
  merchant_sketch?: string
  merchant_address?: string
  name?: string
  sex?: string
  age?: Numeric
  /** District, city and province, separated by spaces. */
  address?: string
  detail_address?: string
  /** Photos of both sides of the ID card. */
  idcard_a?: string
  idcard_b?: string
  idcard?: string
  mobile?: string
}

export interface DepartmentRecord {
  DepID?: Numeric
  DepName?: string
}

/** A time slot that patients can book at a clinic. The field names come from the hospital's own system. */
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
  /** Send this value back unchanged when changing the status. */
  row_id?: Numeric
  merchant_id?: Numeric
  merchant_name?: string
  /** The booked `AppointmentSlotRecord` as JSON, with an additional field `time` for the day. */
  row_data?: string
  create_time?: string
  /** See `AppointmentStatus`. */
  status?: Numeric
  /** See `AppointmentPayment`. */
  row_type?: Numeric
  /** Number of the hospital's bill. Empty until the hospital has issued the bill. */
  order_number?: string
  /** The consulting room. */
  room_number?: Numeric
  /** The patient's number in the queue. */
  room_sort?: Numeric
}

/** An appointment in the doctor's list, with details of the patient. */
export interface DoctorAppointmentEntry {
  /** The appointment's ID in the hospital's own system. Its ID in the app is in `result`. */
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
    'registration.getDepartmentList': {
      page: Numeric
      type_name: string
      department_id: Numeric
      merchant_id: Numeric
      time: string
    }
    /** The saved record with the user's changes, and the SMS code. New ID card photos are data URLs. */
    'registration.patient': PatientRecord & {
      name: string
      sex: string
      age: Numeric
      address: string
      detail_address: string
      idcard_a: string
      idcard_b: string
      idcard: string
      mobile: string
      code: string
    }
    /** Confirms a payment. `id` is the appointment's ID in the hospital's own system. */
    'registration.payd': { id: Numeric }
    'registration.CallNumberList': { row_log_id: Numeric }
    'registration.Examine': {
      merchant_id: Numeric
      sex: string
      education: string
      age: string
      job: string
      title: string
      mobile: string
      que_one: string
      que_two: string
      que_thre: string
      que_four: string
      que_five: string
      que_six: string
      que_seven: string
    }
  }
}
