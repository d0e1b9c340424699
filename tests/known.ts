/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = []
