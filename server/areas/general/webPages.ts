import type { Area } from '../../area.ts'

const createHtmlResponse = (title: string, ...paragraphs: string[]) =>
  new Response(
    `<!doctype html><html lang="zh"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>body{margin:0;padding:20px;font:16px/1.7 sans-serif;color:#1f2329}h1{font-size:20px}</style>
<h1>${title}</h1>${paragraphs.map((text) => `<p>${text}</p>`).join('')}</html>`,
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  )

const createPrivacyPolicyResponse = () =>
  createHtmlResponse(
    '隐私政策',
    '我们只收集提供服务要用的信息：手机号用来登录，位置用来找附近的店，收货地址用来送货。',
    '照片和相机只在你扫码、上传图片时使用。你可以随时在手机设置里关掉这些权限。',
    '你的信息不会卖给别人。注销账号后，我们会在十五天内删除它们。',
  )

/** Redirects shared links and printed QR codes to the app. The browser keeps the part after "#", which is the page. */
const redirectToApp = () => new Response(null, { status: 302, headers: { location: '/' } })

/** Web pages on the API server. The app shows most of them in its built-in browser. */
export const webPageArea: Area = {
  byPath: {
    '/index/school/index': redirectToApp,
    '/index/school/index/': redirectToApp,
    '/index/index/tiaokuan': createPrivacyPolicyResponse,
    '/index/index/tiaokuanQt': createPrivacyPolicyResponse,
    '/index/side/': () => createHtmlResponse('我的账户', '这里是第二个平台上的账户页。'),
    '/admin/': () =>
      createHtmlResponse('充值', '买家用手机号登录，商家用商家账号登录，在“财务”里点“充值”，按提示转账。'),
    '/index/Index/doorpaylogin': () => createHtmlResponse('U 盾充值', '插上 U 盾，用商家账号登录，按提示转账。'),
    '/index/index/epidemicMap': () => createHtmlResponse('风险区域', '青禾县和周边区县目前没有中高风险区域。'),
    '/index/index/loanBank': () => createHtmlResponse('青禾县农商银行', '填好企业资料，审批结果会发短信告诉你。'),
    '/index/index/download': () => createHtmlResponse('下载 Lumaro', '在手机的应用商店里搜索“Lumaro”，点安装就好。'),
  },
}
