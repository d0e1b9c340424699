import { found } from '@/api'
import { useLoaded } from '@/components/show/loaded'
import { store } from '@/store'
import { keepMembership } from './keepMembership'

/** For pages whose prices depend on the platform membership: nothing is bought there before it is known. */
export const useMembership = () =>
  useLoaded(async () => (store.login ? keepMembership() : found(null)), {
    show: true,
    anyCode: true,
    refused: '',
  })
