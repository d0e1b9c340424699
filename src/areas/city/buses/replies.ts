import type { Numeric } from '@/common/numeric'

/** A ticket for a trial ride on the new bus line (`yunba`). Users who sign up for an event can win one. */
export interface BusTicket {
  id?: number
  /** ID of the event. */
  yunba_id?: Numeric
  /** Secret code in the ticket's QR code. The station staff need it to redeem the ticket. */
  yunba_code?: string
  /** Ticket number shown to the passenger and the station staff. */
  yunba_number?: string
  /** Name of the passenger. */
  name?: string
  /** 1: not used yet, 2: redeemed. */
  status?: Numeric
  /** Unix time at which the ticket expires. */
  end_time?: Numeric
  create_time?: string
  /** Unix time at which the ticket was redeemed. */
  use_time?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'yunba.yunba_list': {
      /** The current event, or an empty value if there is none. */
      list?: { id?: number } | null
      /** 1 if the user has signed up for the current event. */
      sign?: Numeric
      /** The number 0 if the user hasn't given feedback about the ride yet. */
      comment?: Numeric
    } | null
    'yunba.is_admin': null
    'yunba.sign_up': null
    'yunba.MyYunBa': BusTicket[] | null
    'yunba.comment': null
    'yunba.getDetail': BusTicket | null
    'yunba.Write_off': null
    'yunba.admin_yunba': { count?: Numeric; day_count?: Numeric; result?: BusTicket[] | null } | null
  }

  interface RequestParams {
    'yunba.sign_up': {
      yunba_id: Numeric
      name: string
      mobile: string
      education: string
      job_region: string
      age: string
      img: string
    }
    'yunba.comment': { comment: string; yunba_id: Numeric }
    'yunba.getDetail': { id: Numeric }
    'yunba.Write_off': { code: string }
    'yunba.admin_yunba': { page: Numeric }
  }
}
