import { push } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import type { TalentService } from './records'

const conditionsPage = 'pages/userModule/talent/index/comSee'
const subServicesPage = 'pages/userModule/talent/index/ctwolist'
const applicationPage = 'pages/userModule/talent/index/commonMould'

/** Functions that choose the page for a service, keyed by the list in which the user has tapped the service. */
export const servicePageRules = {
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

/** Opens the page of a service that the user has tapped in the given list. */
export const openService = (listName: keyof typeof servicePageRules, service: TalentService) =>
  push(servicePageRules[listName](service), { classify_id: service.id })
