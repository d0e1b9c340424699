import { pageUrl } from '@/runtime'

/** Options that differ between the city forum and the village forum. */
export interface Forum {
  /** Tabs for the operator's news and for users' posts. The codes 1 and 2 have opposite meanings in the two forums. */
  tabs: readonly (readonly [postType: number, label: string])[]
  /** Error messages for posts without a title, content or category. */
  requiredMessages: { title: string; content: string; category: string }
  /** Maximum number of characters. */
  maxLength: { title?: number; content?: number }
  /** Additional validation of the title and the content. */
  isValidText?: (text: string) => boolean
  successMessage: string
  /** Page on which users can see whether their post was published. */
  statusPage?: `/${string}`
  /**
   * Whether the operator has to approve new posts. The success message mentions the approval, so it appears while the
   * form is still open.
   */
  isReviewed?: boolean
}

export const cityForum = {
  tabs: [
    [2, '最新资讯'],
    [1, '本地论坛'],
  ],
  requiredMessages: { title: '请填写标题', content: '请填写发布信息', category: '请选择类型' },
  maxLength: { title: 20 },
  successMessage: '发布成功',
  statusPage: pageUrl('pages/userModule/samecity/myDynamic'),
} as const satisfies Forum

export const villageForum = {
  tabs: [
    [1, '最新资讯'],
    [2, 'Ilvaro论坛'],
  ],
  requiredMessages: { title: '标题不能为空', content: '请填写内容', category: '请选择发布类型' },
  maxLength: { content: 2000 },
  isValidText: (text) => text !== ' ',
  successMessage: '发布成功，等待审核',
  isReviewed: true,
} as const satisfies Forum
