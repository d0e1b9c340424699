import type { Numeric } from '@/common/numeric'

/** An animal that the user has selected for an order, with its chip number and its receiving code. */
export interface SelectedChip {
  niu_xinpian: string
  jieliuma: string
}

interface SelectionRules {
  /** The number of animals in the order. */
  maxCount?: Numeric
  /** Error message for an animal without a receiving code. */
  missingCodeMessage: string
}

/** Returns an error message if a chip can't be added to the selection, or an empty string if it can. */
export function findChipSelectionError(chip: SelectedChip, selectedChips: SelectedChip[], rules: SelectionRules) {
  const { maxCount, missingCodeMessage } = rules
  const isSelected = selectedChips.some(({ niu_xinpian }) => niu_xinpian === chip.niu_xinpian)
  if (isSelected) return `芯片:${chip.niu_xinpian}已添加`
  if (!chip.jieliuma) return missingCodeMessage
  if (selectedChips.length >= Number(maxCount)) return `最多只能添加${maxCount}张芯片`
  return ''
}

/** Returns an error message with the positions of all chips without a number, or an empty string if there are none. */
export function findMissingChipNumberError(selectedChips: SelectedChip[]) {
  let positions = ''
  for (const [index, chip] of selectedChips.entries()) {
    if (!chip.niu_xinpian) positions += `${index + 1},`
  }
  return positions ? `芯片编号${positions}不能为空` : ''
}
