import { moderatePicture } from '@/actions/moderatePicture'

/** The pictures of a post, as a field of its form: `{ name: 'img', ...postPictureField }`. */
export const postPictureField = {
  kind: 'pictures',
  maxCount: 9,
  beforeAdd: moderatePicture,
  removalQuestion: '是否删除',
} as const
