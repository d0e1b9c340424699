import { arrayOrEmpty, parseJson, toText } from '@/common/coerce'
import { formatTime, timeP } from '@/common/time'
import { push, usePageQuery } from '@/runtime'
import type { PublicationRecord } from './replies'

/** A resident's publication with its pictures as an array. The server returns them as a string. */
export type Publication = Omit<PublicationRecord, 'title_img'> & { title_img: string[] }

/** What residents can publish: interest groups, tips for parents and good deeds. The keys are values of `cate_id`. */
const categoryTitles: Record<string, string> = { 4: '兴趣团体', 5: '家长锦囊', 1: '好人好事' }

/** Returns the title of a publication category. Unknown categories count as interest groups. */
export const getPublicationCategoryTitle = (cate_id?: string) => categoryTitles[cate_id ?? ''] ?? categoryTitles[4]!

/** Returns whether a category contains interest groups. Only these have a deadline and a contact person. */
export const isInterestGroup = (categoryTitle?: string) => categoryTitle === categoryTitles[4]

/** Labels for the review status of a publication, with the CSS class for their colour. */
export const reviewStatusLabels: Record<string, readonly [label: string, cssClass: string]> = {
  1: ['审核通过', 'ok'],
  2: ['审核未通过', 'bad'],
  3: ['审核中', 'wait'],
}

/** Converts the pictures of a publication to an array. The server returns a string with a comma before each path. */
export const parsePublication = (record: PublicationRecord): Publication => ({
  ...record,
  title_img: toText(record.title_img).split(',').slice(1).filter(Boolean),
})

/** Returns the publication that the previous page has passed in the URL, or an empty one. */
export function getPublicationFromUrl(): Publication {
  const { details } = usePageQuery()
  const publication: Partial<Publication> = parseJson<Publication>(details) ?? {}
  return { ...publication, title_img: arrayOrEmpty<string>(publication.title_img) }
}

/** Returns the next full hour, which is the default deadline of an interest group. */
export const getNextFullHour = (now = Date.now()) => formatTime(now / 1000 + 3600, 'YYYY-MM-DD hh:00')

/** Returns the deadline for joining an interest group. */
export const getInterestGroupDeadline = ({ end_time }: Publication) => (end_time ? timeP(end_time) : getNextFullHour())

const pageFolder = 'pages/userModule/community/businessCommittee'

export const openPublication = (publication: Publication, communityId: string | number, categoryTitle: string) =>
  push(`${pageFolder}/interestGroupDetail`, {
    shop_id: communityId,
    title: categoryTitle,
    articleId: publication.id,
    details: JSON.stringify(publication),
  })

/** Opens the form for a publication. Pass an empty object to create a new one. */
export const openPublicationForm = (
  publication: Publication | Record<never, never>,
  query: { shop_id: string | number; title: string; cate_id?: string },
) => push(`${pageFolder}/interestGroupPub`, { ...query, details: JSON.stringify(publication) })
