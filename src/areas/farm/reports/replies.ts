/*
 * Adds the reply and parameter types of two label lookups to the shared API interfaces by
 * declaration merging, without any runtime code.
 */
import type { Numeric } from '@/common/numeric'
import type { PackTrace, PattyTrace } from './beefReport'

declare module '@/api/replies' {
  interface Replies {
    'door.niuCodeInfo': PackTrace | null
    'door.niuCodeInfobing': PattyTrace | null
  }

  interface RequestParams {
    'door.niuCodeInfo': { id: Numeric }
    'door.niuCodeInfobing': { id: Numeric }
  }
}
