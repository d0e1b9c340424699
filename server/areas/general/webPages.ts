import type { Area } from '../../area.ts'

const page = (title: string, ...paragraphs: string[]) =>
  new Response(
    `<!doctype html><html lang="zh"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>body{margin:0;padding:20px;font:16px/1.7 sans-serif;color:#1f2329}h1{font-size:20px}</style>
<h1>${title}</h1>${paragraphs.map((text) => `<p>${text}</p>`).join('')}</html>`,
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  )

const terms = () =>
  page(
    '隐私政策',
    '我们只收集提供服务要用的信息：手机号用来登录，位置用来找附近的店，收货地址用来送货。',
    '照片和相机只在你扫码、上传图片时使用。你可以随时在手机设置里关掉这些权限。',
    '你的信息不会卖给别人。注销账号后，我们会在十五天内删除它们。',
  )

/** Shared links and printed codes lead to the app; which page is meant stands behind the "#", which browsers keep. */
const app = () => new Response(null, { status: 302, headers: { location: '/' } })

/** Pages of the API server that the app shows inside itself. */
export const webPages: Area = {
  byPath: {
    '/index/school/index': app,
    '/index/school/index/': app,
    '/index/index/tiaokuan': terms,
    '/index/index/tiaokuanQt': terms,
    '/index/side/': () => page('我的账户', '这里是第二个平台上的账户页。'),
    '/admin/': () => page('充值', '买家用手机号登录，商家用商家账号登录，在“财务”里点“充值”，按提示转账。'),
    '/index/Index/doorpaylogin': () => page('U 盾充值', '插上 U 盾，用商家账号登录，按提示转账。'),
    '/index/index/epidemicMap': () => page('风险区域', '青禾县和周边区县目前没有中高风险区域。'),
    '/index/index/loanBank': () => page('青禾县农商银行', '填好企业资料，审批结果会发短信告诉你。'),
    '/index/index/download': () => page('下载 Lumaro', '在手机的应用商店里搜索“Lumaro”，点安装就好。'),
  },
}
