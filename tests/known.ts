/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []

const blank = (run: string, page: string) => [`${run} · ${page} · is blank`, `${run} · ${page} · still waits`]

/** Faults that show or not, by the moment at which a page is looked at. */
export const sometimes = [
  // As long as a chat message hasn't arrived, or once it has.
  ...['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) =>
    blank(run, 'pages/infomation/black-list'),
  ),
  // Without an answer about the contracts it leads on to these.
  ...blank('missing', 'pages/doorDupplyChain/buyWood/store'),
  // Without a browser the cleaner of articles takes their first words away.
  'kinds · pages/cardJc/cardJc · is blank',
  'kinds · pages/index/newsDetail · is blank',
  // Its figures begin at 0, which is right until somebody rides on that day.
  'good · pages/cloud/admincloud · says too early "0"',
  'good · pages/cloud/admincloud · says without an answer "0"',
]
