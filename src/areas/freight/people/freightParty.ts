/** The roles in a freight order. The address book's pages and API methods expect one of these numbers as `type`. */
export const freightParty = { sender: 1, recipient: 2, driver: 3 } as const
