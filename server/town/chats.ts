import type { ChatMessageRow } from '../../src/records/chat.ts'
import { hoursAgo, table } from '../kept.ts'

export interface Message extends ChatMessageRow {
  id: number
  from_uid: number
  to_uid: number
  msg_type: number
  content: string
  /** Unix seconds. */
  create_time: number
}

const talk = (first: number, [a, b]: [number, number], hours: number, texts: string[]): Message[] =>
  texts.map((content, index) => ({
    id: first + index,
    from_uid: index % 2 ? b : a,
    to_uid: index % 2 ? a : b,
    msg_type: 1,
    content,
    create_time: hoursAgo(hours - index / 20),
  }))

/** 林小满 with the grocer, the teacher and the carpenter; a longer one fills two pages of history. */
export const messages = table('messages', () => [
  ...talk(1, [101, 108], 90, [
    '何老师，周五的露天电影还放吗？',
    '放的，不下雨就在老槐树下。',
    '那我带两个小板凳。',
    '好，孩子们都等着呢。',
  ]),
  ...talk(
    101,
    [101, 102],
    6,
    Array.from({ length: 6 }, () => [
      '周叔，今天有新米吗？',
      '有，早上刚碾的。',
      '给我留 5 公斤。',
      '行，下午让小赵给你捎过去。',
    ]).flat(),
  ),
  ...talk(201, [105, 101], 2, ['小满，门我量好了，下周三去装。', '辛苦许师傅！', '记得把门口腾一腾。']),
])

interface Block {
  id: number
  uid: number
  to_uid: number
  createtime: number
}
export const blocks = table('blocks', (): Block[] => [{ id: 1, uid: 101, to_uid: 117, createtime: hoursAgo(700) }])

/** Conversations that somebody has deleted for himself, up to a message. */
export const deletedChats = table('deletedChats', (): { uid: number; to_uid: number; until: number }[] => [])
