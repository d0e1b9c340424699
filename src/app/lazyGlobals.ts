import { $uniCopy } from '@/actions/copy'
import { $pay } from '@/actions/payment/pay'
import { ScratchCard } from '@/actions/scratch'
import { $Qiniu } from '@/actions/upload'
import { $wxshare } from '@/actions/wxshare'

/**
 * Functions that all templates can use without an import, but only in event handlers, because these functions load
 * after the first page.
 */
export const lazyGlobals = { $Qiniu, $Scratch: ScratchCard, $pay, $uniCopy, $wxshare }

type LazyGlobals = typeof lazyGlobals

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends LazyGlobals {}
}
