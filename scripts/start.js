/**
 * Starts the app together with the local server. With `npm start -- --host`, other devices in the same network can open
 * the app, such as a phone.
 */
import { createServer } from 'vite'

// The city's voucher campaign ended long ago. Extend it, so that its pages can still be tried out.
const inThirtyDays = String(Math.floor(Date.now() / 1000) + 30 * 86_400)
process.env.VITE_VOUCHER_RESERVE_END ??= inThirtyDays
process.env.VITE_VOUCHER_DRAW_END ??= inThirtyDays

const server = await createServer({ server: { host: process.argv.includes('--host') } })
await server.listen()
server.printUrls()
console.info('  ➜  Sign in with the phone number 13800000001 and the password qinghe123.')
console.info('     README.md lists more test users.\n')
