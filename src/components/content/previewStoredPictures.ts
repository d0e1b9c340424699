import { $showImg } from '@/actions/images'
import { previewPictures } from '@/platform/preview'

/**
 * Shows pictures in full screen, where the user can swipe through them. `paths` are the stored paths of the pictures,
 * and `startIndex` selects the first one to show.
 */
export function previewStoredPictures(
  paths: readonly (string | null | undefined)[],
  startIndex: number,
  { isCompressed = false } = {},
) {
  const urls = paths.map((path) => $showImg(path, undefined, isCompressed))
  return previewPictures(urls, startIndex)
}
