/*
 * Answers requests about slaughter and cutting orders and about the labels bound to the beef.
 * Handler factories take an order type, so both works run the same steps on the shared `orders`
 * array. An order is created open, takes chips up to its `good_num`, can take gene test results
 * while open, and is then finished. Finishing a slaughter order also marks its animals as having
 * left the herd. Labels are bound only to finished cutting orders, through the order's ID and, for
 * a single animal's beef, the ID of its line in `detail`.
 */
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { findAnimalByChip } from '../../data/farm.ts'
import {
  cut,
  finished,
  labels,
  getMeatWorksRole,
  nextLine,
  offered,
  open,
  orders,
  slaughtered,
  slaughterhouse,
  type Order,
} from '../../data/meatWorks.ts'

/** For what only the slaughterhouse or only the cutting plant may ask. */
const forWorks = <Data, Msg, Asked = Fields>(type: number, answer: (fields: Asked) => Reply<Data, Msg>) =>
  requireLogin((fields: Asked, { me }) => (getMeatWorksRole(me) === type + 1 ? answer(fields) : refuse('无权限')))

const issuers = (...names: string[]) => names.map((staff_name, index) => ({ id: index + 1, staff_name }))

const papers = ['img', 'img_a', 'img_b', 'img_c']
const parts = ['', '_jigou_name', '_num', '_result', '_time']
/**
 * Names absent from the request are skipped, so assigning the result to an existing order keeps
 * the values that weren't sent. A null value becomes an empty string.
 */
const sent = (fields: Fields, names: string[]) =>
  Object.fromEntries(names.filter((name) => name in fields).map((name) => [name, String(fields[name] ?? '')]))
/**
 * Joins every kind with every part: `img_a` gives `img_a`, `img_a_jigou_name`, `img_a_num`,
 * `img_a_result` and `img_a_time`.
 */
const partsOf = (kinds: string[]) => kinds.flatMap((paper) => parts.map((part) => paper + part))

const unknown = () => refuse('没有找到这个订单')
/**
 * Without a type, an open order of either kind matches.
 */
const openOrder = (id: unknown, type?: number) =>
  orders.find((one) => one.id === Number(id) && one.status === open && (type === undefined || one.type === type))

const listed = (type: number) =>
  forWorks(type, ({ status, page }) =>
    ok(paginate(orders.filter((one) => one.type === type && one.status === Number(status)).toReversed(), page)),
  )
const chips = (type: number) =>
  forWorks(type, ({ niu_xinpian, page, page_num }) => {
    // An empty or missing search text matches every offered animal, because every string includes
    // the empty string.
    const found = offered(type).filter(({ xinpian_num }) => xinpian_num.includes(String(niu_xinpian ?? '').trim()))
    // The page size falls back to 5 when it is missing, zero or not a number. The count covers all
    // pages.
    return ok({ list: paginate(found, page, Number(page_num) || 5), count: found.length })
  })

const create = (type: number) =>
  forWorks(type, (fields) => {
    const good_num = Number(fields.good_num)
    // A missing amount becomes NaN and an empty one becomes 0, so both are refused here, as is
    // 2.5.
    if (!Number.isInteger(good_num) || good_num < 1) return refuse('请输入数量')
    if (!fields.img_c_jigou_name) return refuse('请选择工厂合格证的检测机构')
    // Taken before the push because the ID also ends the order number, which keeps numbers from
    // the same day apart.
    const id = nextId(orders)
    orders.push({
      ...sent(fields, [...partsOf(papers), 'img_other', 'img_other_time']),
      id,
      type,
      good_num,
      status: open,
      shiji_count: 0,
      detail: [],
      create_at: formatTime(nowInSeconds()),
      order_num: `${type === slaughtered ? 'TZ' : 'FG'}${formatTime(nowInSeconds(), 'YYYYMMDD')}${id}`,
    })
    return ok(null, '创建成功')
  })

const addChips = (type: number) =>
  forWorks(type, ({ order_id, niu_xinpian }) => {
    const order = openOrder(order_id, type)
    if (!order) return unknown()
    const chosen = niu_xinpian as { niu_xinpian: string; jieliuma: string }[]
    if (!chosen?.length) return refuse('请选择芯片')
    // With a `good_num` of 5 and 3 chips already in the order, 2 more are accepted and 3 are
    // refused.
    if (order.detail.length + chosen.length > Number(order.good_num)) return refuse('芯片比订单的数量多')
    const free = new Map(offered(type).map(({ xinpian_num, jieliuma }) => [xinpian_num, jieliuma]))
    // All chips are checked before the first push, so a refusal leaves the order unchanged.
    if (chosen.some((one) => !free.has(one.niu_xinpian))) return refuse('有芯片已经在别的订单里了')
    for (const one of chosen) {
      // The slaughterhouse enters this code. A cutting order takes over the code of the offered
      // animal and ignores the one in the request.
      const jieliuma = type === slaughtered ? one.jieliuma : free.get(one.niu_xinpian)!
      // Labels refer to this line ID, not to the chip.
      order.detail.push({ id: nextLine(), niu_xinpian: one.niu_xinpian, jieliuma })
    }
    return ok(null, '添加成功')
  })

/** An animal that stood in a pen until now has left it for the slaughterhouse. */
function leaveHerd(chip: string) {
  const animal = findAnimalByChip(chip)
  // An animal that already has `toInfo` keeps it, so an earlier departure isn't overwritten.
  if (!animal || animal.toInfo) return
  const { niu_weight: weight } = animal
  animal.toInfo = {
    id: 7000 + animal.id,
    ...slaughterhouse(),
    weight,
    unit_price: '',
    create_at: formatTime(nowInSeconds()),
  }
}

const finish = (type: number) =>
  forWorks(type, ({ order_id }) => {
    const order = openOrder(order_id, type)
    if (!order) return unknown()
    if (!order.detail.length) return refuse('请先添加芯片')
    // After this, `openOrder` no longer finds the order, so it can't take more chips or be
    // finished twice. `shiji_count` can be lower than `good_num`.
    Object.assign(order, { status: finished, shiji_count: order.detail.length })
    if (type === slaughtered) for (const { niu_xinpian } of order.detail) leaveHerd(niu_xinpian)
    return ok(null, '确认成功')
  })

const finishedCut = (number: unknown) =>
  orders.find((one) => one.type === cut && one.status === finished && one.order_num === String(number))

/** Binds one label, or a whole roll of them. */
const bind = (patty: boolean, roll: boolean) =>
  forWorks(cut, ({ id, order_num, niu_xinpian }) => {
    const order = finishedCut(order_num)
    // Stays undefined if the chip isn't in this order. Only patty labels can be bound without a
    // line.
    const line = order?.detail.find((one) => one.niu_xinpian === String(niu_xinpian))
    if (!order || (!patty && !line)) return unknown()
    // A roll's ID selects all its labels of the requested kind, while a label's ID is compared
    // with `id`.
    const found = labels.filter((label) => label.patty === patty && (roll ? label.roll : label.id) === Number(id))
    if (!found.length) return refuse(patty ? '这不是牛肉饼码' : '这不是牛肉码')
    // One bound label refuses the whole roll. The check runs before any label is changed, so no
    // roll ends up half bound by a refused request.
    if (found.some((label) => label.order)) return refuse('这个码已经绑定过了')
    for (const label of found) Object.assign(label, { order: order.id, line: line?.id })
    return ok(null, '绑定成功')
  })
const numbersOf = (found: typeof labels) => found.map(({ id }) => ({ code_num: String(id) }))
const boundTo = (line: number) => labels.filter((label) => label.line === line)

/**
 * Builds copies, so the label lists are worked out for each reply and never stored in `orders`.
 */
const withLabels = (order: Order) => ({
  ...order,
  detail: order.detail.map((line) => {
    const bound = boundTo(line.id)
    return { ...line, count: bound.length, code_list: numbersOf(bound) }
  }),
})

/** Orders of the slaughterhouse and of the cutting plant, and the labels on the beef. */
export const meatWorksArea: Area = {
  door: {
    merTzStatus: requireLogin((_fields, { me }) => ok({ new_type: getMeatWorksRole(me) })),
    tuzaiOrder: listed(slaughtered),
    fengeOrder: listed(cut),
    getNiuFromXinpian: chips(slaughtered),
    getNiuFromXinpianb: chips(cut),
    orderAddGoods: addChips(slaughtered),
    fengeOrderAddGoods: addChips(cut),
    orderAddJiyin: requireLogin(({ order_id, this_jyjc }, { me }) => {
      // Order types are one lower than the role of the works that handles them, as in `forWorks`.
      // The subtraction never gives undefined, so `openOrder` always checks the type.
      const order = openOrder(order_id, getMeatWorksRole(me) - 1)
      if (!order) return unknown()
      if (!this_jyjc?.length) return refuse('请填写基因编码')
      // Tests are matched by position: if the first of three lines is already tested, two new
      // tests go to the second and third.
      const untested = order.detail.filter((line) => !line.this_jyjc)
      // Fewer tests than lines are fine. This limit is what makes the `!` in the loop valid.
      if (this_jyjc.length > untested.length) return refuse('基因编码比未匹配的芯片多')
      for (const [index, test] of this_jyjc.entries()) Object.assign(untested[index]!, test)
      return ok(null, '添加成功')
    }),
    tuzaiOrderEnd: finish(slaughtered),
    fengeOrderEnd: finish(cut),
    createTuZaiOrder: create(slaughtered),
    createfengeOrder: create(cut),
    getzhengjianname: requireLogin(() =>
      ok({
        a: issuers('青禾县动物卫生监督所', '桑溪镇畜牧兽医站'),
        b: issuers('青禾县动物卫生监督所'),
        c: issuers('青禾县肉品检验站', '重庆市食品检验院'),
        d: issuers('桑溪牛羊屠宰点质检室', '青禾鲜牛肉分割厂质检室'),
      }),
    ),
    niuOrderDetail: requireLogin(({ order_id }, { me }) => {
      // Finds open and finished orders alike, but only those of the user's own works.
      const order = orders.find((one) => one.id === Number(order_id) && one.type === getMeatWorksRole(me) - 1)
      return order ? ok(order) : unknown()
    }),
    fengeupdateimg: forWorks(cut, (fields) => {
      const order = orders.find((one) => one.id === Number(fields.order_id) && one.type === cut)
      // A missing order gives undefined here, so it is refused together with unfinished ones.
      if (order?.status !== finished) return unknown()
      Object.assign(order, sent(fields, partsOf(['img_a', 'img_b'])))
      return ok(null, '上传成功')
    }),
    searchOrder: forWorks(cut, ({ order_num }) => {
      const order = finishedCut(order_num)
      // An unknown number gives an empty list, not a refusal.
      return ok(order ? [withLabels(order)] : [])
    }),
    getCodeList: forWorks(cut, ({ order_detail_id, page }) => {
      const bound = boundTo(Number(order_detail_id))
      return ok({ list: paginate(numbersOf(bound), page), count: bound.length })
    }),
    getCodeListbing: forWorks(cut, ({ order_id, page }) => {
      // Patties are looked up by order, because their labels may have no line.
      const bound = labels.filter((label) => label.patty && label.order === Number(order_id))
      return ok({ list: paginate(numbersOf(bound), page), count: bound.length })
    }),
    codeBing: bind(false, false),
    codeBingBatch: bind(false, true),
    codeBingbing: bind(true, false),
    codeBingbingBatch: bind(true, true),
  },
}
