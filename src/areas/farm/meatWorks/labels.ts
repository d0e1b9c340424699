import { ref } from 'vue'
import { submit } from '@/actions/submit'
import type { Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import { scanCode } from '@/platform/scanner'
import type { BeefLabel } from '../meatOrder'
import type { Part } from './replies'

/** Labels of packs and of patties lead to different addresses; in both their code follows the first "=". */
export const codeOf = (scanned: string) => scanned.split('=')[1]

/** Scans a label and binds it to what the page says. `bound` stays true until the user has seen it. */
export function useBinding(reload: () => unknown) {
  const bound = ref(false)
  async function scan(bind: (label: { id?: string }) => Promise<Reply<null>>) {
    const text = await scanCode()
    if (text === undefined || !(await submit({ call: () => bind({ id: codeOf(text) }) }))) return
    bound.value = true
    await reload()
  }
  return { bound, scan }
}

const size = 10

/** The labels that are bound already, of which one page stands there at a time. */
export function useLabels(load: (page: number) => Promise<Reply<Part<BeefLabel> | null>>) {
  let wanted = 1
  const labels = useAsyncData(
    async () => {
      const page = wanted
      const reply = await load(page)
      const count = Number(reply.data?.count) || 0
      return { ...reply, data: { page, count, pages: Math.ceil(count / size), rows: arrayOrEmpty(reply.data?.list) } }
    },
    { reloadOnShow: true, optional: true },
  )
  async function turn(page: number) {
    wanted = page
    await labels.reload()
    // The page that stands there, if the other one didn't come.
    wanted = labels.data?.page ?? 1
  }
  return { labels, turn }
}
