/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []

/** Pages that are blank or not, by the moment at which they are looked at. */
const mayBeBlank = [
  // As long as a chat message hasn't arrived, or once it has.
  'pages/infomation/black-list',
  // Without an answer about the contracts they lead on to these, while somebody looks.
  'pages/doorDupplyChain/buyWood/store',
  'pages/doorDupplyChain/buyWood/storecopy',
]
export const sometimes = ['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) =>
  mayBeBlank.flatMap((page) => [`${run} · ${page} · is blank`, `${run} · ${page} · still waits`]),
)
