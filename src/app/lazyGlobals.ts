import { $uniCopy } from '@/actions/copy'
import { $pay } from '@/actions/pay'
import { ScratchCard } from '@/actions/scratch'
import { $Qiniu } from '@/actions/upload'
import { $wxshare } from '@/actions/wxshare'

/**
 * More functions that all templates can use without an import. They load after the first page, so templates can only
 * call them in event handlers.
 */
export const lazyGlobals = { $Qiniu, $Scratch: ScratchCard, $pay, $uniCopy, $wxshare }

type LazyGlobals = typeof lazyGlobals

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends LazyGlobals {}
}
