/*
 * Holds the grouped tiles of the farm service centre and the two ways to open them. A tile has a
 * link in `to`, a handler in `onClick`, or neither. The tiles carry no role themselves: a link is
 * checked against the user's role when it goes through `openFarmLinkIfAllowed`. The camera tile
 * has no link, since its page is only known once the merchant's status has been requested.
 */
import { $navTo } from '@/actions/navigate'
import { openRolePage, type RolePage } from '@/actions/openRolePage'
import { api } from '@/api'
import { canOpenFarmPage } from '@/areas/farm/roles'
import { monitoringTypes } from '@/areas/farm/video/requireCameraAccess'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import type { MerchantStatusRecord } from '@/records/merchant'
import { parseUrl } from '@/runtime'
import { isPage } from '@/runtime/pages'

/**
 * A monitoring type that has no entry here gives `undefined`, which `openCameraPage` turns into
 * the message "暂无权限".
 */
const cameraPages: Record<number, string> = {
  [monitoringTypes.fleet]: '/pages/buysellcattle/video/videolist',
  [monitoringTypes.farms]: '/pages/buysellcattle/video/breedingList',
}
/** Opens the page for the merchant's cameras. The page depends on what the cameras monitor. */
const openCameraPage = () =>
  openRolePage({
    // The request sits in a function, so it isn't sent when the tiles are defined.
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, data }) {
      // For a failed reply this gives neither a page nor a message, so that a failure isn't shown
      // as a missing permission.
      if (code !== 1) return undefined
      // The status can come as a number or as text, so "2" and 2 find the same page. If `data` is
      // null or an empty string, the result is NaN, which matches no page.
      const monitoringType = Number(data?.jiankong_status)
      const page = cameraPages[monitoringType]
      return page ? { to: page } : { message: '暂无权限' }
    },
  } satisfies RolePage<MerchantStatusRecord | null>)

/**
 * Built once when the module loads. It doesn't start with "/", unlike the page links, and two
 * consulting tiles share it.
 */
const customerService = `mpwx#${settings.miniProgramId}#pages/service/service`
const farmPages = '/pages/buysellcattle'

/** The tiles of the farm service centre, in groups. The first group has no title. */
export const serviceTileGroups: [groupTitle: string, tiles: MenuRow[]][] = [
  [
    '',
    [
      { title: '交易信息', icon: 'i-newspaper-duotone', to: `${farmPages}/alllist` },
      { title: '价格走势', icon: 'i-chart-line-up-duotone', to: `${farmPages}/todayprice` },
      { title: '系统设置', icon: 'i-gear-six-duotone', to: '/pages/xitong/setindex' },
    ],
  ],
  [
    '饲养',
    [
      { title: '添加存栏', icon: 'i-cow-duotone', to: `${farmPages}/addcunlan` },
      { title: '投料喂养', icon: 'i-bowl-food-duotone', to: `${farmPages}/feedrecords` },
      { title: '喂养记录', icon: 'i-calendar-check-duotone', to: `${farmPages}/touliaorecords` },
      { title: '草饲(待支付)', icon: 'i-hand-coins-duotone', to: `${farmPages}/siliaoorderlist` },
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
      { title: '交易市场', icon: 'i-storefront-duotone', to: `${farmPages}/jiaoyishichang/jiaoyishichang` },
      { title: '创建单据', icon: 'i-file-plus-duotone', to: `${farmPages}/settlement/index` },
      { title: '确认单据', icon: 'i-check-square-duotone', to: '/pages/my/check/procurement' },
      { title: '货物签收', icon: 'i-package-duotone', to: '/pages/doorDupplyChain/buyWood/zhizu/zjorder' },
    ],
  ],
  [
    '疾病和诊治',
    [
      { title: '病情申报', icon: 'i-first-aid-kit-duotone', to: `${farmPages}/merchantnicklist` },
      { title: '兽医未处理', icon: 'i-stethoscope-duotone', to: `${farmPages}/doctorcheck` },
      { title: '兽医已处理', icon: 'i-seal-check-duotone', to: `${farmPages}/doctordone` },
    ],
  ],
  [
    '养殖档案',
    [
      { title: '档案概况', icon: 'i-chart-pie-slice-duotone', to: `${farmPages}/baseinfo` },
      { title: '存栏信息', icon: 'i-barn-duotone', to: `${farmPages}/cunlanmes` },
      { title: '出栏信息', icon: 'i-sign-out-duotone', to: `${farmPages}/chulanmes` },
      { title: '未入栏', icon: 'i-hourglass-duotone', to: `${farmPages}/rulanmes` },
    ],
  ],
  [
    '发布信息',
    [
      { title: '交易信息', icon: 'i-handshake-duotone', to: `${farmPages}/cattel_order` },
      { title: '运输信息', icon: 'i-truck-duotone', to: `${farmPages}/transport` },
      { title: '今日成交价', icon: 'i-scales-duotone', to: `${farmPages}/addprice` },
    ],
  ],
  [
    '我的',
    [
      { title: '发布管理', icon: 'i-megaphone-duotone', to: `${farmPages}/check` },
      { title: '联动报警', icon: 'i-siren-duotone' },
      { title: '养殖视频', icon: 'i-video-camera-duotone', onClick: openCameraPage },
    ],
  ],
  [
    '咨询服务',
    [
      { title: '贷款咨询', icon: 'i-bank-duotone', to: `${farmPages}/daikuanapply` },
      { title: '政策咨询', icon: 'i-scroll-duotone', to: customerService },
      { title: '保险咨询', icon: 'i-shield-check-duotone', to: customerService },
    ],
  ],
]

/** Opens a tile's link, or shows an error message if users with this farm role may not open the page. */
export function openFarmLinkIfAllowed(link: string, role: string | undefined) {
  // The check needs the path without the query: "/pages/merchant/shop/shop?id=7286" is checked as
  // the shop page, whatever the ID.
  const { path } = parseUrl(link)
  // The role only matters if the path is a page of this app; other links skip the check. The early
  // return keeps a denied user on the current page.
  if (isPage(path) && !canOpenFarmPage(path, role)) return toast('暂无权限')
  // Passes on the whole link, because the page still needs its query.
  return $navTo(link)
}
