import { $showImg } from '@/actions/images'
import { maskCard } from '@/common/masks'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { previewPictures } from '@/platform/preview'
import { pageUrl } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { store } from '@/store'
import { toSupplierQuery, type Supplier } from '../suppliers'

/**
 * Type of account: a dealer who buys from one supplier (`dealer`), a trading company that buys from all
 * suppliers (`trader`), or a dealer who buys directly from the door factory (`factory`).
 */
export type DoorAccountType = 'dealer' | 'trader' | 'factory'

/** The user's jobs at door suppliers. */
export interface SupplierRoles {
  /** Id of the shop that the user works for as a salesman. Undefined if the user isn't a salesman. */
  salesmanShopId?: Numeric
  isDriver?: boolean
  /** Id of the shop that the user manages. Undefined if the user isn't a manager. */
  managedShopId?: Numeric
}

type MenuSection = [title: string, rows: MenuRow[]]

/** Creates a menu row that opens a page. Guests are asked to log in first. */
const createMenuRowRequiringLogin = (
  title: string,
  icon: string,
  path: PagePath,
  query?: Record<string, Numeric | undefined>,
): MenuRow => ({ title, icon, to: pageUrl(path, query), requiresLogin: true })

/** Returns the tiles above the account page's menu. Most tiles open a tab of the order list. */
export function getAccountPageTiles(
  accountType: DoorAccountType,
  supplier: Supplier,
  supplierType: Numeric | undefined,
): MenuRow[] {
  const createTabTile = (title: string, icon: string, tabIndex: number): MenuRow => ({
    title,
    icon,
    to: pageUrl('pages/doorDupplyChain/buyWood/orderList', { current: tabIndex, ...toSupplierQuery(supplier) }),
  })
  const createPictureTile = (title: string, icon: string, fileName: string): MenuRow => ({
    title,
    icon,
    onClick: () => previewPictures([$showImg(`/static/image/merchant/doorDupplyChain/${fileName}.png`)]),
  })

  const isFactory = accountType === 'factory'
  const deliveryTile = createTabTile('待收货', 'i-truck-duotone', 5)
  const finalPaymentTile = createTabTile(isFactory ? '待付款' : '待付尾款', 'i-hand-coins-duotone', 4)
  // Buyers have to pay for made-to-order doors before shipping, so show the payment tile first.
  const isMadeToOrder = isSameNumber(supplierType, 2)
  return [
    createTabTile('待付订金', 'i-coins-duotone', 2),
    ...(isMadeToOrder ? [finalPaymentTile, deliveryTile] : [deliveryTile, finalPaymentTile]),
    ...(isFactory
      ? [createTabTile('待评价', 'i-chat-circle-text-duotone', 6)]
      : [
          createPictureTile('备货查询', 'i-package-duotone', 'beihuo'),
          createPictureTile('物流查询', 'i-map-trifold-duotone', 'wuliu'),
        ]),
  ]
}

/** Returns the sections of the account page's menu. Leaves out sections without rows. */
export function getAccountMenuSections(
  accountType: DoorAccountType,
  supplier: Supplier,
  roles: SupplierRoles,
): MenuSection[] {
  if (accountType === 'factory') return getFactoryAccountMenuSections(supplier)
  const isTradingCompany = accountType === 'trader'
  const deliveries = createMenuRowRequiringLogin('签收', 'i-signature', 'pages/doorDupplyChain/buyWood/zhizu/zjorder')
  const repairs = createMenuRowRequiringLogin(
    '维修订单',
    'i-wrench',
    'pages/doorDupplyChain/require/userrequireview/userrequireview',
  )
  const sections: MenuSection[] = [
    ['工厂代下订单', isTradingCompany ? [deliveries] : []],
    ['资金管理', getFundMenuRows(isTradingCompany)],
    getPaymentStatisticsMenuSection(accountType, supplier),
    ['维修服务', isTradingCompany ? [repairs] : []],
    ['合同管理', getContractMenuRows(supplier)],
    ['管理人员入口', getSupplierRoleMenuRows(roles, supplier, isTradingCompany)],
  ]
  return sections.filter(([, rows]) => rows.length)
}

function getFactoryAccountMenuSections(supplier: Supplier): MenuSection[] {
  const { balance, cash_card_no } = store.userInfo
  const balanceRow = {
    ...createMenuRowRequiringLogin('余额', 'i-wallet', 'pages/appmerchant/index/bankCard/index-wallet', {
      isMerchants: 2,
    }),
    value: `${balance || '0'}元`,
    boldValue: true,
  }
  const bankCardRow = {
    ...createMenuRowRequiringLogin('银行卡', 'i-credit-card', 'pages/my/bank/addbank'),
    value: maskCard(cash_card_no) || '绑定银行卡',
  }
  return [
    ['资金管理', [balanceRow, bankCardRow]],
    getPaymentStatisticsMenuSection('factory', supplier),
    [
      '合同管理',
      [
        { title: '待签合同', icon: 'i-file-dashed' },
        { title: '已签合同', icon: 'i-file-text' },
      ],
    ],
  ]
}

function getFundMenuRows(isTradingCompany: boolean) {
  const { balance, supervise_balance } = store.userInfo
  const rows: MenuRow[] = []
  if (store.merchantInfo.id) {
    rows.push(createMenuRowRequiringLogin('融资', 'i-bank', 'pages/doorDupplyChain/buyWood/loan'))
  }
  if (isTradingCompany) {
    rows.push(createMenuRowRequiringLogin('u盾充值', 'i-usb', 'pages/appmerchant/index/bankCard/recharge'))
  }
  rows.push(
    createMenuRowRequiringLogin('家居产品分期付款', 'i-calendar-check', 'pages/doorDupplyChain/buyWood/fenqi'),
    {
      ...createMenuRowRequiringLogin('采购资金余额', 'i-wallet', 'pages/doorDupplyChain/buyWood/index-wallet'),
      value: `${balance || '0'}元`,
      boldValue: true,
    },
    { title: '金融监管余额', icon: 'i-vault', value: `${supervise_balance || '0'}元`, boldValue: true },
  )
  return rows
}

const paymentStatistics: { title: string; icon: string; type: number; isFactoryOnly?: boolean }[] = [
  { title: '已付订金', icon: 'i-coins', type: 1 },
  { title: '已付运费', icon: 'i-truck', type: 2, isFactoryOnly: true },
  { title: '未付运费', icon: 'i-path', type: 3, isFactoryOnly: true },
  { title: '未付尾款', icon: 'i-hand-coins', type: 4 },
  { title: '已付尾款', icon: 'i-check-circle', type: 5 },
]

function getPaymentStatisticsMenuSection(accountType: DoorAccountType, supplier: Supplier): MenuSection {
  const isFactory = accountType === 'factory'
  const availableStatistics = paymentStatistics.filter(({ isFactoryOnly }) => isFactory || !isFactoryOnly)
  const rows = availableStatistics.map(({ title, icon, type }) =>
    createMenuRowRequiringLogin(title, icon, 'pages/doorDupplyChain/my/statistical', {
      type,
      // Here, `merchant_message_id` contains the brand's id, and `shangjia` the shop's id.
      merchant_message_id: supplier.brandId,
      shangjia: supplier.shopId,
    }),
  )
  return ['账务统计', rows]
}

function getContractMenuRows(supplier: Supplier) {
  const contractTypes = { signed: 1, unsigned: 2 }
  const createContractListRow = (title: string, icon: string, type: number) =>
    createMenuRowRequiringLogin(title, icon, 'pages/doorDupplyChain/buyWood/contractList', {
      // Contracts belong to a brand, so `merchant_message_id` contains the brand's id here.
      merchant_message_id: supplier.brandId,
      type,
    })
  return [
    createContractListRow('待签合同', 'i-file-dashed', contractTypes.unsigned),
    createContractListRow('已签合同', 'i-file-text', contractTypes.signed),
    createMenuRowRequiringLogin('开票信息', 'i-invoice', 'pages/doorDupplyChain/buyWood/invoice', {
      merchant_id: supplier.brandId,
    }),
  ]
}

/** Returns a menu row for each of the user's roles at door suppliers, such as driver. */
function getSupplierRoleMenuRows(
  { salesmanShopId, isDriver, managedShopId }: SupplierRoles,
  supplier: Supplier,
  isTradingCompany: boolean,
) {
  const rows: MenuRow[] = []
  if (salesmanShopId !== undefined && !isTradingCompany) {
    rows.push(
      createMenuRowRequiringLogin('销售员代消费者下单', 'i-handshake', 'pages/doorDupplyChain/agentSell/storecopy', {
        merchantId: salesmanShopId,
      }),
    )
  }
  if (isDriver) {
    rows.push(
      createMenuRowRequiringLogin('运输司机', 'i-truck', 'pages/doorDupplyChain/buyWood/chStaffList', {
        merchantId: supplier.brandId,
      }),
    )
  }
  if (managedShopId !== undefined) {
    rows.push(
      createMenuRowRequiringLogin('管理人员', 'i-user-gear', 'pages/doorDupplyChain/sellWood/my', {
        merchantId: managedShopId,
      }),
    )
  }
  return rows
}
