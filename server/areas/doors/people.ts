import { ok, requireLogin, type Area } from '../../area.ts'
import { doorSuppliers } from '../../data/doors.ts'

/** Buys from all suppliers through one account. */
const tradingCompany = { person: 123, shop: 19 }
export const isTradingCompany = (person: number) => person === tradingCompany.person

type Staff = 'managers' | 'salesmen' | 'drivers'
const employer = (person: number, role: Staff) => doorSuppliers.find((one) => one[role].includes(person))
export const isStaff = (person: number, role: Staff, shop: unknown) =>
  doorSuppliers.some((one) => one.id === Number(shop) && one[role].includes(person))

const role = (name: Staff) =>
  requireLogin((_fields, { me }) => {
    const shop = employer(me.id, name)
    return ok(null, { auth: Number(Boolean(shop)), merchant_message_id: shop?.id ?? 0 })
  })

/** Who somebody is for the suppliers of doors. */
export const doorPeopleArea: Area = {
  door: {
    checkUserAuth: role('salesmen'),
    isChStaff: role('drivers'),
    isMerchant: role('managers'),
    checkIsMaoyis: requireLogin((_fields, { me }) => ok({ is_mao: Number(isTradingCompany(me.id)) })),
    userInfo: requireLogin((_fields, { me }) => ok({ id: me.id })),
  },
}
