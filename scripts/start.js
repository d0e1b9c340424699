/** The app with its local server. `npm start -- --host` lets other devices in, such as a phone. */
import { createServer } from 'vite'

const server = await createServer({ server: { host: process.argv.includes('--host') } })
await server.listen()
server.printUrls()
console.info('  ➜  Sign in as 13800000001 with qinghe123; README.md names more people\n')
