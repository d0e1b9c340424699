import { api, toSuccessReply, isLoginExpired, needsLogin, type Reply } from '@/api'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { $on } from '@/runtime'
import type { PatientRecord } from './replies'

/** What is missing until there is a patient with a hospital. */
export const unbound = '请绑定患者信息和医院'

/** Where the patient was bound when he was last asked for. */
let lastHospital: Numeric | undefined
$on('userChanged', () => (lastHospital = undefined))

async function askPatient() {
  const reply = await api.registration.getPatient({})
  if (reply.code === 1) lastHospital = reply.data?.merchant_id
  return reply
}

/**
 * The user's patient as `data.patient`; nothing stands there for whoever has none yet. `guests` may see the page, too:
 * elsewhere, and when a login has ended, "none" would hide the patient that somebody has. With `orEmpty` one may go on
 * after a refusal as if there were none.
 */
export function usePatient({ guests, orEmpty, show }: { guests?: boolean; orEmpty?: boolean; show?: boolean } = {}) {
  return useAsyncData(
    async () => {
      const reply = await askPatient()
      return guests && needsLogin(reply) && !isLoginExpired(reply) ? toSuccessReply(null) : reply
    },
    {
      transform: (data: PatientRecord | null) => ({ patient: data?.name ? data : undefined }),
      reloadOnShow: show,
      errorMessage: '',
      fallback: orEmpty ? { patient: undefined } : undefined,
    },
  )
}

/**
 * Asks for something at the hospital that the patient is bound to. Most likely that is still the last one, so both
 * are asked at once.
 */
export async function atHospital<Data>(ask: (merchant_id: Numeric) => Promise<Reply<Data>>): Promise<Reply<Data>> {
  const before = lastHospital
  const early = before ? ask(before) : undefined
  const patient = await askPatient()
  if (patient.code !== 1) return { ...patient, data: null as Data }
  const hospital = patient.data?.merchant_id
  if (!hospital) return { code: 0, msg: unbound, data: null as Data }
  return early && isSameNumber(hospital, before) ? early : ask(hospital)
}
