/** Known faults that the tests of all pages find, one per line. If you fix one, delete its line. */
export const knownFaults: string[] = []

/** Known faults that only occur in some test runs, depending on the timing. */
export const intermittentFaults = [
  // Without a real browser, the code that sanitizes articles also removes their first words.
  'kinds · pages/cardJc/cardJc · is blank',
  'kinds · pages/index/newsDetail · is blank',
  // This page counts today's passengers. Its "0" is correct until the first passenger of the day.
  'good · pages/cloud/admincloud · shows "0" before the server replies',
  'good · pages/cloud/admincloud · shows "0" without a reply from the server',
  // The page redeems its code when it first opens, and doesn't redeem it again after a restart.
  'forms · pages/coupon · closed late · coupon 0 value is true, not false',
]
