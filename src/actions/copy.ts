import { copyText } from '@/platform/phone'
import { toast } from '@/common/feedback'

interface Copy {
  content: string
  /** Gets what to tell the user; without it the text is shown as a toast. */
  success?: (text: string) => void
  error?: (text: string) => void
}

/** Puts a text on the clipboard: `$uniCopy({ content: order.order_no })`. */
export async function $uniCopy({ content, success = toast, error = toast }: Copy) {
  if (await copyText(content)) success('复制成功')
  else error('复制失败，请长按文字复制')
}
