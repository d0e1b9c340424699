import { ok, refuse, requireLogin, pickTexts, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { addresses, contracts, drivers } from '../../data/freightPeople.ts'
import { notifyAboutDecision } from '../../data/notices.ts'
import { findPersonById } from '../../data/people.ts'

const addressOf = (user: number, id: unknown) => addresses.find((one) => one.user_id === user && one.id === Number(id))

const wanted = { city: '地址', user: '联系人', phone: '联系电话' }

const driverOf = (user: number) => drivers.find(({ user_id }) => user_id === user)

const papers = {
  staff_name: '承运人',
  phone: '电话',
  car_num: '车辆牌照',
  card_a: '身份证正面',
  card_b: '身份证背面',
  jiashi: '驾驶证',
  xingshi: '行驶证',
}
/** What a request lacks, in words. */
const lacks = (fields: Fields, needed: Record<string, string>) =>
  Object.entries(needed).find(([name]) => !fields[name])?.[1]

const textFields = [
  'chengyundanwei',
  'car_num',
  'car_numb',
  'card_a',
  'card_b',
  'jiashi',
  'xingshi',
  'car',
  'other',
] as const

const [applied, approved, refused] = [1, 2, 3]

/** The operator's answer to somebody who wants to drive freight. */
export function decideDriver({ id, status }: Fields) {
  const person = findPersonById(id)
  if (person?.record.is_sj !== applied) return refuse('这份申请不在审核中')
  const yes = Number(status) === approved
  person.record.is_sj = yes ? approved : 0
  notifyAboutDecision(
    person.id,
    '司机申请',
    yes,
    `/pages/my/driverorder/${yes ? 'driverorderIndex' : 'drverorderApply'}`,
  )
  return ok(null, yes ? '已通过' : '已拒绝')
}

/** Who sends, gets and drives freight. */
export const freightPeopleArea: Area = {
  door: {
    getUserHt: requireLogin((_fields, { me }) =>
      ok(contracts.filter(({ user_id }) => user_id === me.id).map(({ id, title }) => ({ id, title }))),
    ),
    getUserAdd: requireLogin(({ type }, { me }) =>
      ok(addresses.filter((one) => one.user_id === me.id && one.type === Number(type))),
    ),
    makeUserAdd: requireLogin((fields, { me }) => {
      const missing = lacks(fields, wanted)
      if (missing) return refuse(`请填写${missing}`)
      const texts = pickTexts(fields, ['city', 'city_detail', 'user', 'phone'])
      const told = { ...texts, address: `${texts.city} ${texts.city_detail}`.trim() }
      if (!fields.id) {
        const type = Number(fields.type) === 1 ? 1 : 2
        addresses.push({ ...told, id: nextId(addresses), user_id: me.id, type })
        return ok(null, '添加成功')
      }
      const old = addressOf(me.id, fields.id)
      if (!old) return refuse('没有找到地址')
      Object.assign(old, told)
      return ok(null, '修改成功')
    }),
    getUserDel: requireLogin(({ id }, { me }) => {
      const old = addressOf(me.id, id)
      if (!old) return refuse('没有找到地址')
      addresses.splice(addresses.indexOf(old), 1)
      return ok(null, '删除成功')
    }),
    applySj: requireLogin((fields, { me, request }) => {
      if (me.record.is_sj === approved) return refuse('您已经是司机了')
      if (me.record.is_sj === applied) return refuse('申请正在审核中')
      const missing = lacks(fields, papers)
      if (missing) return refuse(`请填写${missing}`)
      const told = pickTexts(fields, [...textFields, 'staff_name', 'phone'])
      const old = driverOf(me.id)
      if (old) Object.assign(old, told)
      else drivers.push({ ...told, user_id: me.id })
      me.record.is_sj = applied
      const who = me.record.user_nickname || me.mobile
      logApprovalLinks(request, `${who} applies as a driver`, `driver?id=${me.id}`, approved, refused)
      return ok()
    }),
    staffInfo: requireLogin((_fields, { me }) => {
      const driver = me.record.is_sj === approved && driverOf(me.id)
      return driver ? ok(driver) : refuse('您还不是司机')
    }),
    upStaffInfo: requireLogin((fields, { me }) => {
      const driver = me.record.is_sj === approved && driverOf(me.id)
      if (!driver) return refuse('您还不是司机')
      const missing = lacks(fields, papers)
      if (missing) return refuse(`请填写${missing}`)
      Object.assign(driver, pickTexts(fields, textFields))
      return ok()
    }),
  },
}
