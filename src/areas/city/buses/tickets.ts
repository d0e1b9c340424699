import { isSameNumber } from '@/common/numeric'
import { pageUrl } from '@/runtime'
import { BusTicketStatus } from './busTicketStatus'
import type { BusTicket } from './replies'

/** Returns how many seconds a ticket is still valid. The number is negative if the ticket has expired. */
export function getSecondsUntilTicketExpires({ end_time }: BusTicket) {
  const nowInSeconds = Date.now() / 1000
  return Math.trunc(Number(end_time ?? 0) - nowInSeconds)
}

/** Returns a label that says why a ticket is invalid (redeemed or expired), or undefined if the ticket is valid. */
export function findInvalidBusTicketLabel(ticket: BusTicket) {
  if (isSameNumber(ticket.status, BusTicketStatus.redeemed)) return '已核销'
  const isUnused = isSameNumber(ticket.status, BusTicketStatus.unused)
  const hasTimeLeft = getSecondsUntilTicketExpires(ticket) > 0
  return isUnused && hasTimeLeft ? undefined : '已过期'
}

/** Returns the text of a ticket's QR code: the URL of the page (`hx`) where the station staff redeem the ticket. */
export const getBusTicketQrCodeText = ({ id, yunba_code, name }: BusTicket) =>
  pageUrl('pages/cloud/hx', { id, yunba_code, name })

/**
 * Returns the scanned text if it is the URL from a bus ticket's QR code, otherwise undefined. Other URLs aren't safe to
 * open: a forged code could show the success page (`hxres`) without a valid ticket.
 */
export function findBusTicketPageUrl(scannedText: string) {
  const isTicketUrl = /^\/pages\/cloud\/hx\?./.test(scannedText)
  return isTicketUrl ? scannedText : undefined
}
