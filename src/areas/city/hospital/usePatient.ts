import { api, toSuccessReply, isLoginExpired, needsLogin, type Reply } from '@/api'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { $on } from '@/runtime'
import type { PatientRecord } from './replies'

/** Shown until the user has entered a patient and chosen a hospital. */
export const noHospitalMessage = '请绑定患者信息和医院'

/** The hospital that the user had chosen when the patient was last loaded. */
let lastHospitalId: Numeric | undefined
$on('userChanged', () => (lastHospitalId = undefined))

/** Loads the user's patient. Also stores the ID of the patient's hospital, which speeds up later requests. */
async function loadPatient() {
  const reply = await api.registration.getPatient({})
  if (reply.code === 1) lastHospitalId = reply.data?.merchant_id
  return reply
}

interface PatientOptions {
  /** Treat guests like users who haven't entered a patient yet, instead of asking them to log in. */
  allowGuests?: boolean
  /** Let the user continue without a patient if the server returns an error. */
  allowEmpty?: boolean
  /** Load the patient again whenever the user returns to the page. */
  reloadOnShow?: boolean
}

/** Loads the user's patient as `data.patient`, which is undefined if the user hasn't entered a patient yet. */
export function usePatient({ allowGuests, allowEmpty, reloadOnShow }: PatientOptions = {}) {
  async function load() {
    const reply = await loadPatient()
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
 * Sends a request that needs the ID of the patient's hospital. To save time, the function assumes that the hospital
 * hasn't changed and sends the request while the patient's data is still loading.
 */
export async function withPatientHospital<Data>(
  sendRequest: (hospitalId: Numeric) => Promise<Reply<Data>>,
): Promise<Reply<Data>> {
  const expectedHospitalId = lastHospitalId
  const earlyReply = expectedHospitalId ? sendRequest(expectedHospitalId) : undefined
  const patientReply = await loadPatient()
  if (patientReply.code !== 1) return { ...patientReply, data: null as Data }
  const hospitalId = patientReply.data?.merchant_id
  if (!hospitalId) return { code: 0, msg: noHospitalMessage, data: null as Data }
  const isExpectedHospital = isSameNumber(hospitalId, expectedHospitalId)
  return earlyReply && isExpectedHospital ? earlyReply : sendRequest(hospitalId)
}
