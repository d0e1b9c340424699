import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { articles, cases, districts, institutions, provinces } from '../../data/epidemic.ts'

/** ID of 何老师, who follows up on abnormal temperatures in her community. */
const communityStaffId = 108
const requireCommunityStaff = <Data, Msg, Params = Fields>(handler: (params: Params) => Reply<Data, Msg>) =>
  requireLogin((params: Params, { me }) =>
    me.id === communityStaffId ? handler(params) : refuse('您不是社区工作人员', 2),
  )

const findEpidemicCase = (caseId: unknown) => cases.find(({ id }) => id === Number(caseId))
const refuseUnknownCase = () => refuse('没有找到这条记录')

/**
 * Statuses that the staff can set, keyed by the current status. Status 4 is missing because `treat` sets it, together
 * with the results of the hospital visit.
 */
const nextStatuses: Record<number, number[]> = { 1: [2, 3], 3: [5], 5: [1] }

export const epidemicArea: Area = {
  epidemic: {
    epidemicData: () =>
      ok({
        lastUpdateTime: articles[0]!.create_time,
        article: articles.map(({ content: _content, ...article }) => article),
        organization: institutions.find(({ type }) => type === 1),
        vaccinum: institutions.find(({ type }) => type === 2),
        cq: { total: { nowConfirm: 7, confirm: 702, heal: 689, dead: 6 }, children: districts },
        quanguo: provinces,
        chinaTotal: { nowConfirm: 316, noInfect: 1204, heal: 98720, dead: 4636 },
      }),
    organizationList: ({ type }) => ok(institutions.filter((institution) => institution.type === Number(type))),
    articleDetail({ id }) {
      const article = articles.find((candidate) => candidate.id === Number(id))
      return article ? ok(article) : refuse('没有找到这篇文章')
    },

    epidemicList: requireCommunityStaff(({ status, page }) => {
      const getCasesWithStatus = (wantedStatus: number) => cases.filter((record) => record.status === wantedStatus)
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
      if (!epidemicCase) return refuseUnknownCase()
      const { status: _status, ...details } = epidemicCase
      return ok(details)
    }),
    doSomething: requireCommunityStaff(({ id, status }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return refuseUnknownCase()
      const newStatus = Number(status)
      if (!nextStatuses[epidemicCase.status]?.includes(newStatus)) return refuse('这条记录已经处理过了')
      Object.assign(epidemicCase, { status: newStatus, verify_time: nowInSeconds() })
      if (newStatus === 1) epidemicCase.do_num++
      return ok(null, '设置成功')
    }),
    treat: requireCommunityStaff(({ id, treat_time, treat_hospital, treat_result }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return refuseUnknownCase()
      if (![3, 4].includes(epidemicCase.status)) return refuse('复核异常的人员才能登记就诊')
      Object.assign(epidemicCase, { status: 4, treat_time, treat_hospital, treat_result })
      return ok(null, '提交成功')
    }),
    cancelStatus: requireCommunityStaff(({ id }) => {
      const epidemicCase = findEpidemicCase(id)
      if (!epidemicCase) return refuseUnknownCase()
      if (![2, 3].includes(epidemicCase.status)) return refuse('这条记录不能撤销')
      epidemicCase.status = 1
      return ok(null, '撤销成功')
    }),
  },
}
