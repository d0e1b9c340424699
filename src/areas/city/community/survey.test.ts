import { expect, test } from 'vitest'
import { answer, chosenOf, unanswered, type Answers } from './survey'

const questions = [
  { id: 1, title: '满意吗', status: 1, content: '["是","否"]', result: null },
  { id: 2, title: '哪些好', status: '2', content: '["保洁","保安"]', result: '' },
]

test('boxes that were ticked and cleared again are no answer', () => {
  const answers: Answers = {}
  const tap = (at: number, option: string) => (answers[questions[at]!.id] = answer(questions[at]!, option, answers))
  expect(unanswered(questions, answers)?.title).toBe('满意吗')
  tap(0, '否')
  tap(1, '保安')
  tap(1, '保洁')
  expect(answers).toEqual({ 1: '否', 2: ['保洁', '保安'] })
  expect(unanswered(questions, answers)).toBeUndefined()
  tap(1, '保洁')
  tap(1, '保安')
  expect(unanswered(questions, answers)?.title).toBe('哪些好')
})

test('what was sent before is chosen', () => {
  expect(chosenOf({ ...questions[1]!, result: ['保洁'] }, {})).toEqual(['保洁'])
})
