/** Form field options for up to three photos of doors. The app asks before it removes a photo. */
export const doorPhotoField = {
  kind: 'pictures',
  maxCount: 3,
  previewOnTap: true,
  removalQuestion: '是否删除',
} as const

/** Form field options for photos of doors before or after a repair. */
export const repairPhotoField = { ...doorPhotoField, placeholder: '上传照片' } as const
