/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []

/** Faults that show only as long as a chat message hasn't arrived, or once it has. */
export const sometimes = ['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) => [
  `${run} · pages/infomation/black-list · is blank`,
  `${run} · pages/infomation/black-list · still waits`,
])
