/** So many rows at a time, for slides that hold several: `chunk(rows, 3)`. */
export const chunk = <Row>(rows: readonly Row[], size: number) =>
  Array.from({ length: Math.ceil(rows.length / size) }, (_, at) => rows.slice(at * size, (at + 1) * size))
