import { api } from '@/api'
import { toText } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import { usePageQuery } from '@/runtime'
import { defaultCommunityId, useCommunityId } from './community'

/** Loads the community whose name is shown above an article. */
export function useArticleCommunity() {
  const getCommunityId = useCommunityId()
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
      // Without the post, the page has nothing to show, even if the reply contains other data.
      return { ...reply, data: post && { ...reply.data, distxt: post } }
    },
    { acceptAnySuccessCode: true, errorMessage: false, reloadOnShow: true },
  )
}

/** Returns the date of a time such as "2026-12-23 16:20". */
export const getDatePart = (time: string | undefined) => toText(time).split(' ')[0]
