/**
 * Everything that differs from one deployment to the next, and the fixed numbers of the service.
 * A build for real servers sets the `VITE_…` variables that the README lists.
 */
const env = import.meta.env

/** The page's own host, with its scheme. iPhones name no origin for the packed app. */
const origin = `${location.protocol}//${location.host}`

/** The addresses of local servers, which their pages carry in cookies. */
const localServers = document.cookie.split('; ').flatMap((one) => /^lumaro-town\d*=(.+)/.exec(one)?.[1] ?? [])

/**
 * Whether the local server is behind the page, and asked for everything. Only there may the app know the town's people, and
 * a browser play a phone: real people would call its numbers, pay into its accounts, and any other server would save what it
 * makes up. All ports of a host share their cookies, so another port's says nothing; a host that isn't this one was put
 * there by a tunnel.
 *
 * Where it isn't, names, numbers, accounts and keys are empty, and pages do without. Written as `isLocalServer ? … : ''`, they
 * aren't even in a build that has its server set.
 */
export const isLocalServer =
  // Not by `env`, or a build couldn't tell beforehand.
  !import.meta.env.VITE_HOST &&
  localServers.some((town) => town === location.host || !town.startsWith(location.hostname))

const host = env.VITE_HOST ?? origin
const protocol = env.VITE_PROTOCOL ?? 'https'
/** The API server, with its scheme. What has no setting of its own is there, too. */
export const apiBaseUrl = /^\w+:\/\//.test(host) ? host : `${protocol}://${host}`

/** The packed app came from no server to which a link could lead. */
const isPacked = /^(https|capacitor):\/\/localhost$/.test(origin)

export const settings = {
  /** API server: a host name, or a whole address with its scheme. */
  host,
  protocol,
  /** Fixed pictures of the service. */
  staticPath: env.VITE_STATIC_PATH ?? `${apiBaseUrl}/h5`,
  /** Web build of the same pages, where shared links lead. */
  webHost: env.VITE_WEB_HOST ?? (isPacked ? apiBaseUrl : origin),
  edition: (env.VITE_EDITION ?? 'RV') as 'RV' | 'QT',

  /** Chat server with its port. Without a scheme it is `wss` where the page is secure. */
  chatServer:
    env.VITE_CHAT_SERVER || (env.VITE_HOST ? `${new URL(apiBaseUrl).hostname}:2800` : `${location.host}/chat`),
  /** Object store that takes uploaded files, and the host name that serves them. */
  uploadAddress: env.VITE_UPLOAD_ADDRESS ?? `${apiBaseUrl}/upload`,
  imageHost: env.VITE_IMAGE_HOST ?? apiBaseUrl.replace(/^https?:\/\//, ''),

  /** The operator's WeChat mini program, which takes payments. */
  miniProgramId: env.VITE_MINI_PROGRAM ?? (isLocalServer ? 'gh_local_town' : ''),
  /** The operator's official account at WeChat, by which its own browser names who pays there. */
  officialAccountId: env.VITE_OFFICIAL_ACCOUNT ?? '',
  /** The packed app's account at WeChat, without which it can't open it. */
  weChatAppId: env.VITE_WECHAT_APP ?? '',
  /** The operator's server that answers WeChat's code with the user's profile, which takes a secret of the operator's. */
  weChatProfilesUrl: env.VITE_WECHAT_PROFILES ?? '',
  mapKey: env.VITE_MAP_KEY ?? '',
  /** Squares of the map; `{z}`, `{x}`, `{y}` and `{key}` are filled in. */
  mapTiles: env.VITE_MAP_TILES ?? `${apiBaseUrl}/img/map/{z}/{x}/{y}.svg`,
  hasMapTiles: Boolean(env.VITE_MAP_TILES),
  /** Maps made in China lie beside the coordinates that phones tell. */
  mapUsesGcj02: env.VITE_MAP_COORDINATES === 'GCJ-02',
  /** The operator's name on the page that tells where a product comes from. */
  siteName: env.VITE_SITE_NAME ?? 'Lumaro 溯源',
  /** Where people fetch what they have taken for their points. */
  pointsCounterAddress: env.VITE_POINTS_COUNTER ?? (isLocalServer ? '青禾县人民路 1 号' : ''),
  /** The shop that serves whoever pays with a pickup card. */
  pickupShopName: env.VITE_PICKUP_SHOP ?? (isLocalServer ? '桑溪年猪社' : ''),
  /** Phone number of the operator's own account that publishes cattle notices four at a time. */
  bulkPublisherPhone: env.VITE_BULK_PUBLISHER ?? '',
  /** Accreditation number of the laboratory that tests the genes of cattle. */
  geneLaboratory: env.VITE_GENE_LABORATORY ?? (isLocalServer ? 'QH-JY-2026-017' : ''),
  /** The institute behind the research board, and how it is reached. */
  researchBoard: {
    organiser: env.VITE_INSTITUTE_NAME ?? (isLocalServer ? '青禾肉牛产业研究院' : ''),
    contact: env.VITE_INSTITUTE_CONTACT ?? (isLocalServer ? '陶老师' : ''),
    phone: env.VITE_INSTITUTE_PHONE ?? (isLocalServer ? '023-0000-1717' : ''),
    email: env.VITE_INSTITUTE_EMAIL ?? (isLocalServer ? 'keti@example.com' : ''),
    address: env.VITE_INSTITUTE_ADDRESS ?? (isLocalServer ? '青禾县农科路5号' : ''),
  },
  /** The platform for talents, and the bureau that runs it. */
  talentPlatform: {
    name: env.VITE_TALENT_PLATFORM ?? 'Ilvaro人才综合服务平台',
    bureau: env.VITE_TALENT_BUREAU ?? (isLocalServer ? '青禾县人才服务局' : ''),
    address: env.VITE_TALENT_ADDRESS ?? (isLocalServer ? '青禾县人民路8号政务大厅3楼' : ''),
    phone: env.VITE_TALENT_PHONE ?? (isLocalServer ? '023-0000-1818' : ''),
    /** Changes what the platform knows of its talents. */
    administrator: env.VITE_TALENT_ADMINISTRATOR ?? (isLocalServer ? '023-0000-1819' : ''),
  },
  /** Who cooks for the old, and what is told about it. */
  canteenOperator: {
    name: env.VITE_CANTEEN_NAME ?? (isLocalServer ? '青禾孝心厨房' : ''),
    logo: env.VITE_CANTEEN_LOGO ?? (isLocalServer ? '/static/image/userModule/filialDining/logo.png' : ''),
    introduction:
      env.VITE_CANTEEN_INTRODUCTION ??
      (isLocalServer
        ? '县民政局和青禾孝心厨房一起办的长者食堂：饭菜在中央厨房做好，送到各个就餐点，走不动的老人可以送到家。'
        : ''),
  },
  /** Picture of the farmers' shop among the villages' specialties. */
  farmShopPicture: env.VITE_FARM_SHOP_PICTURE ?? (isLocalServer ? `${apiBaseUrl}/img/pic/hut.green.svg` : ''),
  /** Web page with a map of where the epidemic is. */
  epidemicMapUrl: env.VITE_EPIDEMIC_MAP ?? (isLocalServer ? `${apiBaseUrl}/index/index/epidemicMap` : ''),
  /** Where the partner bank takes applications for loans, and the firm for which service providers are sought. */
  loanBankUrl: env.VITE_LOAN_BANK ?? (isLocalServer ? `${apiBaseUrl}/index/index/loanBank` : ''),
  partnerFirm: env.VITE_PARTNER_FIRM ?? (isLocalServer ? '青禾数科' : ''),
  /** Another server, which answers what ear tags of animals have measured. */
  earTagDataHost: env.VITE_EAR_TAG_HOST ?? apiBaseUrl,
  /**
   * The outside platform to which people's home devices report: its two servers, the operator's account there, and the
   * key by which that is opened. Key and account belong in no log.
   */
  devicePlatform: {
    tokenHost: env.VITE_DEVICE_TOKEN_HOST ?? apiBaseUrl,
    host: env.VITE_DEVICE_HOST ?? apiBaseUrl,
    account: env.VITE_DEVICE_ACCOUNT ?? (isLocalServer ? '1000000000000001' : ''),
    service: env.VITE_DEVICE_SERVICE ?? (isLocalServer ? 'localTownService001' : ''),
    key: env.VITE_DEVICE_KEY ?? (isLocalServer ? '0123456789abcdef0123456789abcdef' : ''),
  },
  /** Sound of an arriving push message. */
  pushSound: env.VITE_PUSH_SOUND ?? '',

  /** Web page of the user's account on the second platform. */
  secondPlatformUrl: env.VITE_SIDE_HOST ?? `${apiBaseUrl}/index/side`,
  /** Where the app is to be had, for the download page of the web build. */
  appLink: env.VITE_APP_LINK ?? 'lumaro://abc',
  androidStore: env.VITE_ANDROID_STORE ?? `${apiBaseUrl}/index/index/download`,
  appPoster: env.VITE_APP_POSTER ?? '/4e9be153fcae15db53954e5586e2967c.png',
  /** Some stores refuse apps that install their own updates: then `androidStore` has them. */
  updatesFromStore: env.VITE_UPDATES === 'store',
  appleStore: env.VITE_APPLE_STORE ?? `${apiBaseUrl}/index/index/download`,

  customerService: {
    hotline: env.VITE_HOTLINE ?? (isLocalServer ? '023-0000-1010' : ''),
    /** The operator's corporation at WeCom and its customer-service account there. */
    corporation: env.VITE_WECOM_CORPORATION ?? (isLocalServer ? 'local-town' : ''),
    address: env.VITE_WECOM_CHAT ?? (isLocalServer ? 'https://work.weixin.qq.com/kfid/local-town' : ''),
  },

  /** Who gets bank transfers for feed. */
  transferPayee: {
    name: env.VITE_PAYEE_NAME ?? (isLocalServer ? '青禾县农资服务有限公司' : ''),
    account: env.VITE_PAYEE_ACCOUNT ?? (isLocalServer ? '6200 0000 0000 1010' : ''),
    bank: env.VITE_PAYEE_BANK ?? (isLocalServer ? '青禾县农商银行桑溪支行' : ''),
  },

  requestTimeout: 60_000,

  /** The password of accounts that are made from a phone number alone; the server sets the same. */
  defaultPassword: env.VITE_FIRST_PASSWORD ?? (isLocalServer ? 'qinghe123' : ''),
  /** When the campaign of the city's vouchers ends, for reserving and for drawing, in Unix seconds. */
  voucherReserveEnd: Number(env.VITE_VOUCHER_RESERVE_END ?? 1620568800),
  voucherDrawEnd: Number(env.VITE_VOUCHER_DRAW_END ?? 1620489601),

  /** The platform's own shop, and the articles with a page of their own. */
  platformShopId: 36948,
  cardArticleId: 385,
} as const
