import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { downloadFile } from './files'
import { postToExternalServer } from './externalServer'
import type { ShareContent } from './shareLinkOrPicture'
import { shrinkForWeChat } from './shrinkPicture'
import type { PayResult, WeChatUser, WxAppPayOrder } from './wechat'

/** Returns whether the app can use WeChat. If not, tells the user why. */
async function checkWeChat() {
  // Without the operator's account, the plugin says on every Android phone that WeChat isn't installed.
  if (!settings.weChatAppId) {
    toast('暂不支持微信')
    return false
  }
  const { installed } = await CapacitorWechat.isInstalled()
  if (!installed) toast('手机上没有安装微信')
  return installed
}

/**
 * How long to wait for WeChat to open, in ms. Many phones first ask the user whether the app may open another app. If
 * the user refuses, the phone doesn't report that.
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
 * Waits until a request has opened WeChat. Don't wait for the request itself, because WeChat only responds if the
 * user returns with WeChat's own button.
 */
const waitUntilWeChatOpens = (request: Promise<unknown>) => Promise.race([request, waitForAppSwitch()])

/**
 * Waits until the user has returned from WeChat, and another three seconds for WeChat's response. If there is none by
 * then, the user has returned with the phone's own buttons.
 */
async function waitForReturnWithoutResponse() {
  const hasOpened = await waitForAppSwitch()
  if (!hasOpened) return undefined
  return new Promise<undefined>((resolve) => {
    document.addEventListener('visibilitychange', () => setTimeout(resolve, 3000), { once: true })
  })
}

export async function launchMiniProgram(username: string, path: string) {
  try {
    if (!(await checkWeChat())) return false
    if (!username) {
      toast('暂不支持微信小程序')
      return false
    }
    await waitUntilWeChatOpens(CapacitorWechat.openMiniProgram({ username, path }))
    return true
  } catch (error) {
    console.info(error)
    toast('微信小程序打开失败')
    return false
  }
}

/** Opens WeChat to pay an order. The result has no `paid` if the user returns without a response from WeChat. */
export async function payInWeChatApp(order: WxAppPayOrder): Promise<PayResult> {
  if (!(await checkWeChat())) return { paid: false }
  const payment = CapacitorWechat.sendPaymentRequest({
    partnerId: String(order.partnerid ?? ''),
    prepayId: String(order.prepayid ?? ''),
    nonceStr: String(order.noncestr ?? ''),
    timeStamp: String(order.timestamp ?? ''),
    package: order.package ?? '',
    sign: order.sign ?? '',
  })
  const result = await Promise.race([payment.then(() => ({ paid: true })), waitForReturnWithoutResponse()])
  return result ?? {}
}

/** A user's WeChat profile, with WeChat's own field names. */
interface WeChatProfile {
  openid?: string
  unionid?: string
  nickname?: string
  headimgurl?: string
}

/**
 * Asks the user in WeChat to share their profile, and returns it. WeChat itself only returns a code. The operator's
 * server exchanges that code for the profile.
 */
export async function loginInWeChatApp(): Promise<WeChatUser | undefined> {
  if (!settings.weChatProfilesUrl) return void toast('暂不支持关联微信')
  if (!(await checkWeChat())) return undefined
  const request = CapacitorWechat.auth({ scope: 'snsapi_userinfo' })
  const authorization = await Promise.race([request, waitForReturnWithoutResponse()]).catch(console.info)
  if (!authorization) return undefined
  const { code } = authorization
  const profile = await postToExternalServer<WeChatProfile>(settings.weChatProfilesUrl, '', { code }).catch(
    console.info,
  )
  if (!profile?.openid) return void toast('微信资料获取失败，请重试')
  const { openid, unionid, nickname, headimgurl } = profile
  return { openid, unionId: unionid, nickName: nickname, image: headimgurl }
}

/** WeChat's numbers for the places where content can be shared. */
const scenes = { chat: 0, moments: 1, favourites: 2 }

/**
 * Shortens a text for WeChat, which rejects long texts. Its limits are in bytes, and a Chinese
 * character takes up three of them.
 */
const truncateForWeChat = (text?: string, maxLength = 160) => text?.slice(0, maxLength)

export async function shareInWeChatApp({ to, title, text, url, picture }: ShareContent) {
  try {
    if (!(await checkWeChat())) return false
    const file = typeof picture === 'string' ? (await downloadFile(picture)).file : picture
    const pictureSize = url ? 200 : 1280
    const smallPicture = file && (await shrinkForWeChat(file, pictureSize).catch(console.info))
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
