import { computed, reactive, watch } from 'vue'
import { api, withErrorToast, toSuccessReply, needsLogin, getErrorMessage } from '@/api'
import { discardIfUserChanged } from '@/actions/user'
import { showConfirm, toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import { formatAddress } from '@/common/formatAddress'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { DatingMember } from '@/records/dating'
import { persist } from '@/runtime/persist'
import { store } from '@/store'

export const sexes = { 0: '男', 1: '女' }
export const marriages = { 0: '未婚', 1: '离异', 2: '丧偶' }
export const educations = ['高中以下', '大专', '本科', '硕士', '博士']
export const zodiacSigns = ['鼠', '牛', '虎', '兔', '蛇', '龙', '马', '羊', '猴', '鸡', '狗', '猪']
export const constellations = [
  '水瓶座',
  '双鱼座',
  '白羊座',
  '金牛座',
  '双子座',
  '巨蟹座',
  '狮子座',
  '处女座',
  '天枰座',
  '天蝎座',
  '射手座',
  '摩羯座',
]

/** An empty text is how the server now and then writes 0. */
const codeOf = (code: Numeric | undefined) => (code === '' ? 0 : code)
export const sexLabel = ({ love_sex }: DatingMember) => getLabel(sexes, codeOf(love_sex))
export const marriageLabel = ({ love_marry }: DatingMember) => getLabel(marriages, codeOf(love_marry))

/** Members are known by their year of birth, and shown by their age; nothing without one. */
export const ageOf = (born: Numeric | undefined) => (Number(born) ? new Date().getFullYear() - Number(born) : '')

/** Where somebody lives, in one text. */
export const placeOf = ({ love_address }: DatingMember) => formatAddress(...toText(love_address).split(' '))

/** The signed-in user as a member; empty before `memberKnown`. */
export const ownMember = computed<DatingMember>(() => store.loveInfo)

/** What members have filled in of their profiles and not sent yet. It outlives a login that ends meanwhile. */
const drafts = persist(reactive<Record<string, DatingMember>>({}), 'drafts')
/** The signed-in one's. */
export const ownDraft = (): DatingMember => drafts[String(store.loveInfo.id)] ?? {}

/** Reads him anew. What he has filled in and not sent yet stays. */
export async function loadMember() {
  const call = api.love.getUserInfo({})
  const reply = await discardIfUserChanged(call)
  if (reply?.code === 1 && reply.data) {
    const { id, status } = reply.data
    // Once a profile is sent, every change goes to the server by itself.
    if (Number(status)) delete drafts[String(id)]
    store.getLoveInfo({ ...reply.data, ...drafts[String(id)] })
  }
  return call
}

async function join() {
  // Most are members already, and needn't wait until the server has said so.
  const [joined, found] = await Promise.all([api.love.addLoveUser({}), loadMember()])
  if (joined.code !== 1 && !needsLogin(joined)) toast(getErrorMessage(joined))
  return found.code === 1 && found.data?.id ? found : loadMember()
}

let joining: { token?: string; done: ReturnType<typeof join> } | undefined

/** Whoever comes for the first time becomes a member with it: once, however many parts of a page wait for that. */
export function joinMembers() {
  const token = storage.get('token_mobile')
  if (joining && joining.token === token) return joining.done
  const mine = { token, done: join().finally(() => joining === mine && (joining = undefined)) }
  joining = mine
  return mine.done
}

/** For pages that show him as he is now. */
export const renewMember = () => (store.loveInfo.id ? loadMember() : joinMembers())

/**
 * Waits until it is known how the signed-in user takes part. Pages that show, edit or send `ownMember` await it first.
 */
export const memberKnown = async () => void (store.login && !store.loveInfo.id && (await joinMembers()))

/** What the server tells members only: `useAsyncData(() => asMember(() => api.love.getNewsDetail({ newsId })))`. */
export const asMember = <Answer>(ask: () => Promise<Answer>) => memberKnown().then(ask)

/**
 * For pages that begin with what is known of the user: nothing may be typed before, or saving it would take the rest away.
 *
 *     const own = useOwnMember((me) => (sign.value = me.love_sign ?? ''))
 *     <AsyncContent :source="own">…</AsyncContent>
 */
export function useOwnMember(begin?: (me: DatingMember) => unknown) {
  // Whose login has ended comes back to what he typed, and must be known again.
  watch(() => store.login, memberKnown)
  return useAsyncData(async () => {
    const reply = store.loveInfo.id ? toSuccessReply(store.loveInfo) : await joinMembers()
    if (reply.code === 1) begin?.(ownMember.value)
    return reply
  })
}

/** Shows on all pages what he has changed. Before his profile is sent nobody else keeps it. */
export function noteOwn(fields: DatingMember) {
  const { id, status } = store.loveInfo
  if (!Number(status)) drafts[String(id)] = { ...ownDraft(), ...fields }
  store.getLoveInfo({ ...store.loveInfo, ...fields })
}

/** Saves one thing that he has changed. */
export async function saveOwn(name: keyof DatingMember, value: Numeric) {
  // The server takes a 0 for nothing.
  const call = api.love.updateInfo({ key: name, value: value === 0 ? 'man' : value })
  if ((await discardIfUserChanged(call))?.code === 1) noteOwn({ [name]: value })
  return call
}

/**
 * Whoever sends his profile again is under review again, and can look at nobody until that is over. So an approved member
 * is asked first, also one who has been approved since he opened the page.
 */
export async function maySend() {
  if (!(await withErrorToast(loadMember, { loading: true }))) return false
  const content = '你已经通过审核。重新提交后要再等审核，在那之前看不了其他会员。'
  return (
    Number(store.loveInfo.status) !== 1 || showConfirm({ title: '重新提交审核？', content, confirmText: '重新提交' })
  )
}

/** Where one sees whether a profile whose answer got lost is under review. */
export const sentMaybe = {
  noResponseMessage: '可能已经提交了，先看看审核状态',
  statusPage: 'pages/userModule/dating/my/index',
} as const

/** What a member without a picture looks like. */
export const noFace = '/static/image/userModule/dating/default.png'
