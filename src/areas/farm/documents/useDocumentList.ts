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
 * Loads the trade documents that the user's company has created, or those that it has to confirm. A filter selects the
 * type and status of the documents.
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

/** Deletes a document after asking the user. This only works until the other company has confirmed the document. */
export async function deleteDocument({ id }: TradeDocument, { list }: DocumentListState) {
  if (!(await showConfirm({ content: '确认删除?', confirmText: '删除' }))) return
  const reply = await submit({ call: () => api.cattel.delmycaigou({ id }), successMessage: true })
  if (reply) await list.reload()
}
