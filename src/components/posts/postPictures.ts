import { passedPicture } from '@/actions/passedPicture'

/** The pictures of a post, as a field of its form: `{ name: 'img', ...postPictures }`. */
export const postPictures = { kind: 'pictures', most: 9, admit: passedPicture, removal: '是否删除' } as const
