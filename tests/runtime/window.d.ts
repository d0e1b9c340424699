/** Values that the tests exchange with the probe pages. */
interface Window {
  /** Names of the lifecycle events so far, each followed by the name of its page. */
  lifecycleEvents: string[]
  lastScrollTop: number
  /** How long pages have ignored taps after they opened, in milliseconds. */
  tapBlockDurations: number[]
  /** Result of the last call that opened a page. The tests read it later, while the page is still loading. */
  pushResult: Promise<boolean>
  /** The functions that open and close pages. */
  runtime: Pick<
    typeof import('../../src/runtime'),
    'back' | 'push' | 'pushUrl' | 'relaunch' | 'relaunchUrl' | 'replace' | 'replaceUrl' | 'switchTab'
  >
}
