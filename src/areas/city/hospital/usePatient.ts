import { api, toSuccessReply, isLoginExpired, needsLogin, type Reply } from '@/api'
import { mayReplyBeStale } from '@/api/staleData'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { $on } from '@/runtime'
import type { PatientRecord } from './replies'

/** Message for users who still have to enter a patient or choose a hospital. */
export const noHospitalMessage = '请绑定患者信息和医院'

/** ID of the hospital in the patient record that was loaded last. */
let lastHospitalId: Numeric | undefined
/** Saved changes to the patient, which the server's replies may not contain yet. */
let recentChanges: PatientRecord = {}
$on('userChanged', () => {
  lastHospitalId = undefined
  recentChanges = {}
})

/**
 * Waits for a request that saves changes to the patient. Once it has succeeded, all pages show the changes,
 * even while the server still returns the old record. Without this, a new patient would seem to be missing.
 */
export async function rememberPatientChangesOnceSaved<SaveReply extends Reply>(
  request: Promise<SaveReply>,
  changes: PatientRecord,
) {
  const reply = await request
  if (reply.code === 1) recentChanges = { ...recentChanges, ...changes }
  return reply
}

/** Loads the user's patient, and remembers the ID of the patient's hospital for `sendWithHospitalId`. */
async function loadPatientAndRememberHospital() {
  const requestTime = performance.now()
  const reply = await api.registration.getPatient({})
  if (reply.code !== 1) return reply
  const containsAllChanges = !mayReplyBeStale(requestTime)
  if (containsAllChanges) recentChanges = {}
  const patient = { ...reply.data, ...recentChanges }
  lastHospitalId = patient.merchant_id
  return { ...reply, data: patient }
}

interface PatientOptions {
  /** Treat guests like users who haven't entered a patient yet, instead of asking them to log in. */
  allowGuests?: boolean
  /** If the server returns an error, let the user continue as if they hadn't entered a patient yet. */
  allowEmpty?: boolean
  /** Load the patient again whenever the user returns to the page. */
  reloadOnShow?: boolean
}

/**
 * Loads the patient for whom the user books appointments. `data.patient` is undefined if the user hasn't entered a
 * patient yet.
 */
export function usePatient({ allowGuests, allowEmpty, reloadOnShow }: PatientOptions = {}) {
  async function load() {
    const reply = await loadPatientAndRememberHospital()
    // Users whose login has expired may have a patient, so don't treat them like guests.
    const isGuest = needsLogin(reply) && !isLoginExpired(reply)
    return allowGuests && isGuest ? toSuccessReply(null) : reply
  }
  return useAsyncData(load, {
    transform: (data: PatientRecord | null) => ({ patient: data?.name ? data : undefined }),
    reloadOnShow,
    errorMessage: false,
    fallback: allowEmpty ? { patient: undefined } : undefined,
  })
}

/**
 * Loads the ID of the patient's hospital and sends a request that needs this ID. If the ID is already known, sends the
 * request immediately to save time, and again if the hospital has changed in the meantime.
 */
export async function sendWithHospitalId<Data>(
  sendRequest: (hospitalId: Numeric) => Promise<Reply<Data>>,
): Promise<Reply<Data>> {
  const expectedHospitalId = lastHospitalId
  const earlyReply = expectedHospitalId ? sendRequest(expectedHospitalId) : undefined
  const patientReply = await loadPatientAndRememberHospital()
  if (patientReply.code !== 1) return { ...patientReply, data: null as Data }
  const hospitalId = patientReply.data?.merchant_id
  if (!hospitalId) return { code: 0, msg: noHospitalMessage, data: null as Data }
  const isExpectedHospital = isSameNumber(hospitalId, expectedHospitalId)
  return earlyReply && isExpectedHospital ? earlyReply : sendRequest(hospitalId)
}
