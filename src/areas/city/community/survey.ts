import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import type { SurveyQuestion } from './replies'

/** The user's answers, keyed by question ID. Questions that the user hasn't touched are missing. */
export type SurveyAnswers = Record<string, string | string[]>

/** Returns whether the user can choose several answers to a question. */
export const isMultipleChoice = ({ status }: SurveyQuestion) => isSameNumber(status, 2)

/** Returns the answers that the user can choose from. */
export const getAnswerOptions = ({ content }: SurveyQuestion) => arrayOrEmpty<string>(parseJson<string[]>(content))

/** Returns the chosen answers to a question. If the user has submitted the survey before, these are the old answers. */
export function getChosenAnswers({ id, result }: SurveyQuestion, answers: SurveyAnswers) {
  const submittedAnswers = Array.isArray(result) ? result : []
  return [answers[id ?? ''] ?? submittedAnswers].flat()
}

/** Returns the new answer to a question after the user has tapped one of its options. */
export function getAnswerAfterTap(question: SurveyQuestion, tappedOption: string, answers: SurveyAnswers) {
  if (!isMultipleChoice(question)) return tappedOption
  const chosenAnswers = getChosenAnswers(question, answers)
  return getAnswerOptions(question).filter((option) => {
    const wasChosen = chosenAnswers.includes(option)
    return option === tappedOption ? !wasChosen : wasChosen
  })
}

/** Finds the first unanswered question. Clearing all checkboxes of a question makes it unanswered again. */
export const findUnansweredQuestion = (questions: SurveyQuestion[], answers: SurveyAnswers) =>
  questions.find(({ id }) => {
    const answer = answers[id ?? '']
    return !answer?.length
  })
