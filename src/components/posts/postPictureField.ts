import { moderatePicture } from '@/actions/moderatePicture'

/** A form field for the pictures of a post: `{ name: 'img', ...postPictureField }`. The server checks each picture. */
export const postPictureField = {
  kind: 'pictures',
  maxCount: 9,
  beforeAdd: moderatePicture,
  removalQuestion: '是否删除',
} as const
