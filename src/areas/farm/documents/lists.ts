import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { usePagedList } from '@/components/list/usePagedList'
import { open, purchase, type ListedType, type TradeDocument } from './document'

interface Asked {
  type: ListedType
  status: number
}

/** Trade documents of one kind and state: those that the user's side has drawn up, or has to confirm. */
export function useDocuments(side: 'drawnUp' | 'toConfirm', first: Partial<Asked> = {}) {
  const asked = reactive<Asked>({ type: purchase, status: open, ...first })
  const load = side === 'drawnUp' ? api.cattel.myjiaohuodan : api.cattel.jiaohuodan
  const list = usePagedList((page) => load({ ...asked, page }), { reloadOnShow: true })
  function choose(more: Partial<Asked>) {
    Object.assign(asked, more)
    return list.restart()
  }
  return { side, asked, list, choose }
}
export type Documents = ReturnType<typeof useDocuments>

/** Takes back a document that the other party hasn't confirmed. */
export async function deleteDocument({ id }: TradeDocument, { list }: Documents) {
  if (!(await showConfirm({ content: '确认删除?', confirmText: '删除' }))) return
  if (await submit({ call: () => api.cattel.delmycaigou({ id }), successMessage: true })) await list.reload()
}
