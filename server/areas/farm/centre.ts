import { ok, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, table } from '../../tables.ts'
import { feeders, findOwnedFarmId, getFarmRole, vets } from '../../data/farmPeople.ts'

/** Who works for a farm is its owner's business alone. */
const forOwner = <Answer>(answer: (fields: Fields, farm: number) => Reply<Answer, string>) =>
  requireLogin((fields, { me }) => {
    const farm = findOwnedFarmId(me.id)
    return farm ? answer(fields, farm) : refuse('您还没有牛场')
  })

const faultOf = (name: unknown, phone: unknown) => {
  if (!name) return '请输入名称'
  return String(phone).length === 11 ? undefined : '请输入正确的手机号'
}

const loanApplications = table('farmLoans', (): { id: number; user_id: number; asked: Fields }[] => [])
const loanNeeds = [
  'loan_name',
  'loan_mobile',
  'loan_money',
  'loan_a',
  'loan_b',
  'loan_c',
  'loan_d',
  'loan_e',
  'loan_f',
  'loan_g',
  'loan_h',
]

/** What people are on a farm, those who work for it, and loans to farmers. */
export const farmCentreArea: Area = {
  cattel: {
    checkAuth: requireLogin((_fields, { me }) => ok({ auth: getFarmRole(me) })),
    applyLoanNiu: requireLogin(({ token, ...asked }, { me }) => {
      if (loanNeeds.some((name) => !asked[name])) return refuse('申请内容不完整')
      if (loanApplications.some(({ user_id }) => user_id === me.id)) return refuse('您的申请正在审核中')
      loanApplications.push({ id: nextId(loanApplications), user_id: me.id, asked })
      return ok()
    }),
  },
  manage: {
    getSiliaolist: forOwner((_fields, farm) => ok(feeders.filter((one) => one.farm === farm))),
    shouyiList: forOwner((_fields, farm) =>
      ok(vets.find((one) => one.farm === farm) ?? { shouyi_name: '', shouyi_phone: '' }),
    ),
    addmanager: forOwner(({ boss_name, phone }, farm) => {
      const fault = faultOf(boss_name, phone)
      if (fault) return refuse(fault)
      if (feeders.some((one) => one.farm === farm && one.phone === String(phone))) return refuse('这个人已经是管理员了')
      feeders.push({ id: nextId(feeders), farm, boss_name: String(boss_name), phone: String(phone) })
      return ok()
    }),
    editmanager: forOwner(({ id, boss_name, phone }, farm) => {
      const found = feeders.find((one) => one.farm === farm && one.id === Number(id))
      if (!found) return refuse('没有找到这位管理员')
      const fault = faultOf(boss_name, phone)
      if (fault) return refuse(fault)
      Object.assign(found, { boss_name: String(boss_name), phone: String(phone) })
      return ok()
    }),
    delManage: forOwner(({ id }, farm) => {
      const at = feeders.findIndex((one) => one.farm === farm && one.id === Number(id))
      if (at < 0) return refuse('没有找到这位管理员')
      feeders.splice(at, 1)
      return ok()
    }),
    editShouyi: forOwner(({ id, shouyi_name, shouyi_phone }, farm) => {
      const fault = faultOf(shouyi_name, shouyi_phone)
      if (fault) return refuse(fault)
      const own = vets.find((one) => one.farm === farm)
      if (id && own?.id !== Number(id)) return refuse('没有找到这位兽医')
      if (!id && own) return refuse('已经有兽医了')
      const vet = { shouyi_name: String(shouyi_name), shouyi_phone: String(shouyi_phone) }
      if (own) Object.assign(own, vet)
      else vets.push({ id: nextId(vets), farm, ...vet })
      return ok()
    }),
  },
}
