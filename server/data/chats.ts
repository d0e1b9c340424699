import { MessageType } from '../../src/areas/general/chat/messageType.ts'
import type { ChatMessageRow } from '../../src/records/chat.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'

export interface StoredMessage extends ChatMessageRow {
  id: number
  from_uid: number
  to_uid: number
  msg_type: number
  content: string
  /** Unix seconds. */
  create_time: number
}

const hoursBetweenMessages = 1 / 20

/** Creates a chat in which two users take turns. The first message was sent `startHoursAgo` hours ago. */
const createSampleConversation = (
  firstId: number,
  [firstUserId, secondUserId]: [number, number],
  startHoursAgo: number,
  texts: string[],
): StoredMessage[] =>
  texts.map((content, index) => {
    const isFromFirstUser = index % 2 === 0
    return {
      id: firstId + index,
      from_uid: isFromFirstUser ? firstUserId : secondUserId,
      to_uid: isFromFirstUser ? secondUserId : firstUserId,
      msg_type: MessageType.text,
      content,
      create_time: hoursAgo(startHoursAgo - index * hoursBetweenMessages),
    }
  })

/**
 * All chat messages. In the sample data, 林小满 chats with a teacher, a grocer and a carpenter. The chat with the grocer
 * is long enough for two pages.
 */
export const messages = table('messages', () => [
  ...createSampleConversation(1, [101, 108], 90, [
    '何老师，周五的露天电影还放吗？',
    '放的，不下雨就在老槐树下。',
    '那我带两个小板凳。',
    '好，孩子们都等着呢。',
  ]),
  ...createSampleConversation(101, [101, 102], 150, [
    '周叔，今天有新米吗？',
    '有，早上刚碾的。',
    '给我留5公斤。',
    '行，下午让小赵给你捎过去。',
    '我六点才到家，放门口就行。',
    '门口有猫，搁陈阿婆那儿稳当些。',
  ]),
  ...createSampleConversation(107, [102, 101], 100, [
    '新米煮了没有？水要少放一点。',
    '煮了，香得很，同事都问在哪儿买的。',
    '叫他们来，头一回都送一把挂面。',
    '那我把你的店发给他们。',
    '好，就说是小满介绍的。',
    '说了，明天有两个人要来。',
  ]),
  ...createSampleConversation(113, [101, 102], 50, [
    '周叔，菜籽油还有吗？',
    '大桶的卖完了，小桶还有三桶。',
    '小桶涨价了没有？',
    '没涨，跟上回一样。',
    '那要一桶，我下班自己来拿。',
    '七点关门，别来晚了。',
  ]),
  ...createSampleConversation(119, [101, 102], 6, [
    '周叔，做汤圆的糯米粉到了吗？',
    '刚到，水磨的，一袋两斤。',
    '留两袋，再要一包红糖。',
    '红糖要粉的还是块的？',
    '块的，我妈说块的香。',
    '行，都给你装好，来了就能拿。',
  ]),
  ...createSampleConversation(201, [105, 101], 2, [
    '小满，门我量好了，下周三去装。',
    '辛苦许师傅！',
    '记得把门口腾一腾。',
  ]),
])

interface BlockedUserRow {
  id: number
  uid: number
  to_uid: number
  createtime: number
}
/** Blocked chat users. Each row means that `uid` has blocked `to_uid`, who can no longer send messages to `uid`. */
export const blocks = table('blocks', (): BlockedUserRow[] => [
  { id: 1, uid: 101, to_uid: 117, createtime: hoursAgo(700) },
])
export function hasBlockedUser({ userId, blockedUserId }: { userId: number; blockedUserId: number }) {
  return blocks.some(({ uid, to_uid }) => uid === userId && to_uid === blockedUserId)
}

export function blockUser(userId: number, blockedUserId: number) {
  if (hasBlockedUser({ userId, blockedUserId })) return
  blocks.push({ id: nextId(), uid: userId, to_uid: blockedUserId, createtime: nowInSeconds() })
}

export function unblockUser(userId: number, blockedUserId: number) {
  const index = blocks.findIndex(({ uid, to_uid }) => uid === userId && to_uid === blockedUserId)
  if (index >= 0) blocks.splice(index, 1)
}

interface DeletedChat {
  uid: number
  to_uid: number
  /** Id of the last deleted message. The user still sees later messages. */
  until: number
}
/** Chats that a user (`uid`) has deleted. The other user (`to_uid`) still sees the messages. */
export const deletedChats = table('deletedChats', (): DeletedChat[] => [])
