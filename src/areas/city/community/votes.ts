import type { Numeric } from '@/common/numeric'
import type { VoteRecord } from './replies'

export interface VoteLimit {
  /** 1: the user can choose one option, 2: the user can choose several options. */
  vote_type?: Numeric
  /** How many options the user can choose if `vote_type` is 2. */
  vote_num?: Numeric
}
const singleChoiceType = 1
const isSingleChoiceVote = ({ vote_type }: VoteLimit) => Number(vote_type) === singleChoiceType

/** Returns the chosen options after a tap on an option, or undefined if the tap would exceed the limit. */
export function getVoteOptionsAfterTap(chosenOptions: string[], tappedOption: string, limit: VoteLimit) {
  if (isSingleChoiceVote(limit)) return [tappedOption]
  if (chosenOptions.includes(tappedOption)) return chosenOptions.filter((option) => option !== tappedOption)
  const isLimitReached = chosenOptions.length >= Number(limit.vote_num)
  return isLimitReached ? undefined : [...chosenOptions, tappedOption]
}

/** Returns a hint that says how many options the user can choose or, after the first tap, how many are left. */
export function formatVoteLimit({ vote_type, vote_num }: VoteRecord, chosenCount: number | undefined) {
  if (isSingleChoiceVote({ vote_type })) return '单选'
  if (chosenCount === undefined) return `多选，你最多可以投${vote_num ?? ''}张票`
  return `你还可以投${Number(vote_num) - chosenCount}张票`
}

interface Ballot {
  /** 2 if the user hasn't voted yet, otherwise another number. */
  is_vote?: Numeric
  /** End of the vote, in Unix seconds. */
  end_time?: Numeric
  chosenCount: number
  limit: VoteLimit
}

/** Returns the reason why the user can't submit a vote, or an empty string if the vote is valid. */
export function findVoteError({ is_vote, end_time, chosenCount, limit }: Ballot) {
  // `is_vote` is 2 until the user has voted.
  const hasVoted = Number(is_vote) !== 2
  if (hasVoted) return '你已经投过票了'
  if (isVoteOver(end_time)) return '投票已结束'
  if (!chosenCount) return '请选择投票项目'
  const hasTooManyOptions = !isSingleChoiceVote(limit) && chosenCount > Number(limit.vote_num)
  return hasTooManyOptions ? `最多选择${limit.vote_num}项` : ''
}

/** Returns whether a vote has ended. A vote without an end time stays open. */
export function isVoteOver(endTimeInSeconds: Numeric | undefined, now = Date.now()) {
  const endTime = Number(endTimeInSeconds) * 1000
  const hasEndTime = endTime > 0
  return hasEndTime && now > endTime
}
