import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type { Ticket, TicketOffer } from './tickets'

/** An entry in the list of tickets that inspectors have redeemed. */
export interface RedeemedTicket {
  ticketing?: TicketOffer | null
  /** Unix time at which the ticket was redeemed. */
  use_time?: Numeric
  /** JSON object with the name of the ticket inspector. */
  write_data?: string
}

declare module '@/api/replies' {
  interface Replies {
    'ticket.set_meal_list': TicketOffer[] | null
    'ticket.getDetail': TicketOffer | null
    'ticket.MyTicketing': Ticket[] | null
    'ticket.getMyDetail': Ticket | null
    'ticket.is_admin': null
    'ticket.admin_ticketing': { result?: RedeemedTicket[] | null } | null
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

  interface PaymentParams {
    /** `mode` is "app" for WeChat payments. */
    ticket: {
      order_type: typeof OrderKind.ticket
      merchant_id: Numeric
      ticketing_id: Numeric
      openid: string
      mode?: string
    }
  }
}
