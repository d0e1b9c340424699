import { api } from '@/api'
import { toText } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import { usePageQuery } from '@/runtime'
import { defaultCommunityId, useCommunityIdGetter } from './community'

/** Loads the community whose name appears on an article page. Shows no error if the request fails. */
export function useCommunityOfArticle() {
  const getCommunityId = useCommunityIdGetter()
  return useAsyncData(() => api.owner.getListDetail({ small_area_id: getCommunityId() || defaultCommunityId }), {
    acceptAnySuccessCode: true,
    errorMessage: false,
    reloadOnShow: true,
    optional: true,
  })
}

/** Loads the discussion or activity whose ID is in the page URL, with its comments and likes. */
export function usePostWithComments() {
  const { id } = usePageQuery()
  return useAsyncData(
    async () => {
      const reply = await api.owner.getDistxtDetail({ id })
      const post = reply.data?.distxt
      // Comments and likes are useless without the post, so treat a reply without it as empty.
      if (!post) return { ...reply, data: undefined }
      // `distxt` already contains the post. Setting it again only tells TypeScript that the post exists.
      return { ...reply, data: { ...reply.data, distxt: post } }
    },
    { acceptAnySuccessCode: true, errorMessage: false, reloadOnShow: true },
  )
}

/** Returns the date without the time: "2026-12-23" for "2026-12-23 16:20". */
export const getDatePart = (dateAndTime: string | undefined) => toText(dateAndTime).split(' ')[0]
