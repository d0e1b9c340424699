/** What `Probe` leaves for tests to reach. */
interface Window {
  steps: string[]
  scrolledTo: number
  opened: Promise<boolean>
  runtime: typeof import('../../src/runtime')
}
