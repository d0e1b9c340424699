/*
 * Serves the farm owner's management requests and lets any logged-in user look up their role or
 * apply for a loan. The owner's methods go through `requireFarmOwner`, which takes the farm ID
 * from the logged-in user rather than from the request, so that the lookups below stay within that
 * farm. The handlers check their input first and change the shared tables last, so a refused
 * request leaves the tables as they were.
 */
import { ok, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { farmAdmins, farmVets, findOwnedFarmId, getFarmRole } from '../../data/farmPeople.ts'
import { nextId, table } from '../../tables.ts'

/** Wraps a request handler so that only farm owners can call it, and passes the farm's ID to the handler. */
const requireFarmOwner = <Data>(handler: (params: Fields, farmId: number) => Reply<Data, string>) =>
  requireLogin((params, { me }) => {
    const farmId = findOwnedFarmId(me.id)
    return farmId ? handler(params, farmId) : refuse('您还没有牛场')
  })

/** Returns an error message if the name is missing or the phone number doesn't have 11 digits. */
function findContactDetailsError(name: unknown, phone: unknown) {
  // A missing phone number becomes the 9-character text "undefined" and so fails the length check.
  if (!name) return '请输入名称'
  return String(phone).length === 11 ? undefined : '请输入正确的手机号'
}

/**
 * Matching the farm as well as the ID keeps an owner from editing or deleting another farm's
 * admin.
 */
const findFarmAdmin = (farmId: number, adminId: unknown) =>
  farmAdmins.find(({ id, farm }) => farm === farmId && id === Number(adminId))
const findFarmVet = (farmId: number) => farmVets.find(({ farm }) => farm === farmId)

const loanApplications = table('farmLoans', (): { id: number; user_id: number; fields: Fields }[] => [])
const requiredLoanFields = [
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
] as const

/** API methods for the user's role on a farm, for the farm's admins and vet, and for loan applications. */
export const farmCentreArea: Area = {
  cattel: {
    checkAuth: requireLogin((_params, { me }) => ok({ auth: getFarmRole(me) })),
    applyLoanNiu: requireLogin(({ token, ...fields }, { me }) => {
      if (requiredLoanFields.some((name) => !fields[name])) return refuse('申请内容不完整')
      // Each user can have one stored application, whatever its fields contain.
      if (loanApplications.some(({ user_id }) => user_id === me.id)) return refuse('您的申请正在审核中')
      // `fields` no longer contains the login token, which the parameter list has split off.
      loanApplications.push({ id: nextId(), user_id: me.id, fields })
      return ok()
    }),
  },
  manage: {
    getSiliaolist: requireFarmOwner((_params, farmId) => ok(farmAdmins.filter(({ farm }) => farm === farmId))),
    shouyiList: requireFarmOwner((_params, farmId) => ok(findFarmVet(farmId) ?? { shouyi_name: '', shouyi_phone: '' })),
    addmanager: requireFarmOwner(({ boss_name, phone }, farmId) => {
      const error = findContactDetailsError(boss_name, phone)
      if (error) return refuse(error)
      // The same phone number may still be an admin of a different farm.
      const isAlreadyAdmin = farmAdmins.some((admin) => admin.farm === farmId && admin.phone === String(phone))
      if (isAlreadyAdmin) return refuse('这个人已经是管理员了')
      farmAdmins.push({ id: nextId(), farm: farmId, boss_name: String(boss_name), phone: String(phone) })
      return ok()
    }),
    editmanager: requireFarmOwner(({ id, boss_name, phone }, farmId) => {
      const admin = findFarmAdmin(farmId, id)
      if (!admin) return refuse('没有找到这位管理员')
      const error = findContactDetailsError(boss_name, phone)
      if (error) return refuse(error)
      // Changes the stored record in place, so the admin keeps their ID and farm.
      Object.assign(admin, { boss_name: String(boss_name), phone: String(phone) })
      return ok()
    }),
    delManage: requireFarmOwner(({ id }, farmId) => {
      const admin = findFarmAdmin(farmId, id)
      if (!admin) return refuse('没有找到这位管理员')
      farmAdmins.splice(farmAdmins.indexOf(admin), 1)
      return ok()
    }),
    editShouyi: requireFarmOwner(({ id, shouyi_name, shouyi_phone }, farmId) => {
      const error = findContactDetailsError(shouyi_name, shouyi_phone)
      if (error) return refuse(error)
      const currentVet = findFarmVet(farmId)
      // An ID means editing, so it must be that of the farm's present vet. Without an ID the
      // request adds a vet, which works only while the farm has none.
      if (id && currentVet?.id !== Number(id)) return refuse('没有找到这位兽医')
      if (!id && currentVet) return refuse('已经有兽医了')
      const newDetails = { shouyi_name: String(shouyi_name), shouyi_phone: String(shouyi_phone) }
      if (currentVet) Object.assign(currentVet, newDetails)
      else farmVets.push({ id: nextId(), farm: farmId, ...newDetails })
      return ok()
    }),
  },
}
