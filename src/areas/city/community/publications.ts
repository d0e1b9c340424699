import { arrayOrEmpty, parseJson, toText } from '@/common/coerce'
import { formatTime, timeP } from '@/common/time'
import { push, usePageQuery } from '@/runtime'
import type { PublicationRecord } from './replies'

/** As pages hand it on: its pictures are a list, and what is still being written may have a date text. */
export type Publication = Omit<PublicationRecord, 'title_img'> & { title_img: string[] }

/** What residents publish, by `cate_id`. */
const titles: Record<string, string> = { 4: '兴趣团体', 5: '家长锦囊', 1: '好人好事' }
export const titleOf = (cate_id?: string) => titles[cate_id ?? ''] ?? titles[4]!
/** One joins an interest group until a certain time, and calls somebody for it. */
export const isGroup = (title?: string) => title === titles[4]

export const reviewStates: Record<string, readonly [words: string, look: string]> = {
  1: ['审核通过', 'ok'],
  2: ['审核未通过', 'bad'],
  3: ['审核中', 'wait'],
}

/** The server puts a comma before each path. */
export const withPictures = (row: PublicationRecord): Publication => ({
  ...row,
  title_img: toText(row.title_img).split(',').slice(1).filter(Boolean),
})

/** The record that a page was opened with. */
export function handedOn(): Publication {
  const { details } = usePageQuery()
  const record = parseJson<Publication>(details) ?? {}
  return { ...record, title_img: arrayOrEmpty<string>((record as Partial<Publication>).title_img) }
}

/** The next full hour, as long as nobody has said until when. */
export const nextHour = (now = Date.now()) => formatTime(now / 1000 + 3600, 'YYYY-MM-DD hh:00')
export const deadlineOf = ({ end_time }: Publication) => (end_time ? timeP(end_time) : nextHour())

const folder = 'pages/userModule/community/businessCommittee'
export const openPublication = (row: Publication, shop_id: string | number, title: string) =>
  push(`${folder}/interestGroupDetail`, { shop_id, title, articleId: row.id, details: JSON.stringify(row) })
export const editPublication = (
  row: Publication | Record<never, never>,
  query: { shop_id: string | number; title: string; cate_id?: string },
) => push(`${folder}/interestGroupPub`, { ...query, details: JSON.stringify(row) })
