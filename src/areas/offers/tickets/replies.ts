import type { Numeric } from '@/common/numeric'
import type { Ticket, TicketPackage } from './tickets'

export interface WriteOff {
  ticketing?: TicketPackage | null
  use_time?: Numeric
  /** JSON: who let the people in. */
  write_data?: string
}

declare module '@/api/replies' {
  interface Replies {
    'ticket.set_meal_list': TicketPackage[] | null
    'ticket.getDetail': TicketPackage | null
    'ticket.MyTicketing': Ticket[] | null
    'ticket.getMyDetail': Ticket | null
    'ticket.is_admin': null
    'ticket.admin_ticketing': { result?: WriteOff[] | null } | null
    'ticket.Write_off': null
  }

  interface RequestParams {
    'ticket.set_meal_list': { title: string; type: Numeric; page: Numeric }
    'ticket.getDetail': { id: Numeric }
    'ticket.MyTicketing': { page: Numeric }
    'ticket.getMyDetail': { id: Numeric }
    'ticket.admin_ticketing': { time: string; page: Numeric }
    'ticket.Write_off': { code: string; ticketing_id: Numeric }
  }
}
