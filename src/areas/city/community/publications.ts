import { arrayOrEmpty, parseJson, toText } from '@/common/coerce'
import { formatTime, timeP } from '@/common/time'
import { push, usePageQuery } from '@/runtime'
import type { PublicationRecord } from './replies'

/** A resident's publication. Unlike in the server's record, the picture paths are an array. */
export type Publication = Omit<PublicationRecord, 'title_img'> & { title_img: string[] }

const interestGroupTitle = '兴趣团体'
/** Titles of the other categories, keyed by category ID: tips for parents and good deeds. */
const otherCategoryTitles: Record<string, string> = { 5: '家长锦囊', 1: '好人好事' }

/** Returns the title of a publication category. Unknown categories are treated as interest groups. */
export const getPublicationCategoryTitle = (categoryId = '') => otherCategoryTitles[categoryId] ?? interestGroupTitle

/** Returns whether a category is for interest groups. Only interest groups have a deadline and a contact person. */
export const isInterestGroupCategory = (categoryTitle?: string) => categoryTitle === interestGroupTitle

/** The label for each review status of a publication, and the CSS class that colours the label. */
export const reviewStatusLabels: Record<string, readonly [label: string, cssClass: string]> = {
  1: ['审核通过', 'ok'],
  2: ['审核未通过', 'bad'],
  3: ['审核中', 'wait'],
}

/** Converts the server's picture paths, such as ",/a.jpg,/b.jpg", to an array. */
export function parsePublication(record: PublicationRecord): Publication {
  // The first item is the empty string before the first comma.
  const [, ...picturePaths] = toText(record.title_img).split(',')
  return { ...record, title_img: picturePaths.filter(Boolean) }
}

/** Returns the publication that the previous page has passed in the page URL as JSON, or an empty publication. */
export function getPublicationFromUrl(): Publication {
  const { details: publicationJson } = usePageQuery()
  const publication: Partial<Publication> = parseJson<Publication>(publicationJson) ?? {}
  return { ...publication, title_img: arrayOrEmpty<string>(publication.title_img) }
}

/** Formats the start of the next hour: "2026-12-23 17:00" at 16:20. */
export function formatNextFullHour(now = Date.now()) {
  const inOneHour = now / 1000 + 3600
  return formatTime(inOneHour, 'YYYY-MM-DD hh:00')
}

/** Formats the deadline for joining an interest group. Suggests the next full hour for groups without a deadline. */
export const formatInterestGroupDeadline = ({ end_time }: Publication) =>
  end_time ? timeP(end_time) : formatNextFullHour()

const pageFolder = 'pages/userModule/community/businessCommittee'

/** Opens a publication. Passes the whole publication in the URL, because the page doesn't load it from the server. */
export const openPublication = (publication: Publication, communityId: string | number, categoryTitle: string) =>
  push(`${pageFolder}/interestGroupDetail`, {
    shop_id: communityId,
    title: categoryTitle,
    articleId: publication.id,
    details: JSON.stringify(publication),
  })

/** Opens the form for editing a publication. Pass an empty object to create a new publication. */
export const openPublicationForm = (
  publication: Publication | Record<never, never>,
  query: { shop_id: string | number; title: string; cate_id?: string },
) => push(`${pageFolder}/interestGroupPub`, { ...query, details: JSON.stringify(publication) })
