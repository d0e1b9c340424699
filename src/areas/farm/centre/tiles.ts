/*
 * Defines what the service centre shows and decides what happens when something is opened.
 * `openTile` takes a tile's link and the user's role, and either navigates or shows "暂无权限". The
 * video tile takes another path: it has a handler that asks for the merchant's status and picks
 * the page from the reply, without looking at the farm role.
 */
import { openRolePage, type RolePage } from '@/actions/openRolePage'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { isFor } from '@/areas/farm/roles'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import type { MerchantStatusRecord } from '@/records/merchant'
import { parseUrl } from '@/runtime'
import { isPage } from '@/runtime/pages'

/** What of a farm is watched by cameras, and where its pictures are. */
const videos: Record<number, string> = {
  2: '/pages/buysellcattle/video/videolist',
  3: '/pages/buysellcattle/video/breedingList',
}
/**
 * Asks for the status on each call, so the choice of page follows the current reply and not an
 * earlier one.
 */
const watchVideos = () =>
  openRolePage({
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, data }) {
      // Stops before the lookup if the request didn't succeed, because `data` says nothing about
      // the cameras then.
      if (code !== 1) return undefined
      // `Number` makes "3" and 3 equal, and both lead to the breeding list. A missing status
      // becomes NaN and finds nothing, as does 0.
      const to = videos[Number(data?.jiankong_status)]
      // A status without a page is answered with a message, so the user isn't sent to an undefined
      // address.
      return to ? { to } : { message: '暂无权限' }
    },
  } satisfies RolePage<MerchantStatusRecord | null>)

/**
 * The mini program's ID is read from the settings when this module is loaded, not when a tile is
 * tapped.
 */
const service = `mpwx#${settings.miniProgramId}#pages/service/service`
/**
 * Common start of the farm's page links. It begins with "/", which the tests use to tell page
 * links from others.
 */
const farm = '/pages/buysellcattle'

/** All that the service centre offers, in its groups. The first has no heading. */
export const tiles: [group: string, rows: MenuRow[]][] = [
  [
    '',
    [
      { title: '交易信息', icon: 'i-newspaper-duotone', to: `${farm}/alllist` },
      { title: '价格走势', icon: 'i-chart-line-up-duotone', to: `${farm}/todayprice` },
      { title: '系统设置', icon: 'i-gear-six-duotone', to: '/pages/xitong/setindex' },
    ],
  ],
  [
    '饲养',
    [
      { title: '添加存栏', icon: 'i-cow-duotone', to: `${farm}/addcunlan` },
      { title: '投料喂养', icon: 'i-bowl-food-duotone', to: `${farm}/feedrecords` },
      { title: '喂养记录', icon: 'i-calendar-check-duotone', to: `${farm}/touliaorecords` },
      { title: '草饲(待支付)', icon: 'i-hand-coins-duotone', to: `${farm}/siliaoorderlist` },
    ],
  ],
  [
    '采购',
    [
      { title: '饲料', icon: 'i-grains-duotone', to: '/pages/yumishop/yumishop' },
      { title: '耳标芯片', icon: 'i-tag-duotone', to: '/pages/merchant/shop/shop?id=7286' },
    ],
  ],
  [
    '交易和物流',
    [
      { title: '交易市场', icon: 'i-storefront-duotone', to: `${farm}/jiaoyishichang/jiaoyishichang` },
      { title: '创建单据', icon: 'i-file-plus-duotone', to: `${farm}/settlement/index` },
      { title: '确认单据', icon: 'i-check-square-duotone', to: '/pages/my/check/procurement' },
      { title: '货物签收', icon: 'i-package-duotone', to: '/pages/doorDupplyChain/buyWood/zhizu/zjorder' },
    ],
  ],
  [
    '疾病和诊治',
    [
      { title: '病情申报', icon: 'i-first-aid-kit-duotone', to: `${farm}/merchantnicklist` },
      { title: '兽医未处理', icon: 'i-stethoscope-duotone', to: `${farm}/doctorcheck` },
      { title: '兽医已处理', icon: 'i-seal-check-duotone', to: `${farm}/doctordone` },
    ],
  ],
  [
    '养殖档案',
    [
      { title: '档案概况', icon: 'i-chart-pie-slice-duotone', to: `${farm}/baseinfo` },
      { title: '存栏信息', icon: 'i-barn-duotone', to: `${farm}/cunlanmes` },
      { title: '出栏信息', icon: 'i-sign-out-duotone', to: `${farm}/chulanmes` },
      { title: '未入栏', icon: 'i-hourglass-duotone', to: `${farm}/rulanmes` },
    ],
  ],
  [
    '发布信息',
    [
      { title: '交易信息', icon: 'i-handshake-duotone', to: `${farm}/cattel_order` },
      { title: '运输信息', icon: 'i-truck-duotone', to: `${farm}/transport` },
      { title: '今日成交价', icon: 'i-scales-duotone', to: `${farm}/addprice` },
    ],
  ],
  [
    '我的',
    [
      { title: '发布管理', icon: 'i-megaphone-duotone', to: `${farm}/check` },
      { title: '联动报警', icon: 'i-siren-duotone' },
      { title: '养殖视频', icon: 'i-video-camera-duotone', onClick: watchVideos },
    ],
  ],
  [
    '咨询服务',
    [
      { title: '贷款咨询', icon: 'i-bank-duotone', to: `${farm}/daikuanapply` },
      { title: '政策咨询', icon: 'i-scroll-duotone', to: service },
      { title: '保险咨询', icon: 'i-shield-check-duotone', to: service },
    ],
  ],
]

/** Opens what a tile leads to, if that is for this role. */
export function openTile(to: string, role: string | undefined) {
  // Only the path identifies a page, so a query such as "?id=7286" must not take part in the role
  // check.
  const { path } = parseUrl(to)
  // Both conditions are needed: a link that is no page of the app has no role to check and goes
  // straight on. For a refused page, returning here prevents the navigation below.
  if (isPage(path) && !isFor(path, role)) return toast('暂无权限')
  // Uses the original link instead of `path`, which would lose the query.
  return $navTo(to)
}
