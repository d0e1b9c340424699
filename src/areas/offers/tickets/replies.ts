import type { Numeric } from '@/common/same'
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

  interface Asks {
    'ticket.Write_off': { code: string; ticketing_id: Numeric }
  }
}
