import { getErrorMessage, type Reply } from '@/api'
import type { ReplyOf } from '@/api/replies'
import { farmRoles, hasFarmAccess } from '../roles'

/**
 * Values of `xinpianStatus`, which tells whether the buyer of an animal has signed for the delivery. Other values mean
 * that the animal was never sold.
 */
const DeliveryStatus = { awaitingSignature: 0, signed: 1 } as const
const deniedMessage = '无权限'

/** Returns an error message if an animal is still on its way to the buyer, because it can't be sold or treated yet. */
const findInTransitError = (deliveryStatus: number) =>
  deliveryStatus === DeliveryStatus.awaitingSignature ? deniedMessage : ''

/** Returns an error message if there is no delivery to sign for. */
function findSignOffError(deliveryStatus: number) {
  if (deliveryStatus === DeliveryStatus.awaitingSignature) return ''
  return deliveryStatus === DeliveryStatus.signed ? '已签收' : deniedMessage
}

/** Entries of the chip menu that are restricted to a role and depend on the animal's delivery status. */
export const chipMenuEntries = {
  sale: { page: 'pages/buysellcattle/cardgooddetail', role: 'admin', findStatusError: findInTransitError },
  delivery: { page: 'pages/buysellcattle/cardqianshoudetail', role: 'admin', findStatusError: findSignOffError },
  treatment: { page: 'pages/buysellcattle/cardshouyi', role: 'vet', findStatusError: findInTransitError },
} as const
export type ChipMenuEntry = keyof typeof chipMenuEntries

/**
 * Returns why the user can't open an entry of the chip menu, or an empty string if nothing prevents it. `reply`
 * contains the user's role and the animal's delivery status.
 */
export function findChipMenuError(entry: ChipMenuEntry, reply: Reply<ReplyOf<'cattel.checkAuthFromXp'>['data']>) {
  const { auth: userRole, xinpianStatus: deliveryStatus } = reply.data ?? {}
  const { role: requiredRole, findStatusError } = chipMenuEntries[entry]
  const isKnownRole = farmRoles.some((role) => role === userRole)
  if (!isKnownRole) return getErrorMessage(reply)
  if (!hasFarmAccess(requiredRole, userRole)) return deniedMessage
  return findStatusError(Number(deliveryStatus))
}
