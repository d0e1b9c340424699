import { requireLogin } from '@/actions/requireLogin'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { replaceUrl, createPageCheck } from '@/runtime'
import { stationPage } from './tickets'

/** The next rider's ticket takes the place of this one, so that one way back leads out of the whole queue. */
export async function scanNext() {
  if (!(await requireLogin())) return undefined
  const isStillHere = createPageCheck()
  const text = await scanCode()
  if (!text || !isStillHere()) return undefined
  const page = stationPage(text)
  return page ? replaceUrl(page) : toast(text)
}
