/*
 * Checks how taps build up the answers to a survey and when a question counts as unanswered. The
 * steps of the first test share one `answers` object, so each tap depends on the taps before it.
 */
import { expect, test } from 'vitest'
import { findUnansweredQuestion, getSurveyAnswerAfterTap, getChosenSurveyAnswers, type SurveyAnswers } from './survey'

const questions = [
  { id: 1, title: '满意吗', status: 1, content: '["是","否"]', result: null },
  { id: 2, title: '哪些好', status: '2', content: '["保洁","保安"]', result: '' },
]

test('requires an answer again after the user has cleared all checkboxes', () => {
  const answers: SurveyAnswers = {}
  function tap(questionIndex: number, option: string) {
    const question = questions[questionIndex]!
    answers[question.id] = getSurveyAnswerAfterTap(question, option, answers)
  }
  expect(findUnansweredQuestion(questions, answers)?.title).toBe('满意吗')
  tap(0, '否')
  tap(1, '保安')
  tap(1, '保洁')
  // 保洁 comes first although it was tapped last, because the result follows the order of the
  // options in `content`.
  expect(answers).toEqual({ 1: '否', 2: ['保洁', '保安'] })
  expect(findUnansweredQuestion(questions, answers)).toBeUndefined()
  tap(1, '保洁')
  tap(1, '保安')
  // Clearing both boxes leaves `[]`, which is truthy, so only the length check finds it.
  expect(findUnansweredQuestion(questions, answers)?.title).toBe('哪些好')
})

test('shows the answers that the user has already submitted', () => {
  expect(getChosenSurveyAnswers({ ...questions[1]!, result: ['保洁'] }, {})).toEqual(['保洁'])
})
