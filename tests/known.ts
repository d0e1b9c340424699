/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []

/** Faults that show only as long as a chat message hasn't arrived, or once it has. */
const mayBeBlank = [
  'pages/infomation/black-list',
  // Without an answer about the contracts they lead on to these, while somebody looks.
  'pages/doorDupplyChain/buyWood/store',
  'pages/doorDupplyChain/buyWood/storecopy',
]
export const sometimes = ['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) =>
  mayBeBlank.flatMap((page) => [`${run} · ${page} · is blank`, `${run} · ${page} · still waits`]),
)
