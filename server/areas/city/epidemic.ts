import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { articles, cases, districts, institutions, provinces } from '../../data/epidemic.ts'

/** 何老师 follows the cases of her community. */
const staff = 108
const forStaff = <Data, Msg, Asked = Fields>(handler: (fields: Asked) => Reply<Data, Msg>) =>
  requireLogin((fields: Asked, { me }) => (me.id === staff ? handler(fields) : refuse('您不是社区工作人员', 2)))

const caseOf = (id: unknown) => cases.find((one) => one.id === Number(id))
const unknown = () => refuse('没有找到这条记录')

/** Which state may follow which. A visit at the hospital comes with what was found there. */
const next: Record<number, number[]> = { 1: [2, 3], 3: [5], 5: [1] }

export const epidemicArea: Area = {
  epidemic: {
    epidemicData: () =>
      ok({
        lastUpdateTime: articles[0]!.create_time,
        article: articles.map(({ content: _content, ...head }) => head),
        organization: institutions.find(({ type }) => type === 1),
        vaccinum: institutions.find(({ type }) => type === 2),
        cq: { total: { nowConfirm: 7, confirm: 702, heal: 689, dead: 6 }, children: districts },
        quanguo: provinces,
        chinaTotal: { nowConfirm: 316, noInfect: 1204, heal: 98720, dead: 4636 },
      }),
    organizationList: ({ type }) => ok(institutions.filter((one) => one.type === Number(type))),
    articleDetail({ id }) {
      const article = articles.find((one) => one.id === Number(id))
      return article ? ok(article) : refuse('没有找到这篇文章')
    },

    epidemicList: forStaff(({ status, page }) => {
      const count = (wanted: number) => cases.filter((one) => one.status === wanted).length
      return ok({
        street: { name: '桑溪街道' },
        community: { name: '槐花巷社区' },
        count1: count(1),
        count2: count(2),
        count3: count(3),
        count4: count(4),
        count5: count(5),
        Epidemic: paginate(
          cases.filter((one) => one.status === Number(status)),
          page,
          15,
        ).map(({ id, create_time, address }) => ({ id, create_time, address })),
      })
    }),
    epidemicDetail: forStaff(({ id }) => {
      const found = caseOf(id)
      if (!found) return unknown()
      const { status: _status, ...record } = found
      return ok(record)
    }),
    doSomething: forStaff(({ id, status }) => {
      const found = caseOf(id)
      if (!found) return unknown()
      if (!next[found.status]?.includes(Number(status))) return refuse('这条记录已经处理过了')
      Object.assign(found, { status: Number(status), verify_time: nowInSeconds() })
      if (found.status === 1) found.do_num++
      return ok(null, '设置成功')
    }),
    treat: forStaff(({ id, treat_time, treat_hospital, treat_result }) => {
      const found = caseOf(id)
      if (!found) return unknown()
      if (![3, 4].includes(found.status)) return refuse('复核异常的人员才能登记就诊')
      Object.assign(found, { status: 4, treat_time, treat_hospital, treat_result })
      return ok(null, '提交成功')
    }),
    cancelStatus: forStaff(({ id }) => {
      const found = caseOf(id)
      if (!found) return unknown()
      if (![2, 3].includes(found.status)) return refuse('这条记录不能撤销')
      found.status = 1
      return ok(null, '撤销成功')
    }),
  },
}
