import type { ChatMessageRow } from '@/records/chat'
import { $showImg } from '@/actions/images'

export interface Emoji {
  id: number
  /** What is typed for it, such as "[爱你]". */
  name: string
  /** File of its picture at the API server. */
  url: string
}

const perPage = 24
const table = `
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

const all = [...table.matchAll(/(\S+) (\S+)/g)].map(([, word, file], index): Emoji => ({
  id: index + 1,
  name: `[${word}]`,
  url: `${file}.png`,
}))

/** All emoji of the chat, page by page as the panel shows them. */
export const emojiTable = Array.from({ length: Math.ceil(all.length / perPage) }, (_, page) =>
  all.slice(page * perPage, (page + 1) * perPage),
)

export const emojiPicture = ({ url }: Emoji) => $showImg(`/emoji/${url}`, 3)

const byName = new Map(all.map((emoji) => [emoji.name, emoji]))

/** Messages carry an emoji as the tag of its picture: every app that reads them knows this very form. */
const tagOf = (emoji: Emoji) =>
  `<img style="vertical-align:bottom;height:20px;width:20px;"  src=${emojiPicture(emoji)} alt=${emoji.name} />`
const tags = /<img style="vertical-align:bottom;height:20px;width:20px;" {2}src=\S* alt=(\[[^[\]]+\]) \/>/g

/** A typed text as it is sent. */
export const toMessage = (text: string) =>
  text.replace(/\[[^[\]]+\]/g, (name) => (byName.has(name) ? tagOf(byName.get(name)!) : name))

/**
 * A received text in pieces, words and emoji. Anybody can write anything into a message, so whatever is
 * no emoji's tag stays text.
 */
export function messageParts(content: unknown): (string | Emoji)[] {
  const parts: (string | Emoji)[] = []
  const text = String(content ?? '')
  let from = 0
  for (const { 0: tag, 1: name, index } of text.matchAll(tags)) {
    const emoji = byName.get(name!)
    if (!emoji) continue
    parts.push(text.slice(from, index), emoji)
    from = index + tag.length
  }
  return [...parts, text.slice(from)].filter((part) => part !== '')
}

/** A received text in one line of words. */
export const emfilter = (content: unknown) =>
  messageParts(content)
    .map((part) => (typeof part === 'string' ? part : part.name))
    .join('')

/** A message in one line. */
export function preview({ msg_type, content }: ChatMessageRow = {}) {
  if (Number(msg_type) === 1) return emfilter(content)
  return { 2: '图片...', 3: '语音...' }[Number(msg_type)]
}
