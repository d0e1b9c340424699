import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** What a ticket or a part of it shows of itself. */
export interface Admission {
  id?: number
  title?: string
  img?: string
  price?: Numeric
  original_price?: Numeric
}

/** A ticket or a combination of several that a merchant sells. */
export interface TicketPackage extends Admission {
  merchant_id?: Numeric
  sale?: Numeric
  /** 1 a single ticket, 2 a combination. */
  type?: Numeric
  /** JSON list of what a combination holds. */
  set_detail?: string
  /** HTML. */
  detail?: string
}

/** One part of a combination that somebody has bought; each is used by itself. */
export interface TicketPart extends Admission {
  /** 1 until it is used. */
  status?: Numeric
}

export interface Ticket {
  id?: number
  create_time?: string
  /** Of a single ticket: 2 until it is used. */
  status?: Numeric
  /** What the gate writes it off by. */
  code?: string
  ticketing?: TicketPackage | null
  /** JSON list of the parts of a combination. */
  ticketing_data?: string
}

export const isCombination = (kind?: TicketPackage | null) => isSameNumber(kind?.type, 2)

/** The package says nothing about a ticket that was bought: it may be sold out and the ticket still good. */
export const isGood = (ticket: Ticket) => isSameNumber(ticket.status, 2)
export const isPartGood = (part: TicketPart) => isSameNumber(part.status, 1)

export const partsOf = (ticket: Ticket) => arrayOrEmpty<TicketPart>(parseJson(ticket.ticketing_data))

/** What somebody shows at the gate, and whether it still lets him in; nothing when the code names no part of it. */
export function shownAtGate(ticket: Ticket, partId?: string): { what: Admission; good: boolean } | undefined {
  const { ticketing } = ticket
  if (!ticketing) return undefined
  if (!isCombination(ticketing)) return { what: ticketing, good: isGood(ticket) }
  const part = partsOf(ticket).find(({ id }) => id && isSameNumber(id, partId))
  return part && { what: part, good: isPartGood(part) }
}

/** The page that a ticket's code opens at the gate. Nothing else does: a forged code could show that a ticket is good. */
export function gatePage(code: string) {
  const page = code.split('#')[1] ?? ''
  return /^\/pages\/ticket\/tickethx\?./.test(page) ? page : undefined
}

/** A month ("2026-12") as the server asks for it: from its first day to its last, each by its midnight. */
export function daysOf(month: string) {
  const [year, number] = month.split('-').map(Number) as [number, number]
  return [new Date(year, number - 1, 1), new Date(year, number, 0)].map((day) => day.getTime() / 1000).join(',')
}
