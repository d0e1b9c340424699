import type { Numeric } from '@/common/numeric'

export interface ChosenChip {
  niu_xinpian: string
  jieliuma: string
}

/** Why a chip can't join those chosen already; nothing when it can. */
export function chipRefusal(chip: ChosenChip, chosen: ChosenChip[], most: Numeric | undefined, withoutCode: string) {
  if (chosen.some(({ niu_xinpian }) => niu_xinpian === chip.niu_xinpian)) return `芯片:${chip.niu_xinpian}已添加`
  if (!chip.jieliuma) return withoutCode
  if (chosen.length >= Number(most)) return `最多只能添加${most}张芯片`
  return ''
}

/** Says which of the chosen ones came without a number, by their places. */
export function numberless(chosen: ChosenChip[]) {
  const places = chosen.flatMap(({ niu_xinpian }, at) => (niu_xinpian ? [] : [`${at + 1},`]))
  return places.length ? `芯片编号${places.join('')}不能为空` : ''
}
