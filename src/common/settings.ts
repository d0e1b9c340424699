/**
 * Everything that differs from one deployment to the next, and the fixed numbers of the service.
 * A build for real servers sets the `VITE_…` variables that the README lists.
 */
const env = import.meta.env

/** The page's own host, with its scheme. iPhones name no origin for the packed app. */
const origin = `${location.protocol}//${location.host}`

/** The addresses of local servers, which their pages carry in cookies. */
const towns = document.cookie.split('; ').flatMap((one) => /^lumaro-town\d*=(.+)/.exec(one)?.[1] ?? [])

/**
 * Whether the local server is behind the page, and asked for everything. Only there may the app know the town's people, and
 * a browser play a phone: real people would call its numbers, pay into its accounts, and any other server would save what it
 * makes up. All ports of a host share their cookies, so another port's says nothing; a host that isn't this one was put
 * there by a tunnel.
 *
 * Where it isn't, names, numbers, accounts and keys are empty, and pages do without. Written as `inTown ? … : ''`, they
 * aren't even in a build that has its server set.
 */
export const inTown =
  // Not by `env`, or a build couldn't tell beforehand.
  !import.meta.env.VITE_HOST && towns.some((town) => town === location.host || !town.startsWith(location.hostname))

const host = env.VITE_HOST ?? origin
const protocol = env.VITE_PROTOCOL ?? 'https'
/** The API server, with its scheme. What has no setting of its own is there, too. */
export const apiAddress = /^\w+:\/\//.test(host) ? host : `${protocol}://${host}`

/** The packed app came from no server to which a link could lead. */
const isPacked = /^(https|capacitor):\/\/localhost$/.test(origin)

export const settings = {
  /** API server: a host name, or a whole address with its scheme. */
  host,
  protocol,
  /** Fixed pictures of the service. */
  staticPath: env.VITE_STATIC_PATH ?? `${apiAddress}/h5`,
  /** Web build of the same pages, where shared links lead. */
  webHost: env.VITE_WEB_HOST ?? (isPacked ? apiAddress : origin),
  edition: (env.VITE_EDITION ?? 'RV') as 'RV' | 'QT',

  /** Chat server with its port. Without a scheme it is `wss` where the page is secure. */
  chatServer:
    env.VITE_CHAT_SERVER || (env.VITE_HOST ? `${new URL(apiAddress).hostname}:2800` : `${location.host}/chat`),
  /** Object store that takes uploaded files, and the host name that serves them. */
  uploadAddress: env.VITE_UPLOAD_ADDRESS ?? `${apiAddress}/upload`,
  imageHost: env.VITE_IMAGE_HOST ?? apiAddress.replace(/^https?:\/\//, ''),

  /** The operator's WeChat mini program, which takes payments. */
  miniProgram: env.VITE_MINI_PROGRAM ?? (inTown ? 'gh_local_town' : ''),
  /** The operator's official account at WeChat, by which its own browser names who pays there. */
  officialAccount: env.VITE_OFFICIAL_ACCOUNT ?? '',
  /** The packed app's account at WeChat, without which it can't open it. */
  weChatApp: env.VITE_WECHAT_APP ?? '',
  /** The operator's server that answers WeChat's code with the user's profile, which takes a secret of the operator's. */
  weChatProfiles: env.VITE_WECHAT_PROFILES ?? '',
  mapKey: env.VITE_MAP_KEY ?? '',
  /** Squares of the map; `{z}`, `{x}`, `{y}` and `{key}` are filled in. */
  mapTiles: env.VITE_MAP_TILES ?? `${apiAddress}/img/map/{z}/{x}/{y}.svg`,
  hasMap: Boolean(env.VITE_MAP_TILES),
  /** Maps made in China lie beside the coordinates that phones tell. */
  chineseMap: env.VITE_MAP_COORDINATES === 'GCJ-02',
  /** The operator's name on the page that tells where a product comes from. */
  siteName: env.VITE_SITE_NAME ?? 'Lumaro 溯源',
  /** Where people fetch what they have taken for their points. */
  pointsCounter: env.VITE_POINTS_COUNTER ?? (inTown ? '青禾县人民路 1 号' : ''),
  /** The shop that serves whoever pays with a pickup card. */
  pickupShop: env.VITE_PICKUP_SHOP ?? (inTown ? '桑溪年猪社' : ''),
  /** Phone number of the operator's own account that publishes cattle notices four at a time. */
  bulkPublisher: env.VITE_BULK_PUBLISHER ?? '',
  /** Accreditation number of the laboratory that tests the genes of cattle. */
  geneLaboratory: env.VITE_GENE_LABORATORY ?? (inTown ? 'QH-JY-2026-017' : ''),
  /** The institute behind the research board, and how it is reached. */
  researchBoard: {
    organiser: env.VITE_INSTITUTE_NAME ?? (inTown ? '青禾肉牛产业研究院' : ''),
    contact: env.VITE_INSTITUTE_CONTACT ?? (inTown ? '陶老师' : ''),
    phone: env.VITE_INSTITUTE_PHONE ?? (inTown ? '023-0000-1717' : ''),
    email: env.VITE_INSTITUTE_EMAIL ?? (inTown ? 'keti@example.com' : ''),
    address: env.VITE_INSTITUTE_ADDRESS ?? (inTown ? '青禾县农科路5号' : ''),
  },
  /** The platform for talents, and the bureau that runs it. */
  talentPlatform: {
    name: env.VITE_TALENT_PLATFORM ?? 'Ilvaro人才综合服务平台',
    bureau: env.VITE_TALENT_BUREAU ?? (inTown ? '青禾县人才服务局' : ''),
    address: env.VITE_TALENT_ADDRESS ?? (inTown ? '青禾县人民路8号政务大厅3楼' : ''),
    phone: env.VITE_TALENT_PHONE ?? (inTown ? '023-0000-1818' : ''),
    /** Changes what the platform knows of its talents. */
    administrator: env.VITE_TALENT_ADMINISTRATOR ?? (inTown ? '023-0000-1819' : ''),
  },
  /** Who cooks for the old, and what is told about it. */
  canteenOperator: {
    name: env.VITE_CANTEEN_NAME ?? (inTown ? '青禾孝心厨房' : ''),
    logo: env.VITE_CANTEEN_LOGO ?? (inTown ? '/static/image/userModule/filialDining/logo.png' : ''),
    introduction:
      env.VITE_CANTEEN_INTRODUCTION ??
      (inTown
        ? '县民政局和青禾孝心厨房一起办的长者食堂：饭菜在中央厨房做好，送到各个就餐点，走不动的老人可以送到家。'
        : ''),
  },
  /** Picture of the farmers' shop among the villages' specialties. */
  farmShopPicture: env.VITE_FARM_SHOP_PICTURE ?? (inTown ? `${apiAddress}/img/pic/hut.green.svg` : ''),
  /** Web page with a map of where the epidemic is. */
  epidemicMap: env.VITE_EPIDEMIC_MAP ?? (inTown ? `${apiAddress}/index/index/epidemicMap` : ''),
  /** Where the partner bank takes applications for loans, and the firm for which service providers are sought. */
  loanBank: env.VITE_LOAN_BANK ?? (inTown ? `${apiAddress}/index/index/loanBank` : ''),
  partnerFirm: env.VITE_PARTNER_FIRM ?? (inTown ? '青禾数科' : ''),
  /** Another server, which answers what ear tags of animals have measured. */
  earTagDataHost: env.VITE_EAR_TAG_HOST ?? apiAddress,
  /**
   * The outside platform to which people's home devices report: its two servers, the operator's account there, and the
   * key by which that is opened. Key and account belong in no log.
   */
  devicePlatform: {
    tokenHost: env.VITE_DEVICE_TOKEN_HOST ?? apiAddress,
    host: env.VITE_DEVICE_HOST ?? apiAddress,
    account: env.VITE_DEVICE_ACCOUNT ?? (inTown ? '1000000000000001' : ''),
    service: env.VITE_DEVICE_SERVICE ?? (inTown ? 'localTownService001' : ''),
    key: env.VITE_DEVICE_KEY ?? (inTown ? '0123456789abcdef0123456789abcdef' : ''),
  },
  /** Sound of an arriving push message. */
  pushSound: env.VITE_PUSH_SOUND ?? '',

  /** Web page of the user's account on the second platform. */
  sideHost: env.VITE_SIDE_HOST ?? `${apiAddress}/index/side`,
  /** Where the app is to be had, for the download page of the web build. */
  appLink: env.VITE_APP_LINK ?? 'lumaro://abc',
  androidStore: env.VITE_ANDROID_STORE ?? `${apiAddress}/index/index/download`,
  appPoster: env.VITE_APP_POSTER ?? '/4e9be153fcae15db53954e5586e2967c.png',
  /** Some stores refuse apps that install their own updates: then `androidStore` has them. */
  updatesFromStore: env.VITE_UPDATES === 'store',
  appleStore: env.VITE_APPLE_STORE ?? `${apiAddress}/index/index/download`,

  customerService: {
    hotline: env.VITE_HOTLINE ?? (inTown ? '023-0000-1010' : ''),
    /** The operator's corporation at WeCom and its customer-service account there. */
    corporation: env.VITE_WECOM_CORPORATION ?? (inTown ? 'local-town' : ''),
    address: env.VITE_WECOM_CHAT ?? (inTown ? 'https://work.weixin.qq.com/kfid/local-town' : ''),
  },

  /** Who gets bank transfers for feed. */
  transferPayee: {
    name: env.VITE_PAYEE_NAME ?? (inTown ? '青禾县农资服务有限公司' : ''),
    account: env.VITE_PAYEE_ACCOUNT ?? (inTown ? '6200 0000 0000 1010' : ''),
    bank: env.VITE_PAYEE_BANK ?? (inTown ? '青禾县农商银行桑溪支行' : ''),
  },

  requestTimeout: 60_000,

  /** The password of accounts that are made from a phone number alone; the server sets the same. */
  firstPassword: env.VITE_FIRST_PASSWORD ?? (inTown ? 'qinghe123' : ''),
  /** When the campaign of the city's vouchers ends, for reserving and for drawing, in Unix seconds. */
  voucherReserveEnd: Number(env.VITE_VOUCHER_RESERVE_END ?? 1620568800),
  voucherDrawEnd: Number(env.VITE_VOUCHER_DRAW_END ?? 1620489601),

  /** The platform's own shop, and the articles with a page of their own. */
  platformShop: 36948,
  cardArticle: 385,
} as const
