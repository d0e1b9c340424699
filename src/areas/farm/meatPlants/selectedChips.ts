import type { Numeric } from '@/common/numeric'

/** A chip that the user has selected for an order, with the receiving code of its animal. */
export interface SelectedChip {
  niu_xinpian: string
  jieliuma: string
}

/** Returns an error message if a chip can't be added to the selected ones, or an empty string if it can. */
export function findChipSelectionError(
  chip: SelectedChip,
  selectedChips: SelectedChip[],
  maxCount: Numeric | undefined,
  missingCodeMessage: string,
) {
  const isSelected = selectedChips.some(({ niu_xinpian }) => niu_xinpian === chip.niu_xinpian)
  if (isSelected) return `芯片:${chip.niu_xinpian}已添加`
  if (!chip.jieliuma) return missingCodeMessage
  if (selectedChips.length >= Number(maxCount)) return `最多只能添加${maxCount}张芯片`
  return ''
}

/** Returns an error message with the positions of chips that have no number, or an empty string if all have one. */
export function findMissingChipNumberError(selectedChips: SelectedChip[]) {
  const positions = selectedChips.flatMap(({ niu_xinpian }, index) => (niu_xinpian ? [] : [`${index + 1},`]))
  return positions.length ? `芯片编号${positions.join('')}不能为空` : ''
}
