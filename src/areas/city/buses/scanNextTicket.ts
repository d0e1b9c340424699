import { requireLogin } from '@/actions/requireLogin'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { replaceUrl, createPageCheck } from '@/runtime'
import { findTicketPageUrl } from './tickets'

/**
 * Scans the next passenger's ticket and opens it in place of the current page. However many tickets the station staff
 * scan in a row, a single tap on the back button returns to where they started.
 */
export async function scanNextTicket() {
  if (!(await requireLogin())) return undefined
  const isStillHere = createPageCheck()
  const scannedText = await scanCode()
  if (!scannedText || !isStillHere()) return undefined
  const ticketPageUrl = findTicketPageUrl(scannedText)
  return ticketPageUrl ? replaceUrl(ticketPageUrl) : toast(scannedText)
}
