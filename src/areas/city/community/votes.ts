import type { Numeric } from '@/common/numeric'
import type { VoteRecord } from './replies'

/** How many options one may choose, and whether that is one. */
export interface VoteLimit {
  vote_type?: Numeric
  vote_num?: Numeric
}
const isSingle = ({ vote_type }: VoteLimit) => Number(vote_type) === 1

/** What is chosen after a tap on an option; nothing where there is no room for another. */
export function choose(chosen: string[], option: string, limit: VoteLimit) {
  if (isSingle(limit)) return [option]
  if (chosen.includes(option)) return chosen.filter((one) => one !== option)
  return chosen.length >= Number(limit.vote_num) ? undefined : [...chosen, option]
}

/** Says how many can be chosen, and once somebody has begun, how many still can. */
export function howMany({ vote_type, vote_num }: VoteRecord, chosen: number | undefined) {
  if (isSingle({ vote_type })) return '单选'
  if (chosen === undefined) return `多选，你最多可以投${vote_num ?? ''}张票`
  return `你还可以投${Number(vote_num) - chosen}张票`
}

interface Ballot {
  /** 2: the user hasn't voted yet. */
  is_vote?: Numeric
  /** Unix seconds. */
  end_time?: Numeric
  chosen: number
  limit: VoteLimit
}

/** Why a vote can't be cast; the first reason counts. */
export function faultOf({ is_vote, end_time, chosen, limit }: Ballot) {
  if (Number(is_vote) !== 2) return '你已经投过票了'
  if (isOver(end_time)) return '投票已结束'
  if (!chosen) return '请选择投票项目'
  return !isSingle(limit) && chosen > Number(limit.vote_num) ? `最多选择${limit.vote_num}项` : ''
}

/** A vote without an end stays open. */
export const isOver = (end_time: Numeric | undefined, now = Date.now()) =>
  Number(end_time) > 0 && now > Number(end_time) * 1000
