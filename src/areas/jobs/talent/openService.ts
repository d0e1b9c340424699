import { push } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import type { TalentService } from './records'

const conditionsPage = 'pages/userModule/talent/index/comSee'
const subServicesPage = 'pages/userModule/talent/index/ctwolist'
const applicationPage = 'pages/userModule/talent/index/commonMould'

/** Returns the page that a service opens. The rules depend on the list in which the user tapped the service. */
export const getServicePage = {
  allServices({ id, title, upper }: TalentService) {
    if (Number(id) === 51 || title === '交通') return conditionsPage
    return upper?.length ? subServicesPage : applicationPage
  },
  subServices({ id }: TalentService) {
    const hasOnlyConditions = [51, 69, 70, 73].includes(Number(id))
    return hasOnlyConditions ? conditionsPage : applicationPage
  },
  policies: () => conditionsPage,
} satisfies Record<string, (service: TalentService) => PagePath>

/** Opens a service that the user has tapped in one of the lists. */
export const openService = (listName: keyof typeof getServicePage, service: TalentService) =>
  push(getServicePage[listName](service), { classify_id: service.id })
