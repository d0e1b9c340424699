import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { WorkerRecord } from './replies'

export const formatReviewCount = (count: Numeric | undefined) => (Number(count) > 99 ? '99+' : (count ?? 0))

/** Hides the middle of an ID card number: 5001******302X. */
export const maskIdCardNumber = (idCardNumber: unknown) =>
  toText(idCardNumber).replace(/(\d{4})\d+([\dA-Za-z]{4})/, '$1******$2')

/** Returns pictures of the worker's certificates. The record also contains photos of the ID card, which are private. */
export const getCertificateRows = ({ employment, skillset }: WorkerRecord): KeyValueRow[] => [
  ['培训证书', employment && [employment]],
  ['职业技能证书', skillset && [skillset]],
]

export const getWorkExperience = ({ experience }: WorkerRecord) =>
  arrayOrEmpty(experience).map((job) => ({ time: job.exp_time, name: job.exp_name, text: job.exp_content }))
export const getAwards = ({ glory: awards }: WorkerRecord) =>
  arrayOrEmpty(awards).map((award) => ({ time: award.glory_time, name: award.glory_name, text: award.glory_content }))
