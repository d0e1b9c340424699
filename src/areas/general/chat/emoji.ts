import { $showImg } from '@/actions/images'
import { chunk } from '@/common/chunk'
import type { ChatMessageRow } from '@/records/chat'
import { MessageType } from './messageType'

export interface Emoji {
  id: number
  /** The emoji's name in brackets, such as "[爱你]". The message input shows the name instead of the picture. */
  name: string
  /** File name of the picture on the API server. */
  url: string
}

/** Names of all emoji, each followed by the name of its picture file without the extension. */
const emojiList = `
啊！ a 爱你 aini 爱心 aixin 白眼 baiyan 便便 bianbian 鼻涕 biti 闭嘴 bizui 大闹 danao
大笑 daxiao 点赞 dianzan 恶魔 emo 不舒服 bushufu 大惊 dajing 点赞 dianzan 嗯 en 已死 esi
发呆 fadai 犯困 fankun 飞吻 feiwen 奋斗 fendou 愤怒 fennu 尴尬 ganga 感冒 ganmao 怪物 guaiwu
汗颜 hanyan 好吃 haochi 恨 heng 坏笑 huaixiao 呼气 huqi 惊恐 jingkong 惊悚 jingsong 惊讶 jingya
开心 kaixin 瞌睡 keshui 酷 ku 骷髅 kulou 冷 leng 冷酷 lengku 流鼻血 liubixie 流汗 liuhan
流口水 liukoushui 流泪 liulei 骂人 maren 懵逼 mengbi 面无表情 mianwubiaoqing 难过 nanguo 呕吐 outu 企鹅 qie
忍者 renzhe 无语 wuyu 生气 shengqi 尸魔 shimo 受伤 shoushang 衰 shuai 睡醒 shuixing 睡着 shuizhuo
死了 siliao 贪吃 tanchi 讨厌 taoyan 天使 tianshi 调皮 tiaopi 无聊 wuliao 献吻 xianwen 笑出了 xiaochulei
笑掉大牙 xiaodiaodaya 笑脸 xiaolian 吓死 xiasi 斜眼 xieyan 星星眼 xingxingyan 心碎 xinsui 凶 xiong 疑问 yiwen
幽灵 youling 又死了 yousiliao 晕 yun 炸弹 zhadan 猪头 zhutou 眦牙 ziya`

const allEmoji = [...emojiList.matchAll(/(\S+) (\S+)/g)].map(([, name, file], index): Emoji => ({
  id: index + 1,
  name: `[${name}]`,
  url: `${file}.png`,
}))
const emojiByName = new Map(allEmoji.map((emoji) => [emoji.name, emoji]))

/** Pages of the emoji panel, with up to 24 emoji each. */
export const emojiTable = chunk(allEmoji, 24)

/** Returns the full URL of an emoji's picture. Mode 3 of `$showImg` means that the API server hosts the picture. */
export const getEmojiUrl = ({ url }: Emoji) => $showImg(`/emoji/${url}`, 3)

/** Creates the HTML tag for an emoji in a message. All apps that use the chat expect exactly this format. */
const createEmojiTag = (emoji: Emoji) =>
  `<img style="vertical-align:bottom;height:20px;width:20px;"  src=${getEmojiUrl(emoji)} alt=${emoji.name} />`
const emojiTagPattern = /<img style="vertical-align:bottom;height:20px;width:20px;" {2}src=\S* alt=(\[[^[\]]+\]) \/>/g

/** Replaces emoji names in typed text, such as "[爱你]", with the HTML tags that the chat uses for emoji. */
export const encodeEmoji = (text: string) =>
  text.replace(/\[[^[\]]+\]/g, (name) => {
    const emoji = emojiByName.get(name)
    return emoji ? createEmojiTag(emoji) : name
  })

/** Splits a message into text and emoji. Returns all other HTML as plain text, because it could be harmful. */
export function splitTextAndEmoji(content: unknown): (string | Emoji)[] {
  const parts: (string | Emoji)[] = []
  const text = String(content ?? '')
  let textStart = 0
  for (const match of text.matchAll(emojiTagPattern)) {
    const [emojiTag, emojiName] = match
    const emoji = emojiByName.get(emojiName!)
    if (!emoji) continue
    const textBeforeEmoji = text.slice(textStart, match.index)
    parts.push(textBeforeEmoji, emoji)
    textStart = match.index + emojiTag.length
  }
  const remainingText = text.slice(textStart)
  parts.push(remainingText)
  return parts.filter((part) => part !== '')
}

/** Emoji filter: replaces the emoji tags in a message with the names of the emoji, such as "[爱你]". */
export function emfilter(content: unknown) {
  const texts = splitTextAndEmoji(content).map((part) => (typeof part === 'string' ? part : part.name))
  return texts.join('')
}

/** Returns a one-line preview of a message, or undefined if the message type is unknown. */
export function getMessagePreview({ msg_type, content }: ChatMessageRow = {}) {
  const type = Number(msg_type)
  if (type === MessageType.text) return emfilter(content)
  if (type === MessageType.picture) return '图片...'
  if (type === MessageType.voice) return '语音...'
  return undefined
}
