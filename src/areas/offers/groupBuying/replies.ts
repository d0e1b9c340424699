/*
 * Types two beef application requests: sending needs every field, while applications read back by
 * type may lack some.
 */
import type { BeefApplication } from './beefApplicationTypes'

declare module '@/api/replies' {
  interface Replies {
    'door.niuApply': null
    'door.myNiuApply': (Partial<BeefApplication> & { id?: number; create_at?: string })[] | null
  }

  interface RequestParams {
    'door.niuApply': BeefApplication
    'door.myNiuApply': { type: string }
  }
}
export {}
