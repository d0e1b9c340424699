import { toast } from '@/common/feedback'
import { copyText } from '@/platform/phone'

interface CopyOptions {
  content: string
  /** Displays the success message. Defaults to a toast. */
  success?: (message: string) => void
  /** Displays the error message. Defaults to a toast. */
  error?: (message: string) => void
}

/** Copies `content` to the clipboard and tells the user whether it worked: `$uniCopy({ content: order.order_no })`. */
export async function $uniCopy({ content, success = toast, error = toast }: CopyOptions) {
  const isCopied = await copyText(content)
  if (isCopied) success('复制成功')
  else error('复制失败，请长按文字复制')
}
