import type { PackTrace, PattyTrace } from './beefReport'

declare module '@/api/replies' {
  interface Replies {
    'door.niuCodeInfo': PackTrace | null
    'door.niuCodeInfobing': PattyTrace | null
  }
}
