import { api, loginEnded, needsLogin, recordOf, type Reply } from '@/api'
import type { Numeric } from '@/common/same'
import { useLoaded } from '@/components/show/loaded'
import type { PatientRecord } from './replies'

/** What is missing until there is a patient with a hospital. */
export const unbound = '请绑定患者信息和医院'

/**
 * The user's patient as `data.patient`; nothing stands there for whoever has none yet. `guests` may see the page, too:
 * elsewhere, and when a login has ended, "none" would hide the patient that somebody has.
 */
export function usePatient({ guests, ...options }: { guests?: boolean; show?: boolean } = {}) {
  let known: PatientRecord | null | undefined
  return useLoaded(async () => {
    const reply = await api.registration.getPatient({})
    if (guests ? loginEnded(reply) : needsLogin(reply)) return { ...reply, data: null }
    // Any other refusal takes away nobody who is known already.
    if (reply.code === 1 || needsLogin(reply)) known = recordOf(reply.data)
    return { ...reply, code: 1, data: { patient: known?.name ? known : undefined } }
  }, options)
}

/** Asks for something at the hospital that the patient is bound to. */
export async function atHospital<Data>(ask: (merchant_id: Numeric) => Promise<Reply<Data>>): Promise<Reply<Data>> {
  const patient = await api.registration.getPatient({})
  if (patient.code !== 1) return { ...patient, data: null as Data }
  const hospital = patient.data?.merchant_id
  return hospital ? ask(hospital) : { code: 0, msg: unbound, data: null as Data }
}
