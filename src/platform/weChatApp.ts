import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { download } from './files'
import { postToExternalServer } from './externalServer'
import type { ShareContent } from './share'
import { shrinkForWeChat } from './shrinkPicture'
import type { PayResult, WeChatUser, WxAppPayOrder } from './wechat'

/** Whether WeChat can be used; if not, it says why. Without an account Android's plugin finds none on any phone. */
async function hasWeChat() {
  const isOpen = Boolean(settings.weChatAppId)
  const has = isOpen && (await CapacitorWechat.isInstalled()).installed
  if (!has) toast(isOpen ? '手机上没有安装微信' : '这里还没有开通微信')
  return has
}

/** Many phones ask first whether one app may open another. Who says no stays here, and nobody answers. */
const openingTime = 10_000

const turned = () =>
  new Promise<boolean>((resolve) => {
    document.addEventListener('visibilitychange', () => resolve(true), { once: true })
    setTimeout(() => resolve(false), openingTime)
  })

/** WeChat answers only who comes back by its own button: what opens it has worked as soon as it is in front. */
const inFront = (answer: Promise<unknown>) => Promise.race([answer, turned()])

/** Nothing, some time after the user has come back with the phone's own keys. */
async function backUnanswered() {
  if (!(await turned())) return undefined
  return new Promise<undefined>((resolve) =>
    document.addEventListener('visibilitychange', () => setTimeout(resolve, 3000), { once: true }),
  )
}

export async function launchMiniProgram(username: string, path: string) {
  try {
    if (!(await hasWeChat())) return false
    if (!username) {
      toast('这里还没有开通微信小程序')
      return false
    }
    await inFront(CapacitorWechat.openMiniProgram({ username, path }))
    return true
  } catch (error) {
    console.info(error)
    toast('微信小程序打开失败')
    return false
  }
}

export async function payInWeChatApp({
  partnerid,
  prepayid,
  noncestr,
  timestamp,
  ...order
}: WxAppPayOrder): Promise<PayResult> {
  if (!(await hasWeChat())) return { paid: false }
  const paying = CapacitorWechat.sendPaymentRequest({
    partnerId: String(partnerid ?? ''),
    prepayId: String(prepayid ?? ''),
    nonceStr: String(noncestr ?? ''),
    timeStamp: String(timestamp ?? ''),
    package: order.package ?? '',
    sign: order.sign ?? '',
  })
  return (await Promise.race([paying.then(() => ({ paid: true })), backUnanswered()])) ?? {}
}

/** What the operator's server answers for WeChat's code, as WeChat itself tells it. */
interface Profile {
  openid?: string
  unionid?: string
  nickname?: string
  headimgurl?: string
}

export async function loginInWeChatApp(): Promise<WeChatUser | undefined> {
  if (!settings.weChatProfilesUrl) return void toast('这里还没有开通微信关联')
  if (!(await hasWeChat())) return undefined
  const asking = CapacitorWechat.auth({ scope: 'snsapi_userinfo' })
  const allowed = await Promise.race([asking, backUnanswered()]).catch(console.info)
  if (!allowed) return undefined
  const profile = await postToExternalServer<Profile>(settings.weChatProfilesUrl, '', { code: allowed.code }).catch(
    console.info,
  )
  if (!profile?.openid) return void toast('没有取到微信资料，请再试一次')
  const { openid, unionid, nickname, headimgurl } = profile
  return { openid, unionId: unionid, nickName: nickname, image: headimgurl }
}

const scenes = { chat: 0, moments: 1, favourites: 2 }
/** WeChat counts in bytes, and refuses longer ones. */
const short = (text?: string, letters = 160) => text?.slice(0, letters)

export async function shareInWeChatApp({ to, title, text, url, picture }: ShareContent) {
  try {
    if (!(await hasWeChat())) return false
    const file = typeof picture === 'string' ? (await download(picture)).file : picture
    const small = file && (await shrinkForWeChat(file, url ? 200 : 1280).catch(console.info))
    const content = url
      ? {
          type: 'link' as const,
          link: url,
          title: short(title),
          description: short(text, 300),
          thumbUrl: small || undefined,
        }
      : { type: 'image' as const, imageUrl: small || undefined }
    await inFront(CapacitorWechat.share({ scene: scenes[to], ...content }))
    return true
  } catch (error) {
    console.info(error)
    toast('没有分享成功，请再试一次')
    return false
  }
}
