import type { ChatMessageRow } from '../../src/records/chat.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'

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
  ...talk(101, [101, 102], 150, [
    '周叔，今天有新米吗？',
    '有，早上刚碾的。',
    '给我留5公斤。',
    '行，下午让小赵给你捎过去。',
    '我六点才到家，放门口就行。',
    '门口有猫，搁陈阿婆那儿稳当些。',
  ]),
  ...talk(107, [102, 101], 100, [
    '新米煮了没有？水要少放一点。',
    '煮了，香得很，同事都问在哪儿买的。',
    '叫他们来，头一回都送一把挂面。',
    '那我把你的店发给他们。',
    '好，就说是小满介绍的。',
    '说了，明天有两个人要来。',
  ]),
  ...talk(113, [101, 102], 50, [
    '周叔，菜籽油还有吗？',
    '大桶的卖完了，小桶还有三桶。',
    '小桶涨价了没有？',
    '没涨，跟上回一样。',
    '那要一桶，我下班自己来拿。',
    '七点关门，别来晚了。',
  ]),
  ...talk(119, [101, 102], 6, [
    '周叔，做汤圆的糯米粉到了吗？',
    '刚到，水磨的，一袋两斤。',
    '留两袋，再要一包红糖。',
    '红糖要粉的还是块的？',
    '块的，我妈说块的香。',
    '行，都给你装好，来了就能拿。',
  ]),
  ...talk(201, [105, 101], 2, ['小满，门我量好了，下周三去装。', '辛苦许师傅！', '记得把门口腾一腾。']),
])

interface Block {
  id: number
  uid: number
  to_uid: number
  createtime: number
}
export const blocks = table('blocks', (): Block[] => [{ id: 1, uid: 101, to_uid: 117, createtime: hoursAgo(700) }])
export const isBlocked = (by: number, other: number) => blocks.some(({ uid, to_uid }) => uid === by && to_uid === other)
/** The other one can't write to this one any more. */
export function block(uid: number, to_uid: number) {
  if (!isBlocked(uid, to_uid)) blocks.push({ id: nextId(blocks), uid, to_uid, createtime: nowInSeconds() })
}
export function unblock(by: number, other: number) {
  const at = blocks.findIndex(({ uid, to_uid }) => uid === by && to_uid === other)
  if (at >= 0) blocks.splice(at, 1)
}

/** Conversations that somebody has deleted for himself, up to a message. */
export const deletedChats = table('deletedChats', (): { uid: number; to_uid: number; until: number }[] => [])
