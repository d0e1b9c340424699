import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { WorkerRecord } from './replies'

/** How many have rated somebody. */
export const many = (count: Numeric | undefined) => (Number(count) > 99 ? '99+' : (count ?? 0))

/** 5001******302X: the number of an identity card, as strangers see it. */
export const maskId = (number: unknown) => toText(number).replace(/(\d{4})\d+([\dA-Za-z]{4})/, '$1******$2')

/** His certificates. The pictures of his identity card are nobody's business. */
export const certificates = ({ employment, skillset }: WorkerRecord): KeyValueRow[] => [
  ['培训证书', employment && [employment]],
  ['职业技能证书', skillset && [skillset]],
]

/** What he has done, and what he was honoured for, told in the same way. */
export const pastOf = ({ experience }: WorkerRecord) =>
  arrayOrEmpty(experience).map((one) => ({ time: one.exp_time, name: one.exp_name, text: one.exp_content }))
export const honoursOf = ({ glory }: WorkerRecord) =>
  arrayOrEmpty(glory).map((one) => ({ time: one.glory_time, name: one.glory_name, text: one.glory_content }))
