import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import type { SurveyQuestion } from './replies'

/** By question; one that nobody has touched has none. */
export type Answers = Record<string, string | string[]>

export const isSeveral = ({ status }: SurveyQuestion) => isSameNumber(status, 2)
export const optionsOf = ({ content }: SurveyQuestion) => arrayOrEmpty<string>(parseJson<string[]>(content))

/** What is chosen, now or when the user sent it. */
export const chosenOf = ({ id, result }: SurveyQuestion, answers: Answers) =>
  [answers[id ?? ''] ?? (Array.isArray(result) ? result : [])].flat()

/** The answer after a tap on an option. */
export function answer(question: SurveyQuestion, option: string, answers: Answers) {
  if (!isSeveral(question)) return option
  const chosen = chosenOf(question, answers)
  return optionsOf(question).filter((one) => chosen.includes(one) !== (one === option))
}

/** The first question without an answer; boxes that were all cleared are none. */
export const unanswered = (questions: SurveyQuestion[], answers: Answers) =>
  questions.find(({ id }) => !answers[id ?? '']?.length)
