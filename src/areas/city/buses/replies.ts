import type { Numeric } from '@/common/numeric'

/** What somebody gets who has signed up to ride on trial. */
export interface BusTicket {
  id?: number
  /** The event it is for. */
  yunba_id?: Numeric
  /** What it is written off by. */
  yunba_code?: string
  yunba_number?: string
  name?: string
  /** 1 until it is used, then 2. */
  status?: Numeric
  end_time?: Numeric
  create_time?: string
  use_time?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'yunba.yunba_list': {
      /** The event that is running; empty when there is none. */
      list?: { id?: number } | null
      /** 1 for whoever has signed up for it. */
      sign?: Numeric
      /** The number 0 as long as he hasn't said what he thinks of it. */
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
