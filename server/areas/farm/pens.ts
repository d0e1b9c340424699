/*
 * Simulates the pen of a cattle market with two in-memory tables, one of animals and one of
 * truckloads. An animal moves through the states `added`, `inPen`, `selected` and `gone`, and its
 * `userId` is set while a user prepares a move. Each move takes two steps: the user first collects
 * animals in a waiting list, then confirms the move with the IDs of that whole list. Moves by
 * truck also save a truckload and write its ID on the animals, which is how a truckload finds its
 * animals later. Replies are built from copies without the internal fields.
 */
import {
  leftPenStatus,
  PenStatus,
  TruckBatchType,
  type MarketPenAnimal,
  type MarketTruckBatch,
} from '../../../src/areas/farm/pens/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { breeds, sampleFarmId } from '../../data/farm.ts'
import type { Person } from '../../data/people.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/**
 * An animal in the market's table, with the internal fields that `toMarketPenAnimal` removes from
 * replies.
 */
interface StoredAnimal extends MarketPenAnimal {
  id: number
  farmId: number
  /** ID of the user who is about to move the animal into or out of the pen. */
  userId?: number
  /** `added` animals are about to enter the pen, and `selected` ones are about to leave it. */
  state: 'added' | 'inPen' | 'selected' | 'gone'
  /** IDs of the truckloads with which the animal arrived and left. */
  arrivalBatchId?: number
  /**
   * Stays unset if the animal left without a truck, which is how `chulanlist` recognizes such
   * departures.
   */
  departureBatchId?: number
}
interface StoredBatch extends MarketTruckBatch {
  id: number
  farmId: number
  /**
   * A `TruckBatchType` value. It decides whether the animals are found by their arrival or their
   * departure.
   */
  type: number
}

const certificate = { dwjyhgzm: getPicturePath('scroll', 'green') }
const receiver = { detailed_address: '河湾肉牛合作社', nickname: '丁保田', phone: '13900000033' }

/**
 * Derives varied but repeatable values from the ID. For example, ID 21 gets the ear tag QH260021
 * and the weight 430 + 651 % 190 = 511. `fields` comes last, so it can replace any of these
 * values.
 */
function createSampleAnimal(
  id: number,
  state: StoredAnimal['state'],
  arrivedHoursAgo: number,
  fields: Partial<StoredAnimal> = {},
): StoredAnimal {
  // Animals that are still waiting have no certificate or arrival time, just like those from
  // `addArrivingAnimal`.
  const isAdded = state === 'added'
  return {
    id,
    farmId: sampleFarmId,
    state,
    good_name: breeds[id % breeds.length]!,
    niu_bianhao: `QH26${String(id).padStart(4, '0')}`,
    niu_color: id % 3 ? '母' : '公',
    niu_weight: String(430 + ((id * 31) % 190)),
    unit_price: '',
    good_img: getPicturePath(id % 2 ? 'cow' : 'ox', 'green'),
    create_time: isAdded ? '' : formatHoursAgo(arrivedHoursAgo),
    ...(isAdded ? { dwjyhgzm: '' } : certificate),
    ...fields,
  }
}
/** Sample fields of an animal that arrived by truck. Most are empty, because users only enter its breed and ear tag. */
const createSampleTruckedAnimalFields = (arrivalBatchId: number) => ({
  arrivalBatchId,
  niu_color: '',
  niu_weight: '',
  good_img: '',
})
/** Creates a sample animal for each ID from `firstId` to `lastId`. */
function createSampleAnimals(firstId: number, lastId: number, createAnimal: (id: number) => StoredAnimal) {
  // Both ends are included, so 33 to 35 gives three animals.
  const count = lastId - firstId + 1
  return Array.from({ length: count }, (_, index) => createAnimal(firstId + index))
}

/**
 * Truckload 1 brought animals 1 to 12, and the first six of them left again with truckload 3.
 * Animals 33 to 35 left one by one, so they have their own `chulan` and `address` instead of a
 * truckload. New animals are added at the end, and the lists rely on this order when they reverse
 * it to show the latest first.
 */
const animals = table('marketAnimals', (): StoredAnimal[] => [
  ...createSampleAnimals(1, 6, (id) =>
    createSampleAnimal(id, 'gone', 120, { ...createSampleTruckedAnimalFields(1), departureBatchId: 3 }),
  ),
  ...createSampleAnimals(7, 12, (id) => createSampleAnimal(id, 'inPen', 120, createSampleTruckedAnimalFields(1))),
  ...createSampleAnimals(13, 20, (id) => createSampleAnimal(id, 'inPen', 50, createSampleTruckedAnimalFields(2))),
  ...createSampleAnimals(21, 32, (id) =>
    createSampleAnimal(id, 'inPen', 54 - id, { unit_price: (13.2 + (id % 4) * 0.3).toFixed(1) }),
  ),
  ...createSampleAnimals(33, 35, (id) =>
    createSampleAnimal(id, 'gone', 76, {
      chulan: { weight: String(505 + id), unit_price: '14.2', create_at: formatHoursAgo(30) },
      address: receiver,
    }),
  ),
  createSampleAnimal(36, 'added', 0, { userId: 103 }),
  createSampleAnimal(37, 'added', 0, { userId: 103 }),
])

/**
 * Calculates the total price from weight and unit price, such as 5880 * 13.4 = 78792.00. Arrivals
 * get a certificate, and departures get a receiver.
 */
const createSampleTruckload = (
  id: number,
  type: number,
  ageInHours: number,
  numberPlate: string,
  weight: string,
  price: string,
): StoredBatch => ({
  id,
  farmId: sampleFarmId,
  type,
  chepai: numberPlate,
  weight,
  price,
  all_price: (Number(weight) * Number(price)).toFixed(2),
  weight_img: getPicturePath('receipt', 'sand'),
  create_at: formatHoursAgo(ageInHours),
  ...(type === TruckBatchType.in ? certificate : receiver),
})
/**
 * These IDs must match the truckload IDs in the sample animals above.
 */
const batches = table('marketBatches', (): StoredBatch[] => [
  createSampleTruckload(1, TruckBatchType.in, 120, '渝A7K326', '5880', '13.4'),
  createSampleTruckload(2, TruckBatchType.in, 50, '渝B52Q18', '4016', '13.2'),
  createSampleTruckload(3, TruckBatchType.out, 26, '川E90T57', '3150', '14.1'),
])

/** Converts a stored animal to the record that the API returns. */
function toMarketPenAnimal(animal: StoredAnimal): MarketPenAnimal {
  // A new internal field must be listed here too. Otherwise it ends up in the reply, and the type
  // checker doesn't complain about the extra property.
  const { farmId, userId, state, arrivalBatchId, departureBatchId, ...reply } = animal
  return reply
}
/** Returns the animals on a truck that arrived at the market or left it. */
function getTruckloadAnimals({ id, type }: StoredBatch) {
  // The same animal can belong to two truckloads, one for its arrival and one for its departure,
  // so the type selects which ID to compare.
  const idField = type === TruckBatchType.in ? 'arrivalBatchId' : 'departureBatchId'
  return animals.filter((animal) => animal[idField] === id)
}

/**
 * Converts a stored truckload to the record that the API returns, and adds its animals. For arrivals, also adds how
 * many of the animals are still in the pen (`weichulan`) and how many have left (`yichulan`).
 */
function toMarketTruckBatch(batch: StoredBatch): MarketTruckBatch {
  const { farmId, ...batchFields } = batch
  const batchAnimals = getTruckloadAnimals(batch)
  const earTags = batchAnimals.map(({ niu_bianhao }) => niu_bianhao)
  const reply = {
    ...batchFields,
    erbiao: JSON.stringify(earTags),
    niu_info: batchAnimals.map(({ niu_bianhao, good_name, state }) => ({
      niu_bianhao,
      niu_cate: good_name,
      zai_status: state === 'gone' ? leftPenStatus : 0,
    })),
  }
  if (batch.type !== TruckBatchType.in) return reply
  // Animals in the `selected` state still count as being in the pen, because they leave only on
  // confirmation. Sample truckload 1 has 12 animals, 6 of them gone, so both counts are 6.
  const goneCount = batchAnimals.filter(({ state }) => state === 'gone').length
  return { ...reply, weichulan: batchAnimals.length - goneCount, yichulan: goneCount }
}

/** Returns the animals that a user is about to move into (`added`) or out of (`selected`) the pen. */
function getAnimalsAwaitingMove(user: Person, state: 'added' | 'selected') {
  // Matching by user keeps the waiting lists of two people at the same farm apart.
  return animals.filter((animal) => animal.state === state && animal.userId === user.id)
}

function addArrivingAnimal(farmId: number, user: Person, fields: Partial<StoredAnimal>) {
  if (!fields.good_name || !fields.niu_bianhao) return refuse('请填写品种和耳标号')
  // An ear tag becomes available again once its animal is gone. The returning animal then gets a
  // new row, and the old one remains as history.
  const isEarTagUsed = animals.some((animal) => animal.state !== 'gone' && animal.niu_bianhao === fields.niu_bianhao)
  if (isEarTagUsed) return refuse('这个耳标已经添加过了')
  const id = nextId()
  // The animal gets its certificate and arrival time when it enters the pen.
  const emptyFields = { dwjyhgzm: '', create_time: '' }
  animals.push({ ...fields, ...emptyFields, id, farmId, userId: user.id, state: 'added' })
  return ok(null, '添加成功')
}

/**
 * Returns the animals that a user is about to move into or out of the pen. Returns undefined if there are none, or if
 * the request lists different animals, because the user has seen an outdated list.
 */
function findAnimalsToMove(user: Person, state: 'added' | 'selected', { id: idOrIds }: Fields) {
  const animalsToMove = getAnimalsAwaitingMove(user, state)
  if (!animalsToMove.length) return undefined
  // The request can contain a single ID or an array of IDs, as strings or numbers.
  const requestedIds = [idOrIds].flat().map(Number)
  const hasSameLength = animalsToMove.length === requestedIds.length
  // The order of the IDs doesn't matter. If 36 and 37 are waiting, [37, 36] passes, [36] fails on
  // length, and [36, 36] fails because 37 is missing.
  const isListUnchanged = hasSameLength && animalsToMove.every((animal) => requestedIds.includes(animal.id))
  return isListUnchanged ? animalsToMove : undefined
}
const createOutdatedAnimalListError = () => refuse('牛只有变动，请核对后再确认')

/** Saves a truckload and returns its ID. */
function saveTruckload(farmId: number, type: number, fields: Partial<StoredBatch>) {
  const id = nextId()
  // The fixed fields come after `fields`, so the input can't replace them.
  batches.push({ ...fields, id, farmId, type, create_at: formatTime(nowInSeconds()) })
  return id
}

const truckFields = ['chepai', 'weight', 'price', 'all_price', 'weight_img'] as const
const receiverFields = ['detailed_address', 'nickname', 'phone'] as const

/** The pen of the cattle market. Animals enter and leave the pen by the truckload or one by one. */
export const marketPenArea: Area = {
  cattel: {
    carlistBatch: requireFarm(({ type, page }, farmId) => {
      const matches = batches.filter((batch) => batch.farmId === farmId && batch.type === Number(type)).toReversed()
      // Counts the animals of all matching truckloads, not just those on the requested page.
      const countniu = matches.reduce((sum, batch) => sum + getTruckloadAnimals(batch).length, 0)
      return ok({ count: matches.length, countniu, list: paginate(matches, page).map(toMarketTruckBatch) })
    }),
    goodListb: requireFarm(({ xinpian_status, page, niu_bianhao }, farmId, me) => {
      if (Number(xinpian_status) === PenStatus.waitingForPen) {
        // This list isn't split into pages, because `findAnimalsToMove` refuses a confirmation
        // that leaves out some of the waiting animals.
        const added = getAnimalsAwaitingMove(me, 'added')
        return ok({ count: added.length, list: added.map(toMarketPenAnimal) })
      }
      // An empty search text matches every ear tag. Animals that someone has selected for
      // departure are absent from this list, because their state is no longer `inPen`.
      const searchText = String(niu_bianhao ?? '').trim()
      const matches = animals
        .filter((animal) => animal.farmId === farmId && animal.state === 'inPen')
        .filter((animal) => animal.niu_bianhao?.includes(searchText))
        .toReversed()
      return ok({ count: matches.length, list: paginate(matches, page).map(toMarketPenAnimal) })
    }),
    chulanlist: requireFarm(({ page }, farmId) => {
      const matches = animals
        .filter((animal) => animal.farmId === farmId && animal.state === 'gone' && !animal.departureBatchId)
        .toReversed()
      return ok({ count: matches.length, list: paginate(matches, page).map(toMarketPenAnimal) })
    }),
    addNiub: requireFarm((params, farmId, me) => {
      const names = ['good_name', 'niu_bianhao', 'niu_color', 'niu_weight', 'unit_price', 'good_img'] as const
      const input = pickTrimmedStrings(params, names)
      // `unit_price` may be empty. `addArrivingAnimal` checks the breed and ear tag, which
      // `addNiubcar` needs as well.
      const isComplete = input.niu_color && input.niu_weight && input.good_img
      return isComplete ? addArrivingAnimal(farmId, me, input) : refuse('请填写完整')
    }),
    addNiubcar: requireFarm((params, farmId, me) =>
      addArrivingAnimal(farmId, me, pickTrimmedStrings(params, ['good_name', 'niu_bianhao'])),
    ),
    shanchugood: requireFarm(({ id }, _farmId, me) => {
      // Searching just the user's own waiting list means that animals already in the pen can't be
      // deleted here.
      const animal = getAnimalsAwaitingMove(me, 'added').find((row) => row.id === Number(id))
      if (!animal) return refuse('没有找到这头牛')
      animals.splice(animals.indexOf(animal), 1)
      return ok()
    }),
    rulan: requireFarm((params, _farmId, me) => {
      const arriving = findAnimalsToMove(me, 'added', params)
      if (!arriving) return createOutdatedAnimalListError()
      const changes = { ...pickTrimmedStrings(params, ['dwjyhgzm']), create_time: formatTime(nowInSeconds()) }
      // Changes the stored rows in place. Clearing `userId` ends the user's claim on the animal,
      // so somebody else can select it later.
      for (const animal of arriving) Object.assign(animal, changes, { state: 'inPen', userId: undefined })
      return ok(null, '入栏成功')
    }),
    rulancar: requireFarm((params, farmId, me) => {
      const arriving = findAnimalsToMove(me, 'added', params)
      if (!arriving) return createOutdatedAnimalListError()
      const newCertificate = pickTrimmedStrings(params, ['dwjyhgzm'])
      // Saved after the list check, so a refused request leaves no truckload without animals. The
      // certificate goes on both the truckload and its animals.
      const arrivalBatchId = saveTruckload(farmId, TruckBatchType.in, {
        ...pickTrimmedStrings(params, truckFields),
        ...newCertificate,
      })
      const changes = { ...newCertificate, arrivalBatchId, create_time: formatTime(nowInSeconds()) }
      for (const animal of arriving) Object.assign(animal, changes, { state: 'inPen', userId: undefined })
      return ok(null, '入栏成功')
    }),
    chulancheck: requireFarm((_params, _farmId, me) =>
      ok(getAnimalsAwaitingMove(me, 'selected').map(toMarketPenAnimal)),
    ),
    chulandd: requireFarm((params, farmId, me) => {
      // Requiring `inPen` stops a second user from selecting an animal that is already on
      // someone's departure list.
      const animal = animals.find(
        (row) => row.id === Number(params.id) && row.farmId === farmId && row.state === 'inPen',
      )
      if (!animal) return refuse('这头牛已经不在栏里了')
      Object.assign(animal, {
        state: 'selected',
        userId: me.id,
        chulan: pickTrimmedStrings(params, ['weight', 'unit_price']),
      })
      return ok(null, '添加成功')
    }),
    chulandel: requireFarm(({ id }, _farmId, me) => {
      const animal = getAnimalsAwaitingMove(me, 'selected').find((row) => row.id === Number(id))
      if (!animal) return refuse('没有找到这头牛')
      // Also drops the weight and price entered on selection, so the animal can be selected
      // afresh.
      Object.assign(animal, { state: 'inPen', userId: undefined, chulan: undefined })
      return ok()
    }),
    chulan: requireFarm((params, _farmId, me) => {
      const leaving = findAnimalsToMove(me, 'selected', params)
      if (!leaving) return createOutdatedAnimalListError()
      const address = pickTrimmedStrings(params, receiverFields)
      for (const animal of leaving) {
        // Keeps the weight and price entered when the animal was selected, and adds the departure
        // time.
        const departure = { ...animal.chulan, create_at: formatTime(nowInSeconds()) }
        Object.assign(animal, { state: 'gone', userId: undefined, address, chulan: departure })
      }
      return ok(null, '出栏成功')
    }),
    chulancar: requireFarm((params, farmId, me) => {
      const leaving = findAnimalsToMove(me, 'selected', params)
      if (!leaving) return createOutdatedAnimalListError()
      const departureBatchId = saveTruckload(farmId, TruckBatchType.out, {
        ...pickTrimmedStrings(params, truckFields),
        ...pickTrimmedStrings(params, receiverFields),
      })
      // Here the truckload holds the weight, price and receiver, so the animal's own `chulan` is
      // cleared and just the truckload's ID is kept.
      const changes = { state: 'gone', userId: undefined, departureBatchId, chulan: undefined }
      for (const animal of leaving) Object.assign(animal, changes)
      return ok(null, '出栏成功')
    }),
  },
}
