/**
 * Numbers with which the `status` of a bus ticket is compared.
 */
export const BusTicketStatus = { unused: 1, redeemed: 2 } as const
