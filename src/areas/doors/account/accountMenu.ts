import { $showImg } from '@/actions/images'
import { maskCard } from '@/common/masks'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { previewPictures } from '@/platform/preview'
import { pageUrl } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { store } from '@/store'
import { withSupplier, type Supplier } from '../suppliers'

/**
 * Whose centre it is: a dealer's at one supplier, a trading company's for all of them, or that of somebody who buys from
 * the factory itself.
 */
export type DoorAccountType = 'dealer' | 'trader' | 'factory'

/** What somebody is besides a buyer, and for which shop. */
export interface SupplierRoles {
  salesman?: Numeric
  driver?: boolean
  manager?: Numeric
}

type Section = [title: string, rows: MenuRow[]]

const signedIn = (
  title: string,
  icon: string,
  path: PagePath,
  query?: Record<string, Numeric | undefined>,
): MenuRow => ({ title, icon, to: pageUrl(path, query), requiresLogin: true })

/** The states of orders one looks for most; the numbers are tabs of the list. */
export function getOrderTiles(of: DoorAccountType, supplier: Supplier, type: unknown): MenuRow[] {
  const tab = (title: string, icon: string, current: number): MenuRow => ({
    title,
    icon,
    to: pageUrl('pages/doorDupplyChain/buyWood/orderList', { current, ...withSupplier(supplier) }),
  })
  const picture = (title: string, icon: string, name: string): MenuRow => ({
    title,
    icon,
    onClick: () => previewPictures([$showImg(`/static/image/merchant/doorDupplyChain/${name}.png`)]),
  })
  const arriving = tab('待收货', 'i-truck-duotone', 5)
  const owed = tab(of === 'factory' ? '待付款' : '待付尾款', 'i-hand-coins-duotone', 4)
  return [
    tab('待付订金', 'i-coins-duotone', 2),
    // What is made to order is paid for before it is sent.
    ...(isSameNumber(type as Numeric, 2) ? [owed, arriving] : [arriving, owed]),
    ...(of === 'factory'
      ? [tab('待评价', 'i-chat-circle-text-duotone', 6)]
      : [picture('备货查询', 'i-package-duotone', 'beihuo'), picture('物流查询', 'i-map-trifold-duotone', 'wuliu')]),
  ]
}

const figures: [title: string, icon: string, type: number][] = [
  ['已付订金', 'i-coins', 1],
  ['已付运费', 'i-truck', 2],
  ['未付运费', 'i-path', 3],
  ['未付尾款', 'i-hand-coins', 4],
  ['已付尾款', 'i-check-circle', 5],
]
/** The statistics call the brand by another name than other pages do. */
const statistics = (of: DoorAccountType, { brand, shop }: Supplier): Section => [
  '账务统计',
  figures
    .filter(([, , type]) => of === 'factory' || ![2, 3].includes(type))
    .map(([title, icon, type]) =>
      signedIn(title, icon, 'pages/doorDupplyChain/my/statistical', {
        type,
        merchant_message_id: brand,
        shangjia: shop,
      }),
    ),
]

function factorySections(supplier: Supplier): Section[] {
  const { balance, cash_card_no } = store.userInfo
  return [
    [
      '资金管理',
      [
        {
          ...signedIn('余额', 'i-wallet', 'pages/appmerchant/index/bankCard/index-wallet', { isMerchants: 2 }),
          value: `${balance || '0'}元`,
        },
        {
          ...signedIn('银行卡', 'i-credit-card', 'pages/my/bank/addbank'),
          value: maskCard(cash_card_no) || '绑定银行卡',
        },
      ],
    ],
    statistics('factory', supplier),
    [
      '合同管理',
      [
        { title: '待签合同', icon: 'i-file-dashed' },
        { title: '已签合同', icon: 'i-file-text' },
      ],
    ],
  ]
}

/** Everything below the orders, under its headings. */
export function getAccountSections(of: DoorAccountType, supplier: Supplier, roles: SupplierRoles): Section[] {
  if (of === 'factory') return factorySections(supplier)
  const { brand } = supplier
  const { balance, supervise_balance } = store.userInfo
  const trader = of === 'trader'
  const contracts = (type: 1 | 2) => ({ merchant_message_id: brand, type })
  const sections: Section[] = [
    ['工厂代下订单', trader ? [signedIn('签收', 'i-signature', 'pages/doorDupplyChain/buyWood/zhizu/zjorder')] : []],
    [
      '资金管理',
      [
        ...(store.merchantInfo.id ? [signedIn('融资', 'i-bank', 'pages/doorDupplyChain/buyWood/loan')] : []),
        ...(trader ? [signedIn('u盾充值', 'i-usb', 'pages/appmerchant/index/bankCard/recharge')] : []),
        signedIn('家居产品分期付款', 'i-calendar-check', 'pages/doorDupplyChain/buyWood/fenqi'),
        {
          ...signedIn('采购资金余额', 'i-wallet', 'pages/doorDupplyChain/buyWood/index-wallet'),
          value: `${balance || '0'}元`,
        },
        { title: '金融监管余额', icon: 'i-vault', value: `${supervise_balance || '0'}元` },
      ],
    ],
    statistics(of, supplier),
    [
      '维修服务',
      trader ? [signedIn('维修订单', 'i-wrench', 'pages/doorDupplyChain/require/userrequireview/userrequireview')] : [],
    ],
    [
      '合同管理',
      [
        signedIn('待签合同', 'i-file-dashed', 'pages/doorDupplyChain/buyWood/contractList', contracts(2)),
        signedIn('已签合同', 'i-file-text', 'pages/doorDupplyChain/buyWood/contractList', contracts(1)),
        signedIn('开票信息', 'i-invoice', 'pages/doorDupplyChain/buyWood/invoice', { merchant_id: brand }),
      ],
    ],
    [
      '管理人员入口',
      [
        ...(roles.salesman !== undefined && !trader
          ? [
              signedIn('销售员代消费者下单', 'i-handshake', 'pages/doorDupplyChain/agentSell/storecopy', {
                merchantId: roles.salesman,
              }),
            ]
          : []),
        ...(roles.driver
          ? [signedIn('运输司机', 'i-truck', 'pages/doorDupplyChain/buyWood/chStaffList', { merchantId: brand })]
          : []),
        ...(roles.manager !== undefined
          ? [
              signedIn('管理人员', 'i-user-gear', 'pages/doorDupplyChain/sellWood/my', {
                merchantId: roles.manager,
              }),
            ]
          : []),
      ],
    ],
  ]
  return sections.filter(([, rows]) => rows.length)
}
