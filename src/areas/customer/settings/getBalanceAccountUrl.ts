import { settings } from '@/common/settings'
import { storage } from '@/common/storage'

/** Returns the URL of the user's balance account on an external website. It contains an access token. */
export function getBalanceAccountUrl() {
  const accountParams = new URLSearchParams({
    accessToken: storage.get('accessToken') ?? '',
    accountId: storage.get('accountId') ?? '',
    temp: '1',
  })
  return `${settings.balanceWebsiteUrl}/#/account?${accountParams}`
}
