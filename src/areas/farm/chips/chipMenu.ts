import { getErrorMessage, type Reply } from '@/api'
import type { ReplyOf } from '@/api/replies'
import { farmRoles, hasFarmAccess } from '../roles'
import { DeliveryStatus } from './chipSale'

const deniedMessage = '无权限'

/** Returns an error message if an animal can't be sold or treated yet, because the buyer still has to sign for it. */
const findUndeliveredError = (deliveryStatus: number) =>
  deliveryStatus === DeliveryStatus.awaitingSignature ? deniedMessage : ''

/** Returns an error message if the buyer can't sign for an animal: it was already signed for, or never sold. */
function findSignOffError(deliveryStatus: number) {
  if (deliveryStatus === DeliveryStatus.awaitingSignature) return ''
  return deliveryStatus === DeliveryStatus.signed ? '已签收' : deniedMessage
}

/** Entries of the menu that opens when a user scans an animal's chip, with the role and page of each entry. */
export const chipMenuEntries = {
  sale: { page: 'pages/buysellcattle/cardgooddetail', role: 'admin', findStatusError: findUndeliveredError },
  delivery: { page: 'pages/buysellcattle/cardqianshoudetail', role: 'admin', findStatusError: findSignOffError },
  treatment: { page: 'pages/buysellcattle/cardshouyi', role: 'vet', findStatusError: findUndeliveredError },
} as const
export type ChipMenuEntry = keyof typeof chipMenuEntries

/**
 * Returns an error message if the user can't open an entry of the chip menu, or an empty string otherwise. `reply`
 * contains the user's role and the animal's delivery status.
 */
export function findChipMenuError(entry: ChipMenuEntry, reply: Reply<ReplyOf<'cattel.checkAuthFromXp'>['data']>) {
  const { auth: userRole, xinpianStatus: deliveryStatus } = reply.data ?? {}
  const { role: requiredRole, findStatusError } = chipMenuEntries[entry]
  const isKnownRole = farmRoles.some((role) => role === userRole)
  // For users without a role, such as applicants under review, the reply's message explains why.
  if (!isKnownRole) return getErrorMessage(reply)
  if (!hasFarmAccess(requiredRole, userRole)) return deniedMessage
  return findStatusError(Number(deliveryStatus))
}
