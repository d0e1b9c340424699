/** Faults that the runs over all pages find today, one a line. Who mends one takes its line out. */
export const known: string[] = [
  'good · pages/pay/vxPay · has a button of 31 px: 勾选代表您阅读并同意',
  'good · pages/tabBar/capacity/capacity · has a button of 32 px: 待接单',
  'long · pages/pay/vxPay · has a button of 31 px: 勾选代表您阅读并同意',
  'long · pages/tabBar/capacity/capacity · has a button of 32 px: 待接单',
]

/** Faults that show only as long as a chat message hasn't arrived, or once it has. */
export const sometimes = ['good', 'missing', 'kinds', 'long', 'parts', 'payload'].flatMap((run) => [
  `${run} · pages/infomation/black-list · is blank`,
])
