/**
 * How an order of goods stands. `received` waits to be rated; `refused` is a return that the shop didn't take.
 * The local server reads them, too.
 */
export const [unpaid, paid, sent, received, done, returning, cancelled, refunded, refused] = [1, 2, 3, 4, 5, 6, 7, 8, 9]
