import { $uniCopy } from '@/actions/copy'
import { $pay } from '@/actions/pay'
import { ScratchCard } from '@/actions/scratch'
import { $Qiniu } from '@/actions/upload'
import { $wxshare } from '@/actions/wxshare'

/** What templates reach by name, too, once a tap may need it: the home tab comes without. */
export const lazyGlobals = { $Qiniu, $Scratch: ScratchCard, $pay, $uniCopy, $wxshare }

type More = typeof lazyGlobals

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends More {}
}
