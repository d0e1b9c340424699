import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { postToExternalServer } from './externalServer'
import { downloadFile } from './files'
import type { ShareContent } from './shareLinkOrPicture'
import { shrinkPictureForWeChat } from './shrinkPictureAndRemoveExif'
import type { PayResult, WeChatUser, WxAppPayOrder } from './wechat'

/** Returns whether the app can use WeChat, and tells the user why if it can't. */
async function checkWeChatAvailable() {
  // Without the operator's app id, `isInstalled` always returns false on Android, so the message below would be wrong.
  if (!settings.weChatAppId) {
    toast('暂不支持微信')
    return false
  }
  const { installed } = await CapacitorWechat.isInstalled()
  if (!installed) toast('手机未安装微信')
  return installed
}

/**
 * How long to wait for WeChat to open, in ms. Many phones first ask the user whether this app may open WeChat. If the
 * user refuses, the phone doesn't tell the app.
 */
const openingTimeout = 10_000

/** Waits until the phone switches to another app. Returns false if that doesn't happen in time. */
function waitForAppSwitch() {
  return new Promise<boolean>((resolve) => {
    document.addEventListener('visibilitychange', () => resolve(true), { once: true })
    setTimeout(() => resolve(false), openingTimeout)
  })
}

/**
 * Waits until WeChat has opened. The request itself may never finish, because WeChat only responds if the user comes
 * back with WeChat's own button.
 */
const waitUntilWeChatOpens = (request: Promise<unknown>) => Promise.race([request, waitForAppSwitch()])

/**
 * Waits until it's clear that WeChat won't respond: either it hasn't opened, or the user came back from it three
 * seconds ago. WeChat only responds if the user comes back with WeChat's own button.
 */
async function waitForResponseTimeout() {
  const hasOpened = await waitForAppSwitch()
  if (!hasOpened) return undefined
  return new Promise<undefined>((resolve) => {
    // The next change of visibility is the user's return to this app.
    document.addEventListener('visibilitychange', () => setTimeout(resolve, 3000), { once: true })
  })
}

/** Opens a page of a mini program in WeChat. If that fails, tells the user and returns false. */
export async function openMiniProgramInWeChatApp(miniProgramId: string, path: string) {
  try {
    if (!(await checkWeChatAvailable())) return false
    if (!miniProgramId) {
      toast('暂不支持微信小程序')
      return false
    }
    // WeChat calls the id of a mini program `username`.
    await waitUntilWeChatOpens(CapacitorWechat.openMiniProgram({ username: miniProgramId, path }))
    return true
  } catch (error) {
    console.info(error)
    toast('微信小程序打开失败')
    return false
  }
}

/** Opens WeChat to pay an order. In the result, `paid` is undefined if WeChat hasn't responded. */
export async function payInWeChatApp(order: WxAppPayOrder): Promise<PayResult> {
  if (!(await checkWeChatAvailable())) return { paid: false }
  const payment = CapacitorWechat.sendPaymentRequest({
    partnerId: String(order.partnerid ?? ''),
    prepayId: String(order.prepayid ?? ''),
    nonceStr: String(order.noncestr ?? ''),
    timeStamp: String(order.timestamp ?? ''),
    package: order.package ?? '',
    sign: order.sign ?? '',
  })
  const result = await Promise.race([payment.then(() => ({ paid: true })), waitForResponseTimeout()])
  const unknownResult: PayResult = {}
  return result ?? unknownResult
}

/** A user's WeChat profile, with WeChat's own field names. */
interface WeChatProfile {
  openid?: string
  unionid?: string
  nickname?: string
  headimgurl?: string
}

/**
 * Opens WeChat, where the user can share their profile with this app, and returns the profile. Returns undefined if the
 * user refuses or an error occurs.
 */
export async function requestWeChatProfile(): Promise<WeChatUser | undefined> {
  if (!settings.weChatProfilesUrl) return void toast('暂不支持关联微信')
  if (!(await checkWeChatAvailable())) return undefined
  const request = CapacitorWechat.auth({ scope: 'snsapi_userinfo' })
  const authorization = await Promise.race([request, waitForResponseTimeout()]).catch(console.info)
  if (!authorization) return undefined
  // WeChat only returns a code, which the operator's server exchanges for the profile.
  const { code } = authorization
  // The setting contains the complete URL, so the path is empty.
  const profile = await postToExternalServer<WeChatProfile>(settings.weChatProfilesUrl, '', { code }).catch(
    console.info,
  )
  if (!profile?.openid) return void toast('微信资料获取失败，请重试')
  const { openid, unionid, nickname, headimgurl } = profile
  return { openid, unionId: unionid, nickName: nickname, image: headimgurl }
}

/** WeChat's codes for where content is shared. */
const scenes = { chat: 0, moments: 1, favourites: 2 }

/**
 * Shortens text for WeChat, which rejects long titles and descriptions. WeChat's limits are in bytes, so `maxLength`
 * allows for Chinese characters, which take up three bytes each.
 */
const truncateForWeChat = (text?: string, maxLength = 160) => text?.slice(0, maxLength)

export async function shareInWeChatApp({ to, title, text, url, picture }: ShareContent) {
  try {
    if (!(await checkWeChatAvailable())) return false
    const file = typeof picture === 'string' ? (await downloadFile(picture)).file : picture
    // For a link, the picture is only a thumbnail.
    const longestSide = url ? 200 : 1280
    const smallPicture = file && (await shrinkPictureForWeChat(file, longestSide).catch(console.info))
    const content = url
      ? {
          type: 'link' as const,
          link: url,
          title: truncateForWeChat(title),
          description: truncateForWeChat(text, 300),
          thumbUrl: smallPicture || undefined,
        }
      : { type: 'image' as const, imageUrl: smallPicture || undefined }
    await waitUntilWeChatOpens(CapacitorWechat.share({ scene: scenes[to], ...content }))
    return true
  } catch (error) {
    console.info(error)
    toast('分享失败，请重试')
    return false
  }
}
