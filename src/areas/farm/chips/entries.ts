import { getErrorMessage, type Reply } from '@/api'
import type { ReplyOf } from '@/api/replies'
import { farmRoles, isRole } from '../roles'

/** Whether the animal still waits to be signed for. Other states are those of animals that never came by a sale. */
const [waiting, signedFor] = [0, 1] as const
const notYours = '无权限'

/** What can be done by a chip: its page, for whom it is, and why not in some states. */
export const entries = {
  sale: {
    page: 'pages/buysellcattle/cardgooddetail',
    role: 'admin',
    refuses: (state: number) => (state === waiting ? notYours : ''),
  },
  delivery: {
    page: 'pages/buysellcattle/cardqianshoudetail',
    role: 'admin',
    refuses: (state: number) => ({ [waiting]: '', [signedFor]: '已签收' })[state] ?? notYours,
  },
  treatment: {
    page: 'pages/buysellcattle/cardshouyi',
    role: 'vet',
    refuses: (state: number) => (state === waiting ? notYours : ''),
  },
} as const
export type ChipEntry = keyof typeof entries

/** Why an entry doesn't open for who has just asked about the chip; nothing if it does. */
export function whyNot(entry: ChipEntry, reply: Reply<ReplyOf<'cattel.checkAuthFromXp'>['data']>) {
  const { auth, xinpianStatus } = reply.data ?? {}
  const { role, refuses } = entries[entry]
  if (!farmRoles.some((known) => known === auth)) return getErrorMessage(reply)
  return isRole(role, auth) ? refuses(Number(xinpianStatus)) : notYours
}
