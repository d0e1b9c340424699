/** The app with its local server. `npm start -- --host` lets other devices in, such as a phone. */
import { createServer } from 'vite'

// The campaign of the city's vouchers is long over; in the local town it goes on.
const inAMonth = String(Math.floor(Date.now() / 1000) + 30 * 86_400)
process.env.VITE_VOUCHER_RESERVE_END ??= inAMonth
process.env.VITE_VOUCHER_DRAW_END ??= inAMonth

const server = await createServer({ server: { host: process.argv.includes('--host') } })
await server.listen()
server.printUrls()
console.info('  ➜  Sign in as 13800000001 with qinghe123; README.md names more people\n')
