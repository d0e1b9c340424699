/**
 * Adds the parameters of `merchant.complaint` to the shared request types.
 */
declare module '@/api/replies' {
  interface RequestParams {
    'merchant.complaint': { complaint_content: string; complaint_img: string; complaint_uid: string }
  }
}
/**
 * Makes this file a module, so the declaration above extends the existing types.
 */
export {}
