/** API methods that the app calls at startup, before the catalogue of all methods has loaded. */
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
