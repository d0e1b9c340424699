import { isSameNumber } from '@/common/numeric'
import { pageUrl } from '@/runtime'
import type { BusTicket } from './replies'

/** Returns the number of seconds until a ticket expires. The number is negative if the ticket has already expired. */
export function getSecondsUntilTicketExpires({ end_time }: BusTicket) {
  const nowInSeconds = Date.now() / 1000
  return Math.trunc(Number(end_time ?? 0) - nowInSeconds)
}

/** Returns why a ticket is invalid: it was redeemed, or it has expired. Returns undefined if the ticket is valid. */
export function findTicketProblem(ticket: BusTicket) {
  if (isSameNumber(ticket.status, 2)) return '已核销'
  const isValid = isSameNumber(ticket.status, 1) && getSecondsUntilTicketExpires(ticket) > 0
  return isValid ? undefined : '已过期'
}

/** Returns the text of a ticket's QR code: the URL of the page on which the station staff redeem the ticket. */
export const getTicketQrCodeText = ({ id, yunba_code, name }: BusTicket) =>
  pageUrl('pages/cloud/hx', { id, yunba_code, name })

/**
 * Returns the scanned text if it is the URL of a ticket page, otherwise undefined. Without this check, a forged code
 * could open the page that reports a successful redemption.
 */
export function findTicketPageUrl(scannedText: string) {
  const isTicketUrl = /^\/pages\/cloud\/hx\?./.test(scannedText)
  return isTicketUrl ? scannedText : undefined
}
