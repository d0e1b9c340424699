import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Details that all kinds of tickets have in common. Prices are in yuan. */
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

const combinationTicketType = 2
const unusedTicketStatus = 2
/** Tickets within a combination ticket have their own status codes. */
const unusedIncludedTicketStatus = 1

export const isCombinationTicket = (offer?: TicketOffer | null) => isSameNumber(offer?.type, combinationTicketType)

/** Whether a ticket is unused. A sold ticket stays valid even if the merchant no longer sells this kind of ticket. */
export const isTicketUnused = (ticket: Ticket) => isSameNumber(ticket.status, unusedTicketStatus)
export const isIncludedTicketUnused = (ticket: IncludedTicket) =>
  isSameNumber(ticket.status, unusedIncludedTicketStatus)

/** Returns the tickets within a combination ticket, or an empty array for a single ticket. */
export const getIncludedTickets = (ticket: Ticket) => arrayOrEmpty<IncludedTicket>(parseJson(ticket.ticketing_data))

/**
 * Returns the details of a scanned ticket, and how many times it can still be redeemed (`unusedCount`). For a ticket
 * within a combination ticket, pass its id as `includedTicketId`. A combination ticket for two people can include the
 * same ticket twice, so `unusedCount` can be 2. Returns undefined if the server sends no details, or if the combination
 * ticket doesn't include this ticket.
 */
export function findScannedTicket(
  ticket: Ticket,
  includedTicketId?: string,
): { summary: TicketSummary; unusedCount: number } | undefined {
  const offer = ticket.ticketing
  if (!offer) return undefined
  if (!isCombinationTicket(offer)) return { summary: offer, unusedCount: isTicketUnused(ticket) ? 1 : 0 }
  const matches = getIncludedTickets(ticket).filter(({ id }) => id && isSameNumber(id, includedTicketId))
  const [summary] = matches
  return summary && { summary, unusedCount: matches.filter(isIncludedTicketUnused).length }
}

/**
 * Returns the URL of the ticket check page from a scanned code. Returns undefined for links to other pages, because a
 * forged code could link to the page that reports a successful check.
 */
export function findTicketCheckUrl(scannedCode: string) {
  // The code is a web link. The URL of the app's page follows the "#".
  const pageUrl = scannedCode.split('#')[1] ?? ''
  const isTicketCheckPage = /^\/pages\/ticket\/tickethx\?./.test(pageUrl)
  return isTicketCheckPage ? pageUrl : undefined
}

/**
 * Returns a month such as "2026-12" as a time range for the server: the Unix times at which the first and the last day
 * begin, separated by a comma.
 */
export function getMonthTimeRange(month: string) {
  const [year, monthNumber] = month.split('-').map(Number) as [number, number]
  const firstDay = new Date(year, monthNumber - 1, 1)
  // Day 0 of the next month is the last day of this month.
  const lastDay = new Date(year, monthNumber, 0)
  return `${firstDay.getTime() / 1000},${lastDay.getTime() / 1000}`
}
