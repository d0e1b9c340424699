/**
 * Types the replies of three merchant calls as carrying no data.
 */
declare module '@/api/replies' {
  interface Replies {
    'merchant.MerchantEditor': null
    'merchant.intoEdit': null
    'door.upBill': null
  }
}

/**
 * Makes this a module, so the declaration above extends `Replies`.
 */
export {}
