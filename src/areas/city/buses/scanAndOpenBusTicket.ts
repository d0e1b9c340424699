import { requireLogin } from '@/actions/requireLogin'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { replaceUrl, createPageCheck } from '@/runtime'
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
  // The code isn't a bus ticket, so only show its text.
  return toast(scannedText)
}
