/*
 * Checks the logic behind the chat: turning emoji names into picture tags and back, merging pages
 * of messages into a history, and parsing voice messages. The history tests change one history
 * object step by step, so later expectations depend on the earlier calls.
 */
import { expect, test, vi } from 'vitest'
import {
  addMessagesToHistory,
  addNewestMessages,
  addOlderMessages,
  createChatHistory,
  type ChatHistory,
} from './chatHistory'
import { emfilter, emojiTable, encodeEmoji, splitTextAndEmoji } from './emoji'
import { parseVoiceMessage } from './useVoicePlayer'

vi.mock('@/runtime', () => ({}))
// A fixed host makes picture URLs predictable, so `tag` can be compared character by character.
vi.mock('@/actions/images', () => ({ $showImg: (path: string) => `https://town${path}` }))

const tag = '<img style="vertical-align:bottom;height:20px;width:20px;"  src=https://town/emoji/aini.png alt=[爱你] />'

test('splits the emoji into four pages', () => {
  expect(emojiTable.map((page) => page.length)).toEqual([24, 24, 24, 6])
  expect(emojiTable[3]!.at(-1)).toEqual({ id: 78, name: '[眦牙]', url: 'ziya.png' })
})

// A name can't contain brackets, so the extra "[" in the second row stays text, as does the
// unknown name.
test.each([
  ['你好[爱你][爱你]', `你好${tag}${tag}`],
  ['[[爱你] [没有] [', `[${tag} [没有] [`],
  ['<b>粗</b>', '<b>粗</b>'],
])('sends "%s" with picture tags for its emoji, and turns them back into names', (typed, sent) => {
  expect(encodeEmoji(typed)).toBe(sent)
  expect(emfilter(sent)).toBe(typed)
})

// In order: an unknown name, an extra attribute, a space after `src=`, and a missing style.
test.each([
  tag.replace('[爱你]', '[没有]'),
  tag.replace(' alt', ' onerror=alert(1) alt'),
  tag.replace('src=', 'src= '),
  '<img src=x onerror=alert(1) alt=[爱你] />',
])('shows %s as text, because it is not an exact emoji tag', (text) => {
  expect(splitTextAndEmoji(text)).toEqual([text])
})

const createRows = (firstId: number, lastId: number) =>
  Array.from({ length: lastId - firstId + 1 }, (_, index) => ({ id: firstId + index }))
const summarize = ({ chatRecord, page, isComplete }: ChatHistory) => [
  chatRecord[0]?.id,
  chatRecord.length,
  page,
  isComplete,
]

test('adds newer and older messages to the history without duplicates', () => {
  const history = createChatHistory()
  addNewestMessages(history, createRows(81, 100), false)
  addMessagesToHistory(history, createRows(101, 103))
  // Three new messages have moved three loaded ones to the second page.
  addOlderMessages(history, createRows(64, 83), false)
  // 20 + 3 messages were loaded. Of the 20 older rows, 81 to 83 are duplicates, so 17 are added,
  // which makes 40.
  expect(summarize(history)).toEqual([64, 40, 2, false])
  expect(history.chatRecord.map(({ id }) => id)).toEqual(createRows(64, 103).map(({ id }) => id))
  // Overlaps with the loaded messages, so only 104 and 105 are added and the page count stays at
  // 2.
  addNewestMessages(history, createRows(86, 105), false)
  expect(summarize(history)).toEqual([64, 42, 2, false])
  addOlderMessages(history, createRows(60, 63), true)
  expect(summarize(history)).toEqual([60, 46, 3, true])
})

// Ids 50 to 69 share nothing with 1 to 5, so the old rows go and `isComplete` falls back to false.
test('restarts the history if the newest page leaves a gap to the loaded messages', () => {
  const history = createChatHistory()
  addNewestMessages(history, createRows(1, 5), true)
  addNewestMessages(history, createRows(50, 69), false)
  expect(summarize(history)).toEqual([50, 20, 1, false])
})

test.each([
  ['{"path":"/v/1.mp3","Vlength":7}', { path: '/v/1.mp3', Vlength: 7 }],
  ['{"path":"/v/1.mp3","Vlength":0}', { path: '/v/1.mp3', Vlength: 0 }],
  ['/v/1.mp3', { path: '/v/1.mp3' }],
  ['{"pa', { path: '' }],
  ['null', { path: '' }],
])('parses voice message %s without inventing a length', (content, recording) => {
  expect(parseVoiceMessage(content)).toEqual(recording)
})
