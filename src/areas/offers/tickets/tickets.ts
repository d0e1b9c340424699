import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Details that pages show about a ticket, or about one attraction of a combination ticket. Prices are in yuan. */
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
  /** 1: ticket for one attraction, 2: combination ticket for several attractions. */
  type?: Numeric
  /** JSON list of the attractions that a combination ticket includes. */
  set_detail?: string
  /** Description as HTML. */
  detail?: string
}

/** One attraction of a combination ticket that a user has bought. Each attraction is redeemed separately. */
export interface TicketPart extends TicketSummary {
  /** 1: not used yet. */
  status?: Numeric
}

/** A ticket that a user has bought. */
export interface Ticket {
  id?: number
  create_time?: string
  /** 2: not used yet. Combination tickets have a separate status for each attraction. */
  status?: Numeric
  /** Code that identifies the ticket when it is redeemed. */
  code?: string
  ticketing?: TicketOffer | null
  /** JSON list of `TicketPart` objects. Only combination tickets have it. */
  ticketing_data?: string
}

export const isCombinationTicket = (offer?: TicketOffer | null) => isSameNumber(offer?.type, 2)

/**
 * Whether the user can still use a ticket. Ignores the status of the ticket's offer, because sold tickets stay valid
 * after the offer has ended.
 */
export const isTicketUnused = (ticket: Ticket) => isSameNumber(ticket.status, 2)
export const isTicketPartUnused = (part: TicketPart) => isSameNumber(part.status, 1)

export const getTicketParts = (ticket: Ticket) => arrayOrEmpty<TicketPart>(parseJson(ticket.ticketing_data))

/**
 * Returns what a ticket inspector has to check after scanning a code: the ticket itself, or one attraction of a
 * combination ticket. Returns undefined if the combination ticket doesn't contain the scanned attraction.
 */
export function findTicketToCheck(
  ticket: Ticket,
  partId?: string,
): { summary: TicketSummary; isUnused: boolean } | undefined {
  const { ticketing: offer } = ticket
  if (!offer) return undefined
  if (!isCombinationTicket(offer)) return { summary: offer, isUnused: isTicketUnused(ticket) }
  const part = getTicketParts(ticket).find(({ id }) => id && isSameNumber(id, partId))
  return part && { summary: part, isUnused: isTicketPartUnused(part) }
}

/**
 * Returns the URL of the page for checking a ticket if a scanned code contains it. Rejects all other pages, because a
 * forged code could open the page that reports a successful check.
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
