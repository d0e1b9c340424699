import { refuse, signedIn, type Fields, type Reply } from './area.ts'
import { farmOf, farmsOfVet } from './town/farmPeople.ts'
import type { Person } from './town/people.ts'

/** For what only who runs a farm may ask: its owner and its staff. What it gets is the farm's number. */
export const forFarm = <Answer, Words = string, Asked = Fields>(
  answer: (fields: Asked, farm: number, me: Person) => Reply<Answer, Words>,
) =>
  signedIn((fields: Asked, { me }) => {
    const farm = farmOf(me)
    return farm ? answer(fields, farm, me) : refuse('暂无权限')
  })

/** For what only vets may ask, with the farms that they look after. */
export const forVet = <Answer, Words = string, Asked = Fields>(
  answer: (fields: Asked, farms: number[], me: Person) => Reply<Answer, Words>,
) =>
  signedIn((fields: Asked, { me }) => {
    const farms = farmsOfVet(me)
    return farms.length ? answer(fields, farms, me) : refuse('暂无权限')
  })
