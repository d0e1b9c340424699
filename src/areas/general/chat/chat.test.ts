import { expect, test, vi } from 'vitest'
import { emfilter, emojiTable, messageParts, toMessage } from './emoji'
import { addMessages, addNewest, addOlder, newTalk, type Talk } from './talk'
import { recordingOf } from './voice'

vi.mock('@/runtime', () => ({}))
vi.mock('@/actions/images', () => ({ $showImg: (path: string) => `https://town${path}` }))

const tag = '<img style="vertical-align:bottom;height:20px;width:20px;"  src=https://town/emoji/aini.png alt=[爱你] />'

test('four pages of emoji', () => {
  expect(emojiTable.map((page) => page.length)).toEqual([24, 24, 24, 6])
  expect(emojiTable[3]!.at(-1)).toEqual({ id: 78, name: '[眦牙]', url: 'ziya.png' })
})

test.each([
  ['你好[爱你][爱你]', `你好${tag}${tag}`],
  ['[[爱你] [没有] [', `[${tag} [没有] [`],
  ['<b>粗</b>', '<b>粗</b>'],
])('%s is sent with pictures for its emoji, and read back as it was typed', (typed, sent) => {
  expect(toMessage(typed)).toBe(sent)
  expect(emfilter(sent)).toBe(typed)
})

test.each([
  tag.replace('[爱你]', '[没有]'),
  tag.replace(' alt', ' onerror=alert(1) alt'),
  tag.replace('src=', 'src= '),
  '<img src=x onerror=alert(1) alt=[爱你] />',
])('%s is no emoji and stays text', (text) => {
  expect(messageParts(text)).toEqual([text])
})

const rows = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }))
const shown = ({ chatRecord, page, complete }: Talk) => [chatRecord[0]?.id, chatRecord.length, page, complete]

test('a talk grows at both ends, each message once', () => {
  const talk = newTalk()
  addNewest(talk, rows(81, 100), false)
  addMessages(talk, rows(101, 103))
  // Three new messages have pushed three known ones onto the second page.
  addOlder(talk, rows(64, 83), false)
  expect(shown(talk)).toEqual([64, 40, 2, false])
  expect(talk.chatRecord.map(({ id }) => id)).toEqual(rows(64, 103).map(({ id }) => id))
  addNewest(talk, rows(86, 105), false)
  expect(shown(talk)).toEqual([64, 42, 2, false])
  addOlder(talk, rows(60, 63), true)
  expect(shown(talk)).toEqual([60, 46, 3, true])
})

test('after too long an absence the talk starts anew instead of hiding a gap', () => {
  const talk = newTalk()
  addNewest(talk, rows(1, 5), true)
  addNewest(talk, rows(50, 69), false)
  expect(shown(talk)).toEqual([50, 20, 1, false])
})

test.each([
  ['{"path":"/v/1.mp3","Vlength":7}', { path: '/v/1.mp3', Vlength: 7 }],
  ['{"path":"/v/1.mp3","Vlength":0}', { path: '/v/1.mp3', Vlength: 0 }],
  ['/v/1.mp3', { path: '/v/1.mp3' }],
  ['{"pa', { path: '' }],
  ['null', { path: '' }],
])('a voice message %s has its real length or none', (content, recording) => {
  expect(recordingOf(content)).toEqual(recording)
})
