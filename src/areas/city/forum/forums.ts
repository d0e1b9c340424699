import { pageUrl } from '@/runtime'
import { CityPostType, VillagePostType } from './postTypes'

/** Options that differ between the city forum and the village forum. */
export interface Forum {
  /** Tabs for the operator's news and for users' posts. */
  tabs: readonly (readonly [postType: number, label: string])[]
  /** Error messages for posts without a title, content or category. */
  requiredMessages: { title: string; content: string; category: string }
  /** Maximum number of characters in the title and in the content. */
  maxLength: { title?: number; content?: number }
  /** Returns whether a text is valid as a title or as content. */
  isValidText?: (text: string) => boolean
  successMessage: string
  /** Page where users can check whether their post was published. */
  statusPage?: `/${string}`
  /**
   * Whether the operator has to approve new posts. If so, the success message mentions the approval, and the form stays
   * open until users have had time to read the message.
   */
  isReviewed?: boolean
}

export const cityForum = {
  tabs: [
    [CityPostType.news, '最新资讯'],
    [CityPostType.userPost, '本地论坛'],
  ],
  requiredMessages: { title: '请填写标题', content: '请填写发布信息', category: '请选择类型' },
  maxLength: { title: 20 },
  successMessage: '发布成功',
  statusPage: pageUrl('pages/userModule/samecity/myDynamic'),
} as const satisfies Forum

export const villageForum = {
  tabs: [
    [VillagePostType.news, '最新资讯'],
    [VillagePostType.userPost, 'Ilvaro论坛'],
  ],
  requiredMessages: { title: '标题不能为空', content: '请填写内容', category: '请选择发布类型' },
  maxLength: { content: 2000 },
  isValidText: (text) => text !== ' ',
  successMessage: '发布成功，等待审核',
  isReviewed: true,
} as const satisfies Forum
