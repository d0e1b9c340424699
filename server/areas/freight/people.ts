import { logApprovalLinks } from '../../approvalLinks.ts'
import { ok, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import {
  addresses,
  addressType,
  contracts,
  drivers,
  driverStatus,
  findDriverProfile,
} from '../../data/freightPeople.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { nextId } from '../../tables.ts'

const findFreightAddress = (userId: number, id: unknown) =>
  addresses.find((address) => address.user_id === userId && address.id === Number(id))

/** Returns a driver's profile, or undefined if the operator hasn't approved this person as a driver. */
function findApprovedDriverProfile({ id, record }: Person) {
  const isApproved = record.is_sj === driverStatus.approved
  return isApproved ? findDriverProfile(id) : undefined
}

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
  for (const [name, label] of Object.entries(requiredFields)) {
    if (!fields[name]) return label
  }
  return undefined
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

/** Simulates the operator's decision on an application to become a driver, and notifies the applicant. */
export function decideDriverApplication({ id, status }: Fields) {
  const person = findPersonById(id)
  if (person?.record.is_sj !== driverStatus.pending) return refuse('这份申请不在审核中')
  const isApproved = Number(status) === driverStatus.approved
  // After a rejection, 0 lets the user apply again.
  person.record.is_sj = isApproved ? driverStatus.approved : 0
  // The notice opens the driver's home page, or the application form after a rejection.
  const noticePage = isApproved ? 'driverorderIndex' : 'drverorderApply'
  notifyApplicantOfDecision(person.id, '司机申请', isApproved, `/pages/my/driverorder/${noticePage}`)
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/** People and companies in freight orders: the merchants' address books and contracts, and the drivers' profiles. */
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
      const enteredFields = pickTrimmedStrings(fields, ['city', 'city_detail', 'user', 'phone'])
      const addressFields = {
        ...enteredFields,
        address: `${enteredFields.city} ${enteredFields.city_detail}`.trim(),
      }
      if (!fields.id) {
        const type = Number(fields.type) === addressType.sender ? addressType.sender : addressType.recipient
        addresses.push({ ...addressFields, id: nextId(), user_id: me.id, type })
        return ok(null, '添加成功')
      }
      const address = findFreightAddress(me.id, fields.id)
      if (!address) return refuse('没有找到地址')
      Object.assign(address, addressFields)
      return ok(null, '修改成功')
    }),
    getUserDel: requireLogin(({ id }, { me }) => {
      const address = findFreightAddress(me.id, id)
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
      // A user who applies again after a rejection already has a profile.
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
