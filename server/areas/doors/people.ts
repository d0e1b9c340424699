import { ok, requireLogin, type Area } from '../../area.ts'
import { doorSuppliers } from '../../data/doors.ts'

/** User id of the trading company's owner. The company buys from all suppliers through one account. */
const tradingCompanyOwnerId = 123
export const isTradingCompanyOwner = (personId: number) => personId === tradingCompanyOwnerId

/** Jobs of a door supplier's employees. */
type StaffRole = 'managers' | 'salesmen' | 'drivers'

/** Whether the user works for the given supplier in the given role. */
export const isStaffOfSupplier = (personId: number, role: StaffRole, supplierId: unknown) =>
  doorSuppliers.some((supplier) => supplier.id === Number(supplierId) && supplier[role].includes(personId))

/**
 * Creates an API method that tells users whether they work in the given role, and for which supplier. If the request
 * names a supplier, the method only checks this one.
 */
const createStaffRoleCheck = (role: StaffRole) =>
  requireLogin(({ merchant_message_id: supplierId }, { me }) => {
    const suppliers = supplierId ? doorSuppliers.filter(({ id }) => id === Number(supplierId)) : doorSuppliers
    const employer = suppliers.find((supplier) => supplier[role].includes(me.id))
    const result = { auth: employer ? 1 : 0, merchant_message_id: employer?.id ?? 0 }
    // The app expects the result in the reply's `msg`, not in `data`.
    return ok(null, result)
  })

/** API methods that tell users which roles they have in the door trade. */
export const doorPeopleArea: Area = {
  door: {
    checkUserAuth: createStaffRoleCheck('salesmen'),
    isChStaff: createStaffRoleCheck('drivers'),
    isMerchant: createStaffRoleCheck('managers'),
    checkIsMaoyis: requireLogin((_fields, { me }) => ok({ is_mao: isTradingCompanyOwner(me.id) ? 1 : 0 })),
    userInfo: requireLogin((_fields, { me }) => ok({ id: me.id })),
  },
}
