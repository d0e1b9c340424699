import { isSameNumber } from '@/common/numeric'
import { pageUrl } from '@/runtime'
import type { BusTicket } from './replies'

/** For how many seconds a ticket still holds. */
export const secondsLeft = ({ end_time }: BusTicket) => Math.trunc(Number(end_time ?? 0) - Date.now() / 1000)

/** Why a ticket lets nobody in any more; nothing as long as it does. */
export function spentBy(ticket: BusTicket) {
  if (isSameNumber(ticket.status, 2)) return '已核销'
  return isSameNumber(ticket.status, 1) && secondsLeft(ticket) > 0 ? undefined : '已过期'
}

/** What the rider shows and the station scans: the page that writes his ticket off. */
export const ticketCode = ({ id, yunba_code, name }: BusTicket) => pageUrl('pages/cloud/hx', { id, yunba_code, name })

/** The page that a scanned ticket opens. Nothing else does: a forged code could say that somebody was let in. */
export const stationPage = (code: string) => (/^\/pages\/cloud\/hx\?./.test(code) ? code : undefined)
