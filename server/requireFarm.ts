import { refuse, requireLogin, type Fields, type Reply } from './area.ts'
import { findFarmId, getFarmIdsOfVet } from './data/farmPeople.ts'
import type { Person } from './data/people.ts'

/** For what only who runs a farm may ask: its owner and its staff. What it gets is the farm's number. */
export const requireFarm = <Answer, Words = string, Asked = Fields>(
  answer: (fields: Asked, farm: number, me: Person) => Reply<Answer, Words>,
) =>
  requireLogin((fields: Asked, { me }) => {
    const farm = findFarmId(me)
    return farm ? answer(fields, farm, me) : refuse('暂无权限')
  })

/** For what only vets may ask, with the farms that they look after. */
export const requireVet = <Answer, Words = string, Asked = Fields>(
  answer: (fields: Asked, farms: number[], me: Person) => Reply<Answer, Words>,
) =>
  requireLogin((fields: Asked, { me }) => {
    const farms = getFarmIdsOfVet(me)
    return farms.length ? answer(fields, farms, me) : refuse('暂无权限')
  })
