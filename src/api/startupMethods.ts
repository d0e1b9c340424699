/** What the app asks before the catalogue of all methods is there. The home tab needn't wait for that. */
export const startupMethods = {
  httpImg: {
    GetHttpName: '/api/index/GetHttpName',
  },
  user: {
    AdList: '/api/ad/AdList',
    goodsListb: '/api/good/goodsListb',
    Edition: '/api/index/Edition',
    checkUserPasswd: '/api/user/checkUserPasswd',
    userInfo: '/api/user/userInfo',
    setCid: '/api/user/setCid',
  },
  merchant: {
    getMerchant: '/api/merchant/getMerchant',
  },
  coupon: {
    getBatch: '/api/consume_subscribe/getBatch',
  },
  third_goods: {
    handleGetMemberStatus: '/api/user/getUserCard',
  },
} as const
