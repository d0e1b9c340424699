import { computed } from 'vue'
import { api } from '@/api'
import { own } from '@/actions/user'
import { labelOf } from '@/common/labelOf'
import type { Numeric } from '@/common/same'
import type { LoveMember } from '@/records/dating'
import { store } from '@/store'

export const sexes = { 0: '男', 1: '女' }
export const marriages = { 0: '未婚', 1: '离异', 2: '丧偶' }
export const educations = ['高中以下', '大专', '本科', '硕士', '博士']
export const zodiacSigns = ['鼠', '牛', '虎', '兔', '蛇', '龙', '马', '羊', '猴', '鸡', '狗', '猪']
export const constellations = [
  ...['水瓶座', '双鱼座', '白羊座', '金牛座', '双子座', '巨蟹座'],
  ...['狮子座', '处女座', '天枰座', '天蝎座', '射手座', '摩羯座'],
]

/** An empty text is how the server now and then writes 0. */
const codeOf = (code: Numeric | undefined) => (code === '' ? 0 : code)
export const sexLabel = ({ love_sex }: LoveMember) => labelOf(sexes, codeOf(love_sex))
export const marriageLabel = ({ love_marry }: LoveMember) => labelOf(marriages, codeOf(love_marry))

/** Members are known by their year of birth, and shown by their age; nothing without one. */
export const ageOf = (born: Numeric | undefined) => (Number(born) ? new Date().getFullYear() - Number(born) : '')

/** The signed-in user as a member; empty before `memberKnown`. */
export const ownMember = computed<LoveMember>(() => store.loveInfo)

/** Reads him anew. What he has filled in and not sent yet stays. */
export async function loadMember() {
  const reply = await own(api.love.getUserInfo({}))
  if (reply?.code === 1 && reply.data) store.getLoveInfo({ ...reply.data, ...store.loveDraft })
  return reply
}

/**
 * Waits until it is known how the signed-in user takes part; who comes for the first time becomes a member with it.
 * Pages that show, edit or send `ownMember` await it first.
 */
export async function memberKnown() {
  if (!store.login || store.loveInfo.id) return
  await api.love.addLoveUser({})
  await loadMember()
}
