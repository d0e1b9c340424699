/** What `Probe` leaves for tests to reach. */
interface Window {
  steps: string[]
  scrolledTo: number
  /** For how long pages took no tap, in ms. */
  held: number[]
  opened: Promise<boolean>
  runtime: typeof import('../../src/runtime')
}
