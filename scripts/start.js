/**
 * Starts the app together with the local server. With `npm start -- --host`, phones and other devices in the same
 * network can also open the app.
 */
import { createServer } from 'vite'

// The city's voucher campaign ended long ago. Extend it by thirty days, so that you can try out its pages.
const inThirtyDays = String(Math.floor(Date.now() / 1000) + 30 * 86_400)
process.env.VITE_VOUCHER_RESERVE_END ??= inThirtyDays
process.env.VITE_VOUCHER_DRAW_END ??= inThirtyDays

const server = await createServer({ server: { host: process.argv.includes('--host') } })
await server.listen()
server.printUrls()
console.info('  ➜  Open the URL above, and sign in with the phone number 13800000001 and the password qinghe123.')
console.info('     The README lists more sample accounts.\n')
