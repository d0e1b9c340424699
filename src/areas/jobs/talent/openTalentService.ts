import { push } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import type { TalentService } from './records'

const conditionsPage = 'pages/userModule/talent/index/comSee'
const subServicesPage = 'pages/userModule/talent/index/ctwolist'
const applicationPage = 'pages/userModule/talent/index/commonMould'

const transportServiceId = 51
/** IDs of sub-services without an application form. Their page only shows the conditions. */
const conditionsOnlyServiceIds = [transportServiceId, 69, 70, 73]

/** Functions that choose which page to open for a service, keyed by the list in which the user tapped the service. */
export const servicePageRules = {
  allServices({ id, title, upper: subServices }: TalentService) {
    const isTransportService = Number(id) === transportServiceId || title === '交通'
    if (isTransportService) return conditionsPage
    return subServices?.length ? subServicesPage : applicationPage
  },
  subServices: ({ id }: TalentService) =>
    conditionsOnlyServiceIds.includes(Number(id)) ? conditionsPage : applicationPage,
  policies: () => conditionsPage,
} satisfies Record<string, (service: TalentService) => PagePath>

/** Opens the page for a talent portal service that the user has tapped in the given list. */
export function openTalentService(listName: keyof typeof servicePageRules, service: TalentService) {
  const getServicePage = servicePageRules[listName]
  return push(getServicePage(service), { classify_id: service.id })
}
