declare module '@/api/replies' {
  interface Replies {
    'merchant.MerchantEditor': null
    'merchant.intoEdit': null
    'door.upBill': null
    'user.upMeraddress': null
    /** Path of the picture on the API server. */
    'merchant_member.makeMerchantCode': string | null
  }
}

export {}
