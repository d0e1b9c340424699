/** Where people get help. The values suit the local server; a build for another one sets the variables. */
export const customerService = {
  hotline: (import.meta.env.VITE_HOTLINE as string | undefined) ?? '023-0000-1010',
  /** The operator's corporation at WeCom and its customer-service account there. */
  corporation: (import.meta.env.VITE_WECOM_CORPORATION as string | undefined) ?? 'local-town',
  address: (import.meta.env.VITE_WECOM_CHAT as string | undefined) ?? 'https://work.weixin.qq.com/kfid/local-town',
}
