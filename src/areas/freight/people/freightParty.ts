/** The parties of a freight order. Pages and API methods use these numbers in their `type` parameter. */
export const freightParty = { sender: 1, recipient: 2, driver: 3 } as const
