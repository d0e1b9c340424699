import { renderSVG } from 'uqr'
import { drawing, lineIcon } from './drawings.ts'
import { emoji } from './emoji.ts'
import { mapTile } from './map.ts'
import { banner, display, face, flyer, hero, line, pic, poster, stamp, tile, tints, type Tint } from './paths.ts'

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${content}</svg>`

const ground = (tint: Tint) =>
  `<radialGradient id="ground" cx=".35" cy=".22" r="1"><stop offset="0" stop-color="#fff"/><stop offset="1" stop-color="${tints[tint]}"/></radialGradient>`
const shadow =
  '<radialGradient id="shadow"><stop offset="0" stop-opacity=".2"/><stop offset="1" stop-opacity="0"/></radialGradient>'

/** Accents of the app's areas, for the icons on tiles; the others are dark shades of the same kind. */
const inks: Record<Tint, string> = {
  red: '#d13319',
  amber: '#96580f',
  green: '#2f7d3b',
  blue: '#2f62c4',
  teal: '#0a7a7c',
  violet: '#6b50c4',
  pink: '#b8336a',
  sand: '#7a5a2e',
}

const escape = (text: string) =>
  text.replace(/[<>&"]/g, (sign) => ({ '<': '&lt;', '>': '&gt;', '&': '&amp;', '"': '&quot;' })[sign]!)

const isTint = (name: string | undefined): name is Tint => Object.hasOwn(tints, name ?? '')

/** A broken address names no picture. */
function decoded(part: string) {
  try {
    return decodeURIComponent(part)
  } catch {
    return ''
  }
}

/** Pictures that the app names itself. */
const fixed: Record<string, string> = {
  '/default_img.png': face('bust-in-silhouette', 'sand'),
  '/585732279f9c2a218a9ceb06aca7949f.png': pic('bust-in-silhouette', 'amber'),
  '/e9c8024000375aea0c754b28592ae6a4.png': pic('office-building', 'blue'),
  '/4063a1bbc89c57097ee695f604e62821.jpg': pic('ticket', 'red'),
  '/static/image/mrhederimgf.png': pic('convenience-store', 'blue'),
  '/3bf8276734201f5b310acf4164f97dc5.jpg': '/sign/coin.blue',
  '/static/image/mrdpimg.png': pic('convenience-store', 'sand'),
  '/static/image/dianpu_detail.png': pic('convenience-store', 'red'),
  '/static/appmerchant/images/tishi.png': poster('充值步骤', '登录，填金额，转账', 'laptop', 'blue'),
  '/static/image/my/wallet/ad.png': banner('零钱放这里', '充值提现都方便', 'purse.coin', 'amber'),
  '/0de294779a928b4856c2b2f9edc8b597.png': pic('sheaf-of-rice', 'green'),
  '/e824c5641a5ea0539d410754dd2957c6.jpg': pic('door', 'amber'),
  '/acb927bd218456011068d6eb29034a86.jpg': pic('waving-hand', 'amber'),
  '/static/image/merchant/necessities/nongCommerce.jpg': display('basket.hut.jar', 'green'),
  '/static/image/merchant/necessities/nongCommerce2.jpg': display('honey-pot.package.jar', 'amber'),
  '/static/image/merchant/necessities/miaoSha.png': '/back/alarm-clock.red',
  '/static/image/merchant/necessities/2.png': poster('精品好货', '有人去看过', 'basket', 'green'),
  '/static/image/merchant/necessities/3.jpg': poster('团购', '人齐就便宜', 'grapes', 'violet'),
  '/static/image/merchant/necessities/2.jpg': poster('分销有利', '分享有钱赚', 'coin', 'amber'),
  '/static/image/my/integralMall/bg.png': '/back/coin.amber',
  '/static/image/login/loginback.png': '/back/house-with-garden.red',
  '/static/image/login/loginbgqt.png': hero('', '', 'sheaf-of-rice.tractor', 'green'),
  '/static/image/login/QtLogo.png': pic('seedling', 'green'),
  '/static/image/icon/t-ad.png': banner('邻里一起省', '卖得越多，返得越多', 'trophy.shopping-bags', 'amber'),
  '/static/image/PlaceSuccessfully.png': poster('下单成功', '附近的店会来接单', 'bellhop-bell', 'amber'),
  '/static/image/icon/list_i.png': pic('motor-scooter', 'red'),
  '/static/image/icon/p11.png': pic('motor-scooter', 'amber'),
  '/static/image/icon/p22.png': pic('alarm-clock', 'blue'),
  '/static/image/icon/p33.png': pic('shopping-bags', 'green'),
  // Recruiting service providers and dealers.
  ...Object.fromEntries(
    (
      [
        ['1.jpg', '做镇上的服务商', '带着邻居的店，一起上平台', 'handshake.convenience-store', 'red'],
        ['2.jpg', '开店的事，您来帮', '教他们收款、接单、打小票', 'mobile-phone.receipt', 'amber'],
        ['3.jpg', '月月有佣金', '店里卖得多，您拿得多', 'coin.chart-increasing', 'green'],
        ['10.jpg', '三步就加入', '申请、审核、领推广码', 'clipboard.check-mark-button', 'blue'],
        ['22.jpg', '家居经销商月结', '先拿货，月底再结账', 'couch-and-lamp.door', 'sand'],
        ['l1.png', '收款码', '一张码，什么都能扫', 'mobile-phone.coin', 'teal'],
        ['l2.png', '云打印机', '来单自己出小票', 'printer.receipt', 'violet'],
        ['l3.png', '云喇叭', '到账听得见', 'loudspeaker.coin', 'pink'],
        ['l4.png', '会员卡', '老客人记得住', 'credit-card.wrapped-gift', 'amber'],
        ['l5.png', '优惠券', '节前热闹一把', 'ticket.party-popper', 'red'],
        ['l6.png', '骑手配送', '半小时送到家', 'motor-scooter.package', 'green'],
      ] as const
    ).map(([name, title, text, drawings, tint]) => [
      `/static/image/merchant/cooperation/${name}`,
      flyer(title, text, drawings, tint),
    ]),
  ),
  '/static/image/merchant/cooperation/cooperation.jpg': banner(
    '合作伙伴月结',
    '先服务，月底一起算',
    'handshake.coin',
    'blue',
  ),
  '/3c7ef065ba8f816f09a725d50cc15b80.jpg': '/scroll/handshake.convenience-store.coin.violet',
  // Faces of cards and vouchers, and what is stamped on them.
  '/6d893d121a7f0a62112f24e2c3455899.png': banner('提货券', '到店出示，抵现金', 'wrapped-gift.ticket', 'red'),
  '/3e6195924cc2c58da688a28534ece1fb.png': banner('臻享卡', '存多少，用多少', 'gem-stone.credit-card', 'violet'),
  '/738baa7d4070524830aaed646b8c3671.png': banner(
    'Rivell卡',
    '一张卡，换一样好东西',
    'package.heart-with-ribbon',
    'green',
  ),
  '/87563e07a488b5c081bbe87c550808c7.png': banner(
    '团团券',
    '团长发的，惠选里用',
    'busts-in-silhouette.ticket',
    'amber',
  ),
  '/6d1fab72a54c798ad33474fb2f5aba1d.png': pic('wrapped-gift', 'red'),
  '/c6dab0ce4eca90cd33fb2c5e1edb3886.png': pic('wrapped-gift', 'amber'),
  '/static/image/getcoupon/dar.png': pic('ticket', 'red'),
  '/static/image/getcoupon/da.png': pic('ticket', 'sand'),
  '/static/image/getcoupon/tyq1.png': pic('ticket', 'sand'),
  '/static/image/userModule/coupon/shiyon.png': stamp('已使用', 'green'),
  '/5bcd00db389a5f9080cc88f7b5e48908.png': stamp('已结束', 'red'),
  '/static/image/userModule/coupon/guoqi.png': stamp('已过期', 'red'),
  '/3e65c461791f0d659a4438811f7d0e9f.png': pic('party-popper', 'amber'),
  '/static/image/my/procurement/procurement.jpg': poster('采购节', '商户进货，平台补一成', 'package', 'blue'),
  '/static/image/my/procurement/procurement_foot.jpg': banner(
    '有事问客服',
    '早八点到晚八点',
    'telephone-receiver',
    'blue',
  ),
  '/static/image/my/procurement/intro.jpg': poster('采购券', '点一下就能领', 'ticket', 'red'),
  '/static/image/getcoupon/subscribe.png': banner('餐饮消费券', '先预约，再开奖', 'ticket.steaming-bowl', 'red'),
  '/static/image/getcoupon/lottery.png': banner('开奖啦', '一天一次，看看手气', 'party-popper.ticket', 'red'),
  '/static/image/getcoupon/zhuanpan.jpg': '/back/ticket.amber',
  '/static/image/getcoupon/thanks.png': pic('four-leaf-clover', 'green'),
  '/static/image/getcoupon/offset.png': pic('ticket', 'red'),
  '/static/image/getcoupon/envelope.png': pic('red-envelope', 'red'),
  '/6ecb8ec938780540e57bf08f283aa793.jpg': poster('送一份心意', '知道手机号，就能送到', 'wrapped-gift', 'red'),
  '/static/image/userModule/gift/giftGiving.jpg': banner(
    '送一份心意',
    '收的人能在商城里用',
    'wrapped-gift.love-letter',
    'red',
  ),
  '/static/image/userModule/gift/acceptGift.jpg': banner(
    '有人惦记你',
    '收下就进了卡包',
    'love-letter.wrapped-gift',
    'amber',
  ),
  '/static/image/userModule/gift/card.png': '/letter/red-envelope.red',
  '/static/image/userModule/gift/share.png': '/letter/wrapped-gift.red',
  '/static/image/userModule/gift/quan.png': pic('ticket', 'red'),
  '/static/image/userModule/gift/prize.png': pic('wrapped-gift', 'red'),
  '/static/image/userModule/gift/nothing.png': pic('four-leaf-clover', 'green'),
  '/static/image/userModule/coupon/active1.png': banner('全县消费券', '人在重庆就能约', 'ticket.party-popper', 'red'),
  '/static/image/userModule/coupon/active2.png': banner('本期预约', '每人一次，约上等开奖', 'calendar.ticket', 'amber'),
  '/static/image/userModule/coupon/active3.png': banner('怎么用', '到店扫码，付款时抵扣', 'mobile-phone.coin', 'green'),
  '/static/image/userModule/coupon/propaganda1.png': hero('消费券来了', '吃饭买菜都能抵', 'ticket.party-popper', 'red'),
  '/static/image/userModule/coupon/propaganda2.png': banner('先预约', '四月底前登记', 'calendar.ticket', 'amber'),
  '/static/image/userModule/coupon/propaganda3.png': banner(
    '再开奖',
    '每天六点到二十二点',
    'wrapped-gift.ticket',
    'pink',
  ),
  '/static/image/userModule/coupon/propaganda4.png': banner('到店用', '付款时自动抵扣', 'steaming-bowl.coin', 'green'),
  '/static/image/userModule/coupon/propaganda5.png': banner(
    '活动细则',
    '每人一期一次，不兑现',
    'scroll.ticket',
    'sand',
  ),
  '/124f72ff5e39d8e46262839f4835b295.jpg': '/back/ticket.red',
  '/8a0739419f043821a9504a9b677f3b86.png': pic('wrapped-gift', 'red'),
  '/static/image/specialty/head.png': banner(
    '贵州特产',
    '山里来的，现做现寄',
    'hot-pepper.teacup-without-handle',
    'green',
  ),
  '/static/image/merchant/members/card.jpg': banner('', '', 'wrapped-gift.credit-card', 'pink'),
  '/static/image/merchant/members/jfcj.png': '/back/wrapped-gift.pink',
  '/static/image/merchant/members/circle.png': '/pic/yellow-circle',
  '/static/image/groupBuying/poster.png': poster('放心牛肉', '扫码报名', 'cow', 'red'),
  '/static/image/groupBuying/letter.png': banner('', '', 'cow.seedling', 'green'),
  '/static/image/groupBuying/head1.png': banner('组织团购放心牛肉', '单位一起订，一起送', 'cut-of-meat.cow', 'red'),
  '/static/image/groupBuying/head2.png': banner(
    '年单家庭用户',
    '一次订好，一年慢慢拿',
    'house-with-garden.cow',
    'amber',
  ),
  ...Object.fromEntries(
    (
      [
        ['组织团购', '放心牛肉送到单位', 'cut-of-meat.cow', 'red', 'buildings'],
        ['家庭年单', '家庭用户年单优惠', 'house-with-garden.cow', 'amber', 'house'],
        ['品鉴会', '请我们到单位办一场', 'shallow-pan-of-food.cow', 'green', 'users-three'],
        ['品鉴官', '消费者也能来当', 'face-savoring-food.cow', 'violet', 'medal'],
      ] as const
    ).flatMap(([title, text, drawings, tint, icon], at) => [
      [`/static/image/groupBuying/banner${at + 1}.png`, banner(title, text, drawings, tint)],
      [`/static/image/groupBuying/icon${at + 1}.png`, tile(`${icon}-duotone`, tint)],
      [`/static/image/groupBuying/over${at + 1}.png`, line('arrow-circle-right-duotone', tint)],
    ]),
  ),
  // The mask of scratch cards.
  '/static/image/userModule/community/gj.png': banner('刮一刮', '看看手气', 'sparkles', 'sand'),
  ...Object.fromEntries(
    [
      'farmer',
      'cook',
      'mechanic',
      'teacher',
      'artist',
      'judge',
      'singer',
      'student',
      'scientist',
      'pilot',
      'astronaut',
    ].map((person, at) => [`/static/img/im/face/face_${at + 1}.jpg`, face(`${person}-light`, 'amber')]),
  ),
}

/** Draws what a stored path names; nothing when there is no such drawing or ground. */
export function draw(path: string): string | undefined {
  if (path.startsWith('/qr/')) return renderSVG(decoded(path.slice('/qr/'.length, -'.svg'.length)), { border: 1 })
  if (path.startsWith('/emoji/')) return cutOut(emoji[path.slice('/emoji/'.length).replace('.png', '')] ?? '')
  const [, kind, ...rest] = (fixed[path] ?? path)
    .replace(/\.svg$/, '')
    .split('/')
    .map(decoded)
  const names = (rest.pop() ?? '').split('.')
  const tint = names.length > 1 ? names.pop() : undefined
  if (kind === 'pic' && !tint) return cutOut(names[0]!)
  if (kind === 'map') return mapTile(Number(rest[0]), Number(rest[1]), Number(names[0]))
  if (kind === 'line') return lineOf(names[0]!, isTint(tint) ? inks[tint] : '#fff')
  if (!isTint(tint)) return undefined
  if (kind === 'pic') return picture(names[0]!, tint)
  if (kind === 'face') return portrait(names[0]!, tint)
  if (kind === 'tile') return tileOf(names[0]!, tint)
  if (kind === 'back') return backOf(names[0]!, tint)
  if (kind === 'letter') return letterOf(names[0]!, tint)
  if (kind === 'sign') return signOf(names[0]!, tint)
  if (kind === 'scroll') return scrollOf(names, tint)
  if (kind === 'stamp') return stampOf(names[0]!, tint)
  if (kind && isScene(kind)) return sceneOf(scenes[kind], names, tint, rest[0] ?? '', rest[1] ?? '')
  return undefined
}

function cutOut(name: string) {
  const body = drawing(name)
  return body && svg(32, 32, body)
}

function picture(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      64,
      64,
      `<defs>${ground(tint)}${shadow}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/>
<ellipse cx="32" cy="52.5" rx="19" ry="4" fill="url(#shadow)"/><g transform="translate(12.5 12.5) scale(1.22)">${body}</g>`,
    )
  )
}

function portrait(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      64,
      64,
      `<defs>${ground(tint)}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/><g transform="translate(6 9) scale(1.63)">${body}</g>`,
    )
  )
}

function tileOf(name: string, tint: Tint) {
  const body = lineIcon(name)
  return (
    body &&
    svg(
      64,
      64,
      `<linearGradient id="ground" x2=".5" y2=".9"><stop offset="0" stop-color="${tints[tint]}" stop-opacity=".45"/><stop offset="1" stop-color="${tints[tint]}"/></linearGradient>
<rect width="64" height="64" rx="20" fill="url(#ground)"/><g transform="translate(13 13) scale(.148)" color="${inks[tint]}">${body}</g>`,
    )
  )
}

/** Lies behind a whole page, whose own things begin below the drawing. */
function backOf(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      812,
      `<linearGradient id="ground" x2="0" y2="1"><stop offset="0" stop-color="${tints[tint]}"/><stop offset=".3" stop-color="#f8f8f8"/></linearGradient>
<path fill="url(#ground)" d="M0 0h375v812H0z"/><g transform="translate(252 52) scale(3.25)">${body}</g>`,
    )
  )
}

/** Dark paper for light words, with the drawing at its foot. */
function letterOf(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      558,
      `<path fill="${inks[tint]}" d="M0 0h375v558H0z"/><rect x="10" y="10" width="355" height="538" rx="12" fill="none" stroke="#f0dbae" opacity=".6"/><g transform="translate(131.5 420) scale(3.5)">${body}</g>`,
    )
  )
}

/** Stands on a shop's counter, with white paper for a name and a code. */
function signOf(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      550,
      `<path fill="${inks[tint]}" d="M0 0h375v550H0z"/><rect x="20" y="68" width="335" height="340" rx="20" fill="#fff"/><g transform="translate(157.5 440) scale(1.9)">${body}</g>`,
    )
  )
}

/** Long dark paper with a card for each of three drawings; below them is room for a code and white words. */
function scrollOf(names: string[], tint: Tint) {
  const bodies = names.map(drawing)
  if (bodies.includes(undefined)) return undefined
  const cards = bodies.map(
    (body, at) =>
      `<g transform="translate(30 ${60 + at * 400})"><rect width="315" height="360" rx="24" fill="${tints[tint]}"/><g transform="translate(61.5 84) scale(6)">${body}</g></g>`,
  )
  return svg(375, 1615, `<path fill="${inks[tint]}" d="M0 0h375v1615H0z"/>${cards.join('')}`)
}

function stampOf(words: string, tint: Tint) {
  return svg(
    64,
    64,
    `<g transform="rotate(-18 32 32)" fill="none" stroke="${inks[tint]}" opacity=".75"><circle cx="32" cy="32" r="28" stroke-width="2"/><circle cx="32" cy="32" r="24" stroke-width=".8"/>
<text x="32" y="37" font-size="13" font-weight="600" text-anchor="middle" fill="${inks[tint]}" stroke="none" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${escape(words)}</text></g>`,
  )
}

function lineOf(name: string, ink: string) {
  const body = lineIcon(name)
  return body && svg(256, 256, `<g color="${ink}">${body}</g>`)
}

interface Scene {
  size: [width: number, height: number]
  /** Left edge of the words, then base line and size of each. */
  x: number
  title: [y: number, size: number]
  text: [y: number, size: number]
  /** Left, top and size of the drawings, the front one first. */
  places: [x: number, y: number, size: number][]
}

const scenes = {
  banner: {
    size: [702, 234],
    x: 36,
    title: [82, 44],
    text: [128, 26],
    places: [
      [498, 40, 168],
      [394, 26, 172],
    ],
  },
  hero: {
    size: [750, 450],
    x: 48,
    title: [218, 60],
    text: [274, 28],
    places: [
      [524, 146, 196],
      [404, 122, 200],
    ],
  },
  start: {
    size: [596, 572],
    x: 48,
    title: [104, 64],
    text: [160, 30],
    places: [
      [250, 230, 280],
      [70, 210, 260],
    ],
  },
  display: {
    size: [702, 234],
    x: 0,
    title: [0, 0],
    text: [0, 0],
    places: [
      [267, 34, 168],
      [72, 52, 148],
      [482, 52, 148],
    ],
  },
  flyer: {
    size: [690, 1129],
    x: 56,
    title: [248, 72],
    text: [320, 36],
    places: [
      [230, 560, 400],
      [70, 420, 300],
    ],
  },
  poster: { size: [343, 460], x: 28, title: [74, 44], text: [118, 26], places: [[64, 172, 236]] },
} satisfies Record<string, Scene>
const isScene = (kind: string): kind is keyof typeof scenes => Object.hasOwn(scenes, kind)

/** Words on warm paper in the colour of the tint, with light where the drawings stand. */
function sceneOf(scene: Scene, names: string[], tint: Tint, title: string, text: string) {
  const bodies = names.map(drawing)
  if (!bodies.length || bodies.includes(undefined)) return undefined
  const things = scene.places
    .map(
      ([x, y, size], index) =>
        `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${bodies[index] ?? ''}</svg>`,
    )
    .reverse()
  const line = ([y, size]: [number, number], weight: number, words: string) =>
    `<text x="${scene.x}" y="${y}" font-size="${size}" font-weight="${weight}">${escape(words)}</text>`
  return svg(
    ...scene.size,
    `<defs><linearGradient id="back" x2="1" y2=".3"><stop offset="0" stop-color="${tints[tint]}"/><stop offset="1" stop-color="#ffe9c2"/></linearGradient>
<radialGradient id="light" cx=".78" cy=".6" r=".42"><stop offset="0" stop-color="#fff6df"/><stop offset="1" stop-color="#fff6df" stop-opacity="0"/></radialGradient></defs>
<rect width="100%" height="100%" fill="url(#back)"/><rect width="100%" height="100%" fill="${inks[tint]}" opacity=".07"/><rect width="100%" height="100%" fill="url(#light)"/>
${things.join('')}
<g style="fill:color-mix(in srgb,${inks[tint]} 60%,#2a0f08)" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${line(scene.title, 600, title)}${line(scene.text, 400, text)}</g>`,
  )
}
