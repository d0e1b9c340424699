import { ok, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { addresses, contracts, drivers, driverStatus } from '../../data/freightPeople.ts'
import { notifyAboutDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'

const findAddress = (userId: number, id: unknown) =>
  addresses.find((address) => address.user_id === userId && address.id === Number(id))

const findDriverProfile = (userId: number) => drivers.find(({ user_id }) => user_id === userId)
/** Returns the profile of an approved driver. Returns undefined for all other users. */
const findApprovedDriverProfile = ({ id, record }: Person) =>
  record.is_sj === driverStatus.approved ? findDriverProfile(id) : undefined

/** Labels of the fields that an address must have. */
const requiredAddressFields = { city: '地址', user: '联系人', phone: '联系电话' }

/** Labels of the fields that a driver's profile must have. */
const requiredProfileFields = {
  staff_name: '承运人',
  phone: '电话',
  car_num: '车辆牌照',
  card_a: '身份证正面',
  card_b: '身份证背面',
  jiashi: '驾驶证',
  xingshi: '行驶证',
}

/** Returns the label of the first required field that is empty, or undefined if all fields are filled. */
function findMissingFieldLabel(fields: Fields, requiredFields: Record<string, string>) {
  const [, label] = Object.entries(requiredFields).find(([name]) => !fields[name]) ?? []
  return label
}

/** The profile fields that drivers can still change after their approval. */
const editableProfileFields = [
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

/** Approves or rejects an application to become a driver. In production, the operator does this. */
export function decideDriverApplication({ id, status }: Fields) {
  const person = findPersonById(id)
  if (person?.record.is_sj !== driverStatus.pending) return refuse('这份申请不在审核中')
  const isApproved = Number(status) === driverStatus.approved
  person.record.is_sj = isApproved ? driverStatus.approved : 0
  const nextPage = isApproved ? 'driverorderIndex' : 'drverorderApply'
  notifyAboutDecision(person.id, '司机申请', isApproved, `/pages/my/driverorder/${nextPage}`)
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/** Address books and contracts of merchants, and profiles of drivers. */
export const freightPeopleArea: Area = {
  door: {
    getUserHt: requireLogin((_fields, { me }) => {
      const ownContracts = contracts.filter(({ user_id }) => user_id === me.id)
      return ok(ownContracts.map(({ id, title }) => ({ id, title })))
    }),
    getUserAdd: requireLogin(({ type }, { me }) =>
      ok(addresses.filter((address) => address.user_id === me.id && address.type === Number(type))),
    ),
    makeUserAdd: requireLogin((fields, { me }) => {
      const missingLabel = findMissingFieldLabel(fields, requiredAddressFields)
      if (missingLabel) return refuse(`请填写${missingLabel}`)
      const texts = pickTrimmedStrings(fields, ['city', 'city_detail', 'user', 'phone'])
      const addressFields = { ...texts, address: `${texts.city} ${texts.city_detail}`.trim() }
      if (!fields.id) {
        const type = Number(fields.type) === 1 ? 1 : 2
        addresses.push({ ...addressFields, id: nextId(addresses), user_id: me.id, type })
        return ok(null, '添加成功')
      }
      const address = findAddress(me.id, fields.id)
      if (!address) return refuse('没有找到地址')
      Object.assign(address, addressFields)
      return ok(null, '修改成功')
    }),
    getUserDel: requireLogin(({ id }, { me }) => {
      const address = findAddress(me.id, id)
      if (!address) return refuse('没有找到地址')
      addresses.splice(addresses.indexOf(address), 1)
      return ok(null, '删除成功')
    }),
    applySj: requireLogin((fields, { me, request }) => {
      if (me.record.is_sj === driverStatus.approved) return refuse('您已经是司机了')
      if (me.record.is_sj === driverStatus.pending) return refuse('申请正在审核中')
      const missingLabel = findMissingFieldLabel(fields, requiredProfileFields)
      if (missingLabel) return refuse(`请填写${missingLabel}`)
      const newProfile = pickTrimmedStrings(fields, [...editableProfileFields, 'staff_name', 'phone'])
      // After a rejection, the profile from the earlier application still exists.
      const oldProfile = findDriverProfile(me.id)
      if (oldProfile) Object.assign(oldProfile, newProfile)
      else drivers.push({ ...newProfile, user_id: me.id })
      me.record.is_sj = driverStatus.pending
      const applicant = me.record.user_nickname || me.mobile
      const { approved, rejected } = driverStatus
      logApprovalLinks(request, `${applicant} applies as a driver`, `driver?id=${me.id}`, approved, rejected)
      return ok()
    }),
    staffInfo: requireLogin((_fields, { me }) => {
      const profile = findApprovedDriverProfile(me)
      return profile ? ok(profile) : refuse('您还不是司机')
    }),
    upStaffInfo: requireLogin((fields, { me }) => {
      const profile = findApprovedDriverProfile(me)
      if (!profile) return refuse('您还不是司机')
      const missingLabel = findMissingFieldLabel(fields, requiredProfileFields)
      if (missingLabel) return refuse(`请填写${missingLabel}`)
      Object.assign(profile, pickTrimmedStrings(fields, editableProfileFields))
      return ok()
    }),
  },
}
