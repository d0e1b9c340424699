import { ok, requireLogin, type Area } from '../../area.ts'
import { doorSuppliers } from '../../data/doors.ts'

const tradingCompanyOwnerId = 123
/** Whether the user owns the trading company, which buys from all suppliers through one account. */
export const isTradingCompany = (personId: number) => personId === tradingCompanyOwnerId

/** Jobs of a door supplier's employees. */
type StaffRole = 'managers' | 'salesmen' | 'drivers'

/** Whether the user works for the given supplier in the given role. */
export const isStaffOfSupplier = (personId: number, role: StaffRole, supplierId: unknown) =>
  doorSuppliers.some((supplier) => supplier.id === Number(supplierId) && supplier[role].includes(personId))

/** Creates an API method that tells users whether they have the given role, and for which supplier. */
const createRoleCheck = (role: StaffRole) =>
  requireLogin((_fields, { me }) => {
    const employer = doorSuppliers.find((supplier) => supplier[role].includes(me.id))
    return ok(null, { auth: employer ? 1 : 0, merchant_message_id: employer?.id ?? 0 })
  })

/** API methods that tell users which roles they have in the door trade. */
export const doorPeopleArea: Area = {
  door: {
    checkUserAuth: createRoleCheck('salesmen'),
    isChStaff: createRoleCheck('drivers'),
    isMerchant: createRoleCheck('managers'),
    checkIsMaoyis: requireLogin((_fields, { me }) => ok({ is_mao: isTradingCompany(me.id) ? 1 : 0 })),
    userInfo: requireLogin((_fields, { me }) => ok({ id: me.id })),
  },
}
