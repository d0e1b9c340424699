import { pageUrl } from '@/runtime'

/**
 * The city's forum and that of the villages are one, but for what stands here. Each has news and a forum proper, which
 * the server counts the other way round.
 */
export interface Forum {
  /** Code and word of each kind, as the tabs stand. */
  kinds: readonly (readonly [code: number, text: string])[]
  /** What is said to whoever publishes without a title, without a text or without having chosen where. */
  missing: { title: string; content: string; where: string }
  /** Most signs of title and text. */
  most: { title?: number; content?: number }
  done: string
  /** Where one finds one's own posts, if they are there at once. */
  look?: `/${string}`
  /** The operator reads a post before others can, and whoever wrote it is told so while he is still there. */
  judged?: boolean
}

export const cityForum = {
  kinds: [
    [2, '最新资讯'],
    [1, '本地论坛'],
  ],
  missing: { title: '请填写标题', content: '请填写发布信息', where: '请选择类型' },
  most: { title: 20 },
  done: '发布成功',
  look: pageUrl('pages/userModule/samecity/myDynamic'),
} as const satisfies Forum

export const villageForum = {
  kinds: [
    [1, '最新资讯'],
    [2, 'Ilvaro论坛'],
  ],
  missing: { title: '标题不能为空', content: '请填写内容', where: '请选择发布类型' },
  most: { content: 2000 },
  done: '发布成功，等待审核',
  judged: true,
} as const satisfies Forum
