import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { WorkerRecord } from './replies'

export function formatReviewCount(count: Numeric | undefined) {
  if (Number(count) > 99) return '99+'
  return count ?? 0
}

/** Replaces the middle of an ID card number with asterisks and keeps four characters on each side: 5001******302X. */
export const maskIdCardNumber = (idCardNumber: unknown) =>
  toText(idCardNumber).replace(/(\d{4})\d+([\dA-Za-z]{4})/, '$1******$2')

/** Returns rows with pictures of the worker's training certificate and skills certificate. */
export function getWorkerCertificateRows(worker: WorkerRecord): KeyValueRow[] {
  const { employment: trainingCertificate, skillset: skillsCertificate } = worker
  // `KeyValues` shows picture paths as pictures if they are in an array.
  return [
    ['培训证书', trainingCertificate && [trainingCertificate]],
    ['职业技能证书', skillsCertificate && [skillsCertificate]],
  ]
}

export const getWorkExperience = ({ experience: jobs }: WorkerRecord) =>
  arrayOrEmpty(jobs).map((job) => ({ time: job.exp_time, name: job.exp_name, text: job.exp_content }))

export const getWorkerAwards = ({ glory: awards }: WorkerRecord) =>
  arrayOrEmpty(awards).map((award) => ({ time: award.glory_time, name: award.glory_name, text: award.glory_content }))
