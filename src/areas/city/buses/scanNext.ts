import { signedIn } from '@/actions/signedIn'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { replaceUrl, stillHere } from '@/runtime'
import { stationPage } from './tickets'

/** The next rider's ticket takes the place of this one, so that one way back leads out of the whole queue. */
export async function scanNext() {
  if (!(await signedIn())) return undefined
  const here = stillHere()
  const text = await scanCode()
  if (!text || !here()) return undefined
  const page = stationPage(text)
  return page ? replaceUrl(page) : toast(text)
}
