import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import type { SurveyQuestion } from './replies'

/** The answers that the user has chosen on the page, keyed by question ID. */
export type SurveyAnswers = Record<string, string | string[]>

const multipleChoiceStatus = 2
export const isMultipleChoiceQuestion = ({ status }: SurveyQuestion) => isSameNumber(status, multipleChoiceStatus)

/** Returns the possible answers to a question. The server sends them as a JSON array. */
export const getSurveyAnswerOptions = ({ content: answersJson }: SurveyQuestion) =>
  arrayOrEmpty<string>(parseJson<string[]>(answersJson))

/**
 * Returns the answers that the user has chosen for a question. Before the user chooses any, returns the answers that
 * the user has already submitted.
 */
export function getChosenSurveyAnswers({ id, result }: SurveyQuestion, answers: SurveyAnswers) {
  const submittedAnswers = Array.isArray(result) ? result : []
  const chosenAnswers = answers[id ?? ''] ?? submittedAnswers
  return Array.isArray(chosenAnswers) ? chosenAnswers : [chosenAnswers]
}

/**
 * Returns the user's answer to a question after a tap on an option. If several answers are allowed, the tap adds or
 * removes the option.
 */
export function getSurveyAnswerAfterTap(question: SurveyQuestion, tappedOption: string, answers: SurveyAnswers) {
  if (!isMultipleChoiceQuestion(question)) return tappedOption
  const chosenAnswers = getChosenSurveyAnswers(question, answers)
  return getSurveyAnswerOptions(question).filter((option) => {
    const wasChosen = chosenAnswers.includes(option)
    return option === tappedOption ? !wasChosen : wasChosen
  })
}

/** Finds the first question without an answer. A question whose checkboxes are all cleared has no answer either. */
export const findUnansweredQuestion = (questions: SurveyQuestion[], answers: SurveyAnswers) =>
  questions.find(({ id }) => {
    const answer = answers[id ?? '']
    return !answer || answer.length === 0
  })
