import type { PackTrace, PattyTrace } from './report'

declare module '@/api/replies' {
  interface Replies {
    'door.niuCodeInfo': PackTrace | null
    'door.niuCodeInfobing': PattyTrace | null
  }
}
