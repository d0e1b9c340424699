import { requireLogin } from '@/actions/requireLogin'
import { scanCode } from '@/platform/scanner'
import { createPageCheck, replace, replaceUrl } from '@/runtime'
import { findBusTicketPageUrl } from './tickets'

/**
 * Scans a passenger's ticket and opens it in place of the current page. The station staff scan many tickets in a row,
 * and a single tap on the back button should still return to the page before the first ticket.
 */
export async function scanAndOpenBusTicket() {
  if (!(await requireLogin())) return undefined
  const isStillHere = createPageCheck()
  const scannedText = await scanCode()
  if (!scannedText || !isStillHere()) return undefined
  const ticketPageUrl = findBusTicketPageUrl(scannedText)
  if (ticketPageUrl) return replaceUrl(ticketPageUrl)
  // Replace the current page, which may still show that the previous passenger's ticket is valid. Don't show the
  // scanned text, because a forged code could contain the app's own success message.
  return replace('pages/cloud/hxres', { type: 'err', text: '这不是乘车码' })
}
