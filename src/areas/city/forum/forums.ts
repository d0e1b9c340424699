import { pageUrl } from '@/runtime'

/** What differs between the city forum and the village forum. Both contain the operator's news and users' posts. */
export interface Forum {
  /** Tabs for the two types of posts. The village forum uses the same codes as the city forum, but the other way round. */
  tabs: readonly (readonly [postType: number, label: string])[]
  /** Error messages for users who submit a post without a title, text or category. */
  requiredMessages: { title: string; content: string; category: string }
  /** Maximum number of characters. */
  maxLength: { title?: number; content?: number }
  /** Additional check of the title and the text. */
  isValidText?: (text: string) => boolean
  successMessage: string
  /** Page on which users can see whether their post was published. */
  statusPage?: `/${string}`
  /**
   * The operator has to approve new posts. The success message mentions this, so it appears before the form closes, not
   * afterwards.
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
