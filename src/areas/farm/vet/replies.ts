/*
 * Types the requests about vet cases: the `mer` endpoints and the `doc` endpoints return the same
 * `VetCase`, as a list or one by ID.
 */
import type { Numeric } from '@/common/numeric'
import type { VetCase } from './vetCase'

declare module '@/api/replies' {
  interface Replies {
    'cattel.merHealthList': VetCase[] | null
    'cattel.merHealthDetil': VetCase | null
    'cattel.docHealthList': VetCase[] | null
    'cattel.docHealthDetil': VetCase | null
  }

  // Only the `doc` list is requested by page.
  interface RequestParams {
    'cattel.merHealthList': { status: Numeric }
    'cattel.merHealthDetil': { id: Numeric }
    'cattel.docHealthList': { page: Numeric; status: Numeric }
    'cattel.docHealthDetil': { id: Numeric }
    'cattel.docUpInfo': { chufang: string; result_descc: string; id: Numeric; result: Numeric }
  }
}
