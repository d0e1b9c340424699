import { parseUrl } from '@/runtime'
import { linkMayOpen } from '@/runtime/mayOpen'
import { isPage } from '@/runtime/pages'

/** Whether a scanned text names a page of the app that may be opened for whoever made the code. */
export const namesPage = (target: string) => isPage(parseUrl(target).path) && linkMayOpen(target)
