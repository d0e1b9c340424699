/*
 * Answers requests for epidemic news and lets one community staff account work through recorded
 * temperature cases. The staff handlers look a case up by ID, test its current status, and then
 * change the record inside the shared `epidemicCases` array, so later list and detail requests see
 * the new state. `doSomething`, `treat` and `cancelStatus` together define how a case may move
 * between statuses. A case has to be marked as high temperature before a hospital visit can be
 * recorded for it.
 */
import { EpidemicCaseStatus } from '../../../src/areas/city/epidemic/epidemicCaseStatus.ts'
import { InstitutionType } from '../../../src/areas/city/epidemic/institutionType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { epidemicArticles, epidemicCases, districts, institutions, provinces } from '../../data/epidemic.ts'
import { nowInSeconds } from '../../tables.ts'

/** User ID of 何老师, who follows up on abnormal temperatures in her community. */
const communityStaffUserId = 108
/** Error code for users who aren't community staff. It can't be 0, because that code means that there are no cases. */
const accessDeniedCode = 2
/**
 * `requireLogin` supplies `me`, so the user is compared before the handler runs. The handler
 * receives just the request parameters, not the user.
 */
const requireCommunityStaff = <Data, Msg, Params = Fields>(handler: (params: Params) => Reply<Data, Msg>) =>
  requireLogin((params: Params, { me }) =>
    me.id === communityStaffUserId ? handler(params) : refuse('您不是社区工作人员', accessDeniedCode),
  )

/**
 * `Number` lets "12" and 12 find the same case. A missing ID becomes NaN, which equals nothing, so
 * callers get undefined. The result is the stored object itself, and the handlers rely on that
 * when they modify it.
 */
const findEpidemicCase = (caseId: unknown) => epidemicCases.find(({ id }) => id === Number(caseId))
const createCaseNotFoundReply = () => refuse('没有找到这条记录')

const { unchecked, normalTemperature, highTemperature, treatedInHospital, notTreated } = EpidemicCaseStatus
/**
 * The new statuses that `doSomething` accepts, keyed by the current status. `treatedInHospital` is missing, because
 * only `treat` sets it, together with the details of the hospital visit.
 */
const allowedNextStatuses: Record<number, number[]> = {
  [unchecked]: [normalTemperature, highTemperature],
  [highTemperature]: [notTreated],
  [notTreated]: [unchecked],
}

/** News and infection numbers for everybody, and cases of high temperature for the community staff. */
export const epidemicArea: Area = {
  epidemic: {
    // The article bodies are left out here and come from `articleDetail`. The first article
    // supplies the update time, so the list must not be empty and its order matters.
    epidemicData: () =>
      ok({
        lastUpdateTime: epidemicArticles[0]!.create_time,
        article: epidemicArticles.map(({ content: _content, ...article }) => article),
        organization: institutions.find(({ type }) => type === InstitutionType.testing),
        vaccinum: institutions.find(({ type }) => type === InstitutionType.vaccination),
        cq: { total: { nowConfirm: 7, confirm: 702, heal: 689, dead: 6 }, children: districts },
        quanguo: provinces,
        chinaTotal: { nowConfirm: 316, noInfect: 1204, heal: 98720, dead: 4636 },
      }),
    organizationList: ({ type }) => ok(institutions.filter((institution) => institution.type === Number(type))),
    articleDetail({ id }) {
      const article = epidemicArticles.find((candidate) => candidate.id === Number(id))
      return article ? ok(article) : refuse('没有找到这篇文章')
    },

    epidemicList: requireCommunityStaff(({ status, page }) => {
      // Filters the full array, so the five counts don't depend on the requested page or status.
      const getCasesWithStatus = (wantedStatus: number) =>
        epidemicCases.filter((record) => record.status === wantedStatus)
      const pageOfCases = paginate(getCasesWithStatus(Number(status)), page, 15)
      return ok({
        street: { name: '桑溪街道' },
        community: { name: '槐花巷社区' },
        count1: getCasesWithStatus(1).length,
        count2: getCasesWithStatus(2).length,
        count3: getCasesWithStatus(3).length,
        count4: getCasesWithStatus(4).length,
        count5: getCasesWithStatus(5).length,
        Epidemic: pageOfCases.map(({ id, create_time, address }) => ({ id, create_time, address })),
      })
    }),
    epidemicDetail: requireCommunityStaff(({ id }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return createCaseNotFoundReply()
      const { status: _status, ...details } = epidemicCase
      return ok(details)
    }),
    doSomething: requireCommunityStaff(({ id, status }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return createCaseNotFoundReply()
      const newStatus = Number(status)
      // A status without an entry, such as `normalTemperature`, yields undefined and is refused.
      // Sending `highTemperature` twice also fails the second time, because that status leads only
      // to `notTreated`.
      if (!allowedNextStatuses[epidemicCase.status]?.includes(newStatus)) return refuse('这条记录已经处理过了')
      Object.assign(epidemicCase, { status: newStatus, verify_time: nowInSeconds() })
      // Only `notTreated` leads back to `unchecked` here, so this counts repeated checks.
      // `cancelStatus` also restores `unchecked`, but without counting.
      if (newStatus === unchecked) epidemicCase.do_num++
      return ok(null, '设置成功')
    }),
    treat: requireCommunityStaff(({ id, treat_time, treat_hospital, treat_result }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return createCaseNotFoundReply()
      // Accepting `treatedInHospital` lets staff submit the visit details again, which overwrites
      // the earlier ones. A `notTreated` case must first be reset and found abnormal again.
      const hadHighTemperature = [highTemperature, treatedInHospital].includes(epidemicCase.status)
      if (!hadHighTemperature) return refuse('复核异常的人员才能登记就诊')
      Object.assign(epidemicCase, { status: treatedInHospital, treat_time, treat_hospital, treat_result })
      return ok(null, '提交成功')
    }),
    cancelStatus: requireCommunityStaff(({ id }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return createCaseNotFoundReply()
      // Only the result of a check can be undone, not a case that has moved on to `notTreated` or
      // `treatedInHospital`.
      const isChecked = [normalTemperature, highTemperature].includes(epidemicCase.status)
      if (!isChecked) return refuse('这条记录不能撤销')
      epidemicCase.status = unchecked
      return ok(null, '撤销成功')
    }),
  },
}
