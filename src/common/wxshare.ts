/** WeChat's own interface, which its browser gives to pages. */
interface WeChatPage {
  config(options: object): void
  ready(done: () => void): void
  error(failed: () => void): void
  [share: string]: (options: any) => void
}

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

/** Sets what WeChat's browser shares when the user shares this page of the web build. */
export function $wxshare({ appId, timeStamp, nonceStr, signature }: Signature, { title, desc, link, imgUrl }: Share) {
  const { wx } = window as { wx?: WeChatPage }
  if (!wx) return
  const toChat = ['updateAppMessageShareData', 'onMenuShareAppMessage']
  const toMoments = ['updateTimelineShareData', 'onMenuShareTimeline']
  const jsApiList = [...toChat, ...toMoments]
  wx.config({ beta: true, debug: false, appId, timestamp: Number(timeStamp), nonceStr, signature, jsApiList })
  wx.ready(() => {
    for (const share of toChat) wx[share]?.({ title, desc, link, imgUrl })
    wx.updateTimelineShareData?.({ title, link, imgUrl })
    wx.onMenuShareTimeline?.({ title, desc, link, imgUrl })
  })
  wx.error(() => console.info('认证失败'))
}
