import { api, refusal, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import type { CattleArchive, CattleRecord } from '@/records/cattle'

export interface KnownAnimal {
  animal: CattleRecord
  archive: CattleArchive | null
}

/** A record of the farm, with what is known by its chip. Where the server refuses that, the record stands alone. */
export async function withArchive(asked: Promise<Reply<CattleRecord | null>>): Promise<Reply<KnownAnimal | null>> {
  const reply = await asked
  if (reply.code !== 1 || !reply.data) return { ...reply, data: null }
  const { code, msg, data } = await api.cattel.goodDetailFromXp({ xinpian_num: reply.data.xinpian_num })
  if (code !== 1) toast(refusal({ msg }))
  return { ...reply, data: { animal: reply.data, archive: code === 1 ? data : null } }
}
