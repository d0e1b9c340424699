import { toSuccessReply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { store } from '@/store'
import { keepMembership } from './keepMembership'

/** For pages whose prices depend on the platform membership: nothing is bought there before it is known. */
export const useMembership = () =>
  useAsyncData(async () => (store.login ? keepMembership() : toSuccessReply(null)), {
    reloadOnShow: true,
    ignoreCode: true,
    errorMessage: '',
  })
