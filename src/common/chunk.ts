/** Splits an array into groups of `size` items. Carousels use this to show several items on each slide. */
export function chunk<Item>(items: readonly Item[], size: number) {
  const groupCount = Math.ceil(items.length / size)
  return Array.from({ length: groupCount }, (_, index) => items.slice(index * size, (index + 1) * size))
}
