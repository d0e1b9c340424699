/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []

/** Faults that show or not, by the moment at which a page is looked at. */
export const sometimes = [
  // Without a browser the cleaner of articles takes their first words away.
  'kinds · pages/cardJc/cardJc · is blank',
  'kinds · pages/index/newsDetail · is blank',
  // Its figures begin at 0, which is right until somebody rides on that day.
  'good · pages/cloud/admincloud · shows "0" before the server replies',
  'good · pages/cloud/admincloud · shows "0" without a reply from the server',
  // Its code is exchanged when the page first opens, and never again.
  'forms · pages/coupon · closed late · coupon 0 value is true, not false',
]
