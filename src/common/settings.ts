/**
 * Settings that differ between deployments, and ids that are always the same. A production build sets the `VITE_…`
 * variables, which the README describes.
 */
const env = import.meta.env

/** Protocol and host of this page. Don't use `location.origin`, which doesn't work in the packaged app on iPhones. */
const origin = `${location.protocol}//${location.host}`

/** Hosts of the local development servers that this browser has recently used. Each server sets a cookie. */
const localServers = document.cookie.split('; ').flatMap((cookie) => /^lumaro-town\d*=(.+)/.exec(cookie)?.[1] ?? [])

/**
 * Whether this page uses the local development server. Only then does the app simulate a phone in the browser and show
 * sample data, such as phone numbers and bank accounts. In production, users could transfer money to these accounts.
 *
 * Write sample data as `isLocalServer ? … : ''`, so that production builds don't contain it. Pages have to work with
 * the empty string.
 */
export const isLocalServer =
  // Don't shorten this to `env.VITE_HOST`. Vite only replaces the full expression, which removes the sample data from
  // production builds.
  !import.meta.env.VITE_HOST &&
  localServers.some((serverHost) => {
    // If the host name is different, the browser accesses the local server through a tunnel.
    const isTunnel = !serverHost.startsWith(location.hostname)
    // Compare the port as well, because servers on different ports of the same host share their cookies.
    return serverHost === location.host || isTunnel
  })

const host = env.VITE_HOST ?? origin
const protocol = env.VITE_PROTOCOL ?? 'https'
/** URL of the API server. The settings of most other servers default to this URL. */
export const apiBaseUrl = /^\w+:\/\//.test(host) ? host : `${protocol}://${host}`

/** Whether this is the packaged phone app. Links that users share can't contain its origin, which is `localhost`. */
const isPackagedApp = /^(https|capacitor):\/\/localhost$/.test(origin)

export const settings = {
  /** Host name or URL of the API server. */
  host,
  protocol,
  /** Base URL of images that never change, such as illustrations. */
  staticPath: env.VITE_STATIC_PATH ?? `${apiBaseUrl}/h5`,
  /** URL of the website version of this app, which opens the links that users share. */
  webHost: env.VITE_WEB_HOST ?? (isPackagedApp ? apiBaseUrl : origin),
  /** `RV`: city edition, `QT`: farming edition. */
  edition: (env.VITE_EDITION ?? 'RV') as 'RV' | 'QT',

  /** Host and port of the chat server, or a complete WebSocket URL. */
  chatServer:
    env.VITE_CHAT_SERVER || (env.VITE_HOST ? `${new URL(apiBaseUrl).hostname}:2800` : `${location.host}/chat`),
  /** URL to which the app uploads files. */
  uploadAddress: env.VITE_UPLOAD_ADDRESS ?? `${apiBaseUrl}/upload`,
  /** Host name from which uploaded files can be downloaded. */
  imageHost: env.VITE_IMAGE_HOST ?? apiBaseUrl.replace(/^https?:\/\//, ''),

  /** Id of the operator's WeChat mini program, which handles payments. */
  miniProgramId: env.VITE_MINI_PROGRAM ?? (isLocalServer ? 'gh_local_town' : ''),
  /** Id of the operator's official WeChat account. WeChat's browser needs it to identify the user for a payment. */
  officialAccountId: env.VITE_OFFICIAL_ACCOUNT ?? '',
  /** Id under which this app is registered with WeChat. Without it, the app can't open WeChat. */
  weChatAppId: env.VITE_WECHAT_APP ?? '',
  /**
   * URL of the operator's server that exchanges a WeChat login code for the user's WeChat profile. The app can't do
   * this itself, because the request requires the operator's secret key.
   */
  weChatProfilesUrl: env.VITE_WECHAT_PROFILES ?? '',
  /** API key for the map service. */
  mapKey: env.VITE_MAP_KEY ?? '',
  /** URL template for map tiles, with the placeholders `{z}`, `{x}`, `{y}` and `{key}`. */
  mapTiles: env.VITE_MAP_TILES ?? `${apiBaseUrl}/img/map/{z}/{x}/{y}.svg`,
  hasMapTiles: Boolean(env.VITE_MAP_TILES),
  /** Whether the map tiles use GCJ-02, the Chinese coordinate system, instead of the coordinates that phones report. */
  mapUsesGcj02: env.VITE_MAP_COORDINATES === 'GCJ-02',
  /** Title of the page that shows the origin of a product. */
  siteName: env.VITE_SITE_NAME ?? 'Lumaro 溯源',
  /** Address where users collect products that they have paid for with points. */
  pointsCounterAddress: env.VITE_POINTS_COUNTER ?? (isLocalServer ? '青禾县人民路 1 号' : ''),
  /** Name of the shop that handles orders paid with a pickup card. */
  pickupShopName: env.VITE_PICKUP_SHOP ?? (isLocalServer ? '桑溪年猪社' : ''),
  /** Phone number of the operator's account that can publish four cattle notices at once. */
  bulkPublisherPhone: env.VITE_BULK_PUBLISHER ?? '',
  /** Accreditation number of the laboratory that does genetic tests on cattle. */
  geneLaboratory: env.VITE_GENE_LABORATORY ?? (isLocalServer ? 'QH-JY-2026-017' : ''),
  /** Contact details of the institute that runs the research board. */
  researchBoard: {
    organiser: env.VITE_INSTITUTE_NAME ?? (isLocalServer ? '青禾肉牛产业研究院' : ''),
    contact: env.VITE_INSTITUTE_CONTACT ?? (isLocalServer ? '陶老师' : ''),
    phone: env.VITE_INSTITUTE_PHONE ?? (isLocalServer ? '023-0000-1717' : ''),
    email: env.VITE_INSTITUTE_EMAIL ?? (isLocalServer ? 'keti@example.com' : ''),
    address: env.VITE_INSTITUTE_ADDRESS ?? (isLocalServer ? '青禾县农科路5号' : ''),
  },
  /** Name of the talent portal, and contact details of the government office that runs it. */
  talentPlatform: {
    name: env.VITE_TALENT_PLATFORM ?? 'Ilvaro人才综合服务平台',
    bureau: env.VITE_TALENT_BUREAU ?? (isLocalServer ? '青禾县人才服务局' : ''),
    address: env.VITE_TALENT_ADDRESS ?? (isLocalServer ? '青禾县人民路8号政务大厅3楼' : ''),
    phone: env.VITE_TALENT_PHONE ?? (isLocalServer ? '023-0000-1818' : ''),
    /** Phone number for users who want to correct their data in the portal. */
    administrator: env.VITE_TALENT_ADMINISTRATOR ?? (isLocalServer ? '023-0000-1819' : ''),
  },
  /** The organisation that runs the canteens for the elderly. */
  canteenOperator: {
    name: env.VITE_CANTEEN_NAME ?? (isLocalServer ? '青禾孝心厨房' : ''),
    logo: env.VITE_CANTEEN_LOGO ?? (isLocalServer ? '/static/image/userModule/filialDining/logo.png' : ''),
    introduction:
      env.VITE_CANTEEN_INTRODUCTION ??
      (isLocalServer
        ? '由县民政局和青禾孝心厨房联合开办的长者食堂：中央厨房统一制作，配送到各就餐点，并为行动不便的老人送餐上门。'
        : ''),
  },
  /** Image of the farmers' shop in the list of village specialities. */
  farmShopPicture: env.VITE_FARM_SHOP_PICTURE ?? (isLocalServer ? `${apiBaseUrl}/img/pic/hut.green.svg` : ''),
  /** URL of a website with a map of epidemic cases. */
  epidemicMapUrl: env.VITE_EPIDEMIC_MAP ?? (isLocalServer ? `${apiBaseUrl}/index/index/epidemicMap` : ''),
  /** URL where users apply for a loan from the partner bank. */
  loanBankUrl: env.VITE_LOAN_BANK ?? (isLocalServer ? `${apiBaseUrl}/index/index/loanBank` : ''),
  /** Name of the partner company that is looking for service providers. */
  partnerFirm: env.VITE_PARTNER_FIRM ?? (isLocalServer ? '青禾数科' : ''),
  /** Host of the server that provides the measurements of electronic ear tags, such as an animal's temperature. */
  earTagDataHost: env.VITE_EAR_TAG_HOST ?? apiBaseUrl,
  /** Hosts and credentials for the external smart home platform. Never log the account or the key. */
  devicePlatform: {
    tokenHost: env.VITE_DEVICE_TOKEN_HOST ?? apiBaseUrl,
    host: env.VITE_DEVICE_HOST ?? apiBaseUrl,
    account: env.VITE_DEVICE_ACCOUNT ?? (isLocalServer ? '1000000000000001' : ''),
    service: env.VITE_DEVICE_SERVICE ?? (isLocalServer ? 'localTownService001' : ''),
    key: env.VITE_DEVICE_KEY ?? (isLocalServer ? '0123456789abcdef0123456789abcdef' : ''),
  },
  /** URL of the sound for incoming push notifications. */
  pushSound: env.VITE_PUSH_SOUND ?? '',

  /** URL of the external website with the users' balance accounts. */
  balanceWebsiteUrl: env.VITE_SIDE_HOST ?? `${apiBaseUrl}/index/side`,
  /** Deep link with which the website opens the installed app. */
  appLink: env.VITE_APP_LINK ?? 'lumaro://abc',
  /** Download page for Android. */
  androidStore: env.VITE_ANDROID_STORE ?? `${apiBaseUrl}/index/index/download`,
  /** Image that advertises the app on the download page. */
  appPoster: env.VITE_APP_POSTER ?? '/4e9be153fcae15db53954e5586e2967c.png',
  /**
   * Open `androidStore` for Android updates instead of installing them directly. Some app stores reject apps that
   * install their own updates.
   */
  updatesFromStore: env.VITE_UPDATES === 'store',
  /** Download page for iPhones. */
  appleStore: env.VITE_APPLE_STORE ?? `${apiBaseUrl}/index/index/download`,

  customerService: {
    hotline: env.VITE_HOTLINE ?? (isLocalServer ? '023-0000-1010' : ''),
    /** The operator's company id in WeCom, the business version of WeChat. */
    corporation: env.VITE_WECOM_CORPORATION ?? (isLocalServer ? 'local-town' : ''),
    /** URL of the customer service chat in WeCom. */
    address: env.VITE_WECOM_CHAT ?? (isLocalServer ? 'https://work.weixin.qq.com/kfid/local-town' : ''),
  },

  /** Bank account to which farmers transfer money for cattle feed. */
  transferPayee: {
    name: env.VITE_PAYEE_NAME ?? (isLocalServer ? '青禾县农资服务有限公司' : ''),
    account: env.VITE_PAYEE_ACCOUNT ?? (isLocalServer ? '6200 0000 0000 1010' : ''),
    bank: env.VITE_PAYEE_BANK ?? (isLocalServer ? '青禾县农商银行桑溪支行' : ''),
  },

  /** Timeout for requests to the server, in milliseconds. */
  requestTimeout: 60_000,

  /** Initial password of an account that was created with only a phone number. The server uses the same password. */
  defaultPassword: env.VITE_FIRST_PASSWORD ?? (isLocalServer ? 'qinghe123' : ''),
  /** Time until which users can register for the city voucher draw, in Unix seconds. */
  voucherReserveEnd: Number(env.VITE_VOUCHER_RESERVE_END ?? 1620568800),
  /** Time until which users can take part in the city voucher draw, in Unix seconds. */
  voucherDrawEnd: Number(env.VITE_VOUCHER_DRAW_END ?? 1620489601),

  /** Id of the platform's own shop. */
  platformShopId: 36948,
  /** Id of the article that explains how to use cards and coupons. */
  cardArticleId: 385,
} as const
