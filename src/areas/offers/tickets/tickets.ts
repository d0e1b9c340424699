import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Details that pages show about any kind of ticket. Prices are in yuan. */
export interface TicketSummary {
  id?: number
  title?: string
  img?: string
  price?: Numeric
  original_price?: Numeric
}

/** A ticket that a merchant sells. */
export interface TicketOffer extends TicketSummary {
  merchant_id?: Numeric
  /** Number of tickets sold. */
  sale?: Numeric
  /** 1: single ticket, 2: combination ticket, which includes several single tickets. */
  type?: Numeric
  /** Combination tickets only: JSON list of the included tickets. */
  set_detail?: string
  /** Description as HTML. */
  detail?: string
}

/** A ticket that is included in a user's combination ticket. Each included ticket is redeemed separately. */
export interface IncludedTicket extends TicketSummary {
  /** 1: not used yet. */
  status?: Numeric
}

/** A ticket that a user has bought. */
export interface Ticket {
  id?: number
  create_time?: string
  /** 2: not used yet. In a combination ticket, each included ticket has its own status instead. */
  status?: Numeric
  /** Code that identifies the ticket when it is redeemed. */
  code?: string
  ticketing?: TicketOffer | null
  /** Combination tickets only: JSON list of `IncludedTicket` objects. */
  ticketing_data?: string
}

export const isCombinationTicket = (offer?: TicketOffer | null) => isSameNumber(offer?.type, 2)

/**
 * Whether the user can still use a ticket. Ignores the status of the ticket's offer, because sold tickets stay valid
 * after the offer has ended.
 */
export const isTicketUnused = (ticket: Ticket) => isSameNumber(ticket.status, 2)
export const isIncludedTicketUnused = (ticket: IncludedTicket) => isSameNumber(ticket.status, 1)

/** Returns the tickets that a combination ticket includes. Returns an empty array for a single ticket. */
export const getIncludedTickets = (ticket: Ticket) => arrayOrEmpty<IncludedTicket>(parseJson(ticket.ticketing_data))

/**
 * Returns the ticket that an inspector has to check. For a combination ticket, that is the included ticket whose id was
 * scanned, or undefined if it doesn't exist.
 */
export function findTicketToCheck(
  ticket: Ticket,
  includedTicketId?: string,
): { summary: TicketSummary; isUnused: boolean } | undefined {
  const { ticketing: offer } = ticket
  if (!offer) return undefined
  if (!isCombinationTicket(offer)) return { summary: offer, isUnused: isTicketUnused(ticket) }
  const includedTicket = getIncludedTickets(ticket).find(({ id }) => id && isSameNumber(id, includedTicketId))
  return includedTicket && { summary: includedTicket, isUnused: isIncludedTicketUnused(includedTicket) }
}

/**
 * Returns the URL of the ticket check page that a scanned code contains. Returns undefined for all other pages, because
 * a forged code could open the page that reports a successful check.
 */
export function findTicketPageUrl(scannedCode: string) {
  const pageUrl = scannedCode.split('#')[1] ?? ''
  return /^\/pages\/ticket\/tickethx\?./.test(pageUrl) ? pageUrl : undefined
}

/**
 * Converts a month such as "2026-12" to the time range that the server expects: the Unix times at which the first and
 * the last day of the month begin, separated by a comma.
 */
export function getMonthTimeRange(month: string) {
  const [year, monthNumber] = month.split('-').map(Number) as [number, number]
  const firstDay = new Date(year, monthNumber - 1, 1)
  // Day 0 of the next month is the last day of this month.
  const lastDay = new Date(year, monthNumber, 0)
  return `${firstDay.getTime() / 1000},${lastDay.getTime() / 1000}`
}
