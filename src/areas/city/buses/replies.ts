import type { Numeric } from '@/common/numeric'

/** A ticket for a trial ride on the new bus line (`yunba`). Users can win a ticket when they sign up for an event. */
export interface BusTicket {
  id?: number
  /** ID of the event. */
  yunba_id?: Numeric
  /** Secret part of the ticket's QR code. The station staff need it to redeem the ticket. */
  yunba_code?: string
  /** Ticket number shown to the passenger and the station staff. */
  yunba_number?: string
  /** Name of the passenger. */
  name?: string
  /** A `BusTicketStatus`. */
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
      /** The current event. Missing or null if there is none. */
      list?: { id?: number } | null
      /** 1 if the user has signed up for the current event. */
      sign?: Numeric
      /** 0 (always as a number) until the user gives feedback about the ride. */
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
