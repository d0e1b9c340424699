import { refuse, requireLogin, type Fields, type Reply } from './area.ts'
import { findManagedFarmId, getFarmIdsOfVet } from './data/farmPeople.ts'
import type { Person } from './data/people.ts'

/** Wraps a handler that only farm owners and their staff may call. The handler gets the ID of the user's farm. */
export const requireFarm = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, farmId: number, me: Person) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me }) => {
    const farmId = findManagedFarmId(me)
    return farmId ? handler(params, farmId, me) : refuse('暂无权限')
  })

/** Wraps a handler that only vets may call. The handler gets the IDs of the farms that the vet looks after. */
export const requireVet = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, farmIds: number[], me: Person) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me }) => {
    const farmIds = getFarmIdsOfVet(me)
    return farmIds.length ? handler(params, farmIds, me) : refuse('暂无权限')
  })
