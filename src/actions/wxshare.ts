/** What WeChat's script offers to pages in its browser. */
type WeChatPage = Partial<Record<(typeof toChat | typeof toMoments)[number], (share: Partial<Share>) => void>> & {
  config(options: object): void
  ready(done: () => void): void
  error(failed: () => void): void
}
const toChat = ['updateAppMessageShareData', 'onMenuShareAppMessage'] as const
const toMoments = ['updateTimelineShareData', 'onMenuShareTimeline'] as const

interface Signature {
  appId: string
  timeStamp: string | number
  nonceStr: string
  signature: string
}

interface Share {
  title: string
  desc: string
  link: string
  imgUrl: string
}

/** Gets the script when the page runs in WeChat; other browsers can do nothing with it. */
async function loadWeChat() {
  const page = window as { wx?: WeChatPage }
  if (!page.wx && /MicroMessenger/i.test(navigator.userAgent)) {
    const script = document.createElement('script')
    script.src = 'https://res.wx.qq.com/open/js/jweixin-1.6.0.js'
    await new Promise((done) => {
      script.onload = script.onerror = done
      document.head.append(script)
    })
  }
  return page.wx
}

/** Sets what WeChat's browser shares when the user shares this page of the web build. */
export async function $wxshare(
  { appId, timeStamp, nonceStr, signature }: Signature,
  { title, desc, link, imgUrl }: Share,
) {
  const wx = await loadWeChat()
  if (!wx) return
  const jsApiList = [...toChat, ...toMoments]
  wx.config({ beta: true, debug: false, appId, timestamp: Number(timeStamp), nonceStr, signature, jsApiList })
  wx.ready(() => {
    for (const share of toChat) wx[share]?.({ title, desc, link, imgUrl })
    wx.updateTimelineShareData?.({ title, link, imgUrl })
    wx.onMenuShareTimeline?.({ title, desc, link, imgUrl })
  })
  wx.error(() => console.info('认证失败'))
}
