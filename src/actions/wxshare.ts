type ShareMethod = (typeof chatShareMethods)[number] | (typeof momentsShareMethods)[number]

/** Functions that WeChat's script provides to pages in WeChat's built-in browser. */
type WeChatApi = Partial<Record<ShareMethod, (content: Partial<ShareContent>) => void>> & {
  config(options: object): void
  ready(onReady: () => void): void
  error(onError: () => void): void
}
// Each array contains the new and the old name of the same function.
const chatShareMethods = ['updateAppMessageShareData', 'onMenuShareAppMessage'] as const
const momentsShareMethods = ['updateTimelineShareData', 'onMenuShareTimeline'] as const

interface Signature {
  appId: string
  timeStamp: string | number
  nonceStr: string
  signature: string
}

interface ShareContent {
  title: string
  desc: string
  link: string
  imgUrl: string
}

/**
 * Loads WeChat's script and returns the functions that it adds to `window`. Returns undefined outside WeChat's built-in
 * browser.
 */
async function loadWeChatApi() {
  const weChatWindow = window as { wx?: WeChatApi }
  const isWeChatBrowser = /MicroMessenger/i.test(navigator.userAgent)
  if (!weChatWindow.wx && isWeChatBrowser) {
    const script = document.createElement('script')
    script.src = 'https://res.wx.qq.com/open/js/jweixin-1.6.0.js'
    await new Promise((resolve) => {
      script.onload = script.onerror = resolve
      document.head.append(script)
    })
  }
  return weChatWindow.wx
}

/**
 * Sets the title, text and picture that WeChat uses when the user shares the current page from its built-in browser.
 */
export async function $wxshare(
  { appId, timeStamp, nonceStr, signature }: Signature,
  { title, desc, link, imgUrl }: ShareContent,
) {
  const wx = await loadWeChatApi()
  if (!wx) return
  const jsApiList = [...chatShareMethods, ...momentsShareMethods]
  wx.config({ beta: true, debug: false, appId, timestamp: Number(timeStamp), nonceStr, signature, jsApiList })
  wx.ready(() => {
    for (const method of chatShareMethods) wx[method]?.({ title, desc, link, imgUrl })
    wx.updateTimelineShareData?.({ title, link, imgUrl })
    wx.onMenuShareTimeline?.({ title, desc, link, imgUrl })
  })
  wx.error(() => console.info('认证失败'))
}
