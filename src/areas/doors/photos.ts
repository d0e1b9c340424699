/** A form's photos of doors: up to three, shown large at a tap, and none goes without a question. */
export const doorPhotoField = {
  kind: 'pictures',
  maxCount: 3,
  previewOnTap: true,
  removalQuestion: '是否删除',
} as const
/** Of what is to be repaired, or has been. */
export const repairPhotos = { ...doorPhotoField, placeholder: '上传照片' } as const
