import { reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { usePagedList } from '@/components/list/usePagedList'
import { DocumentStatus, DocumentType, type ListedDocumentType, type TradeDocument } from './tradeDocument'

interface DocumentFilter {
  type: ListedDocumentType
  status: number
}

/**
 * Lists the trade documents of the user's company: those it has created (`creator`), or those it has to confirm
 * (`confirmer`). `changeFilter` selects another type or status and reloads the list.
 */
export function useDocumentList(userRole: 'creator' | 'confirmer', initialFilter: Partial<DocumentFilter> = {}) {
  const filter = reactive<DocumentFilter>({
    type: DocumentType.purchaseOrder,
    status: DocumentStatus.unconfirmed,
    ...initialFilter,
  })
  const loadDocuments = userRole === 'creator' ? api.cattel.myjiaohuodan : api.cattel.jiaohuodan
  const list = usePagedList((page) => loadDocuments({ ...filter, page }), { reloadOnShow: true })

  function changeFilter(changes: Partial<DocumentFilter>) {
    Object.assign(filter, changes)
    return list.restart()
  }
  return { userRole, filter, list, changeFilter }
}
export type DocumentListState = ReturnType<typeof useDocumentList>

/** Asks the user to confirm, then deletes a document. The server refuses if the other company has confirmed it. */
export async function confirmAndDeleteDocument(document: TradeDocument, { list }: DocumentListState) {
  if (!(await showConfirm({ content: '确认删除?', confirmText: '删除' }))) return
  const reply = await submit({ call: () => api.cattel.delmycaigou({ id: document.id }), successMessage: true })
  if (reply) list.remove(document)
}
