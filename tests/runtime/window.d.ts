/** What `Probe` leaves for tests to reach. */
interface Window {
  steps: string[]
  scrolledTo: number
  runtime: typeof import('../../src/runtime')
}
