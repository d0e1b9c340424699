import type { CompanyDelivery, OwnDelivery } from '../../../src/areas/jobs/recruitment/deliveries.ts'
import type { Company, JobClass, Position } from '../../../src/areas/jobs/recruitment/recruitment.ts'
import type { Applicant, ResumeLists, ResumeRecord } from '../../../src/areas/jobs/recruitment/resume.ts'
import { toCents } from '../../../src/common/money.ts'
import { when } from '../../../src/common/time.ts'
import { ok, paged, refuse, signedIn, textsIn, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, now, table } from '../../kept.ts'
import { askOperator } from '../../operator.ts'
import { payable } from '../../pay.ts'
import { face, pic } from '../../pictures/paths.ts'
import { tell, tellAnswer } from '../../town/notices.ts'
import type { Person } from '../../town/people.ts'

const jobs: JobClass[] = (
  [
    ['门店', ['店长', '营业员', '收银员', '理货员']],
    ['餐饮', ['厨师', '早点师傅', '服务员']],
    ['仓储物流', ['仓库管理员', '送货员', '货车司机']],
    ['工厂', ['木工', '油漆工', '质检员']],
    ['农牧', ['养殖员', '兽医助理']],
    ['办公', ['会计', '文员', '人事专员']],
  ] as const
).map(([name, below], index) => ({
  id: index + 1,
  name,
  children: below.map((job, at) => ({ id: (index + 1) * 100 + at + 1, name: job })),
}))
const jobOf = (id: unknown) => jobs.flatMap(({ children }) => children ?? []).find((one) => one.id === Number(id))

const [underReview, approved, refused] = [1, 2, 3]

interface KeptCompany extends Company {
  id: number
  /** Who recruits for it; 0: nobody who uses the app here. */
  person: number
  review: number
  /** Changes that the operator hasn't looked at yet; until then everybody sees the company as it was. */
  changes?: Company
}

const company = (
  id: number,
  person: number,
  name: string,
  [scale, industry, contacts, phone]: [number, string, string, string],
  picture: string,
  introduce: string,
  more: Partial<KeptCompany> = {},
): KeptCompany => ({
  id,
  person,
  name,
  scale,
  industry,
  contacts,
  phone,
  introduce,
  img: picture,
  url: '',
  legal_person: contacts,
  establish_time: '2016年5月',
  registered_capital: '50万元',
  business_license_img: pic('scroll', 'amber'),
  review: approved,
  ...more,
})
const companies = table('recruitCompanies', (): KeptCompany[] => [
  company(
    701,
    102,
    '老槐树粮油铺',
    [1, '粮油零售', '周德海', '13800000002'],
    [pic('ear-of-corn', 'amber'), pic('convenience-store', 'sand'), pic('cooked-rice', 'red')].join(','),
    '三代人卖米，现碾现装。店里八个人，包一顿午饭，逢年过节发米发油。',
    { establish_time: '1998年', registered_capital: '30万元', url: 'https://example.com/laohuaishu' },
  ),
  company(
    702,
    110,
    '万家大超市',
    [3, '商超', '万国兴', '13800000010'],
    pic('convenience-store', 'blue'),
    '两层楼，米面油肉一趟买齐。',
    { review: underReview },
  ),
  company(
    703,
    0,
    '桑溪木门厂',
    [4, '木门制造', '沈主任', '13900000071'],
    pic('factory', 'blue'),
    '做了十八年实木门，车间有中央除尘，老师傅带徒弟。',
    { legal_person: '沈国梁', establish_time: '2008年3月12日', registered_capital: '800万元' },
  ),
  company(
    704,
    0,
    '青禾县物流园',
    [5, '仓储物流', '梁经理', '13900000072'],
    pic('articulated-lorry', 'teal'),
    '全县的快递和货运都从这里发，一天两班车。',
    { url: 'https://example.com/wuliuyuan' },
  ),
  company(
    705,
    0,
    '石桥孟家牛场',
    [2, '养殖', '孟场长', '13900000073'],
    pic('ox', 'green'),
    '三百头牛，自家养自家车送。',
    {
      registered_capital: '200万元',
    },
  ),
])
const companyOf = (me: Person) => companies.find(({ person }) => person === me.id)
const approvedOf = (me: Person) => companies.find(({ person, review }) => person === me.id && review === approved)
/** What others may read of it. */
function seenCompany({ person, review, changes, business_license_img, ...open }: KeptCompany): Company {
  return open
}
/** What its own people see: with the changes they have sent. */
const ownCompany = ({ person, review, changes, ...own }: KeptCompany): Company => ({ ...own, ...changes })

interface KeptPosition extends Position {
  id: number
  company: number
  position_id: number
  /** In Unix seconds; 0 as long as it waits for its package to be paid. */
  created: number
  /** When its time is over, if ever. */
  ends?: number
}

const position = (
  id: number,
  company: number,
  position_id: number,
  [salary_one, salary_two]: [number, number],
  [experience, education]: [number, number],
  hours: number,
  detail: string,
  more: Partial<KeptPosition> = {},
): KeptPosition => ({
  id,
  company,
  position_id,
  salary_one,
  salary_two,
  experience,
  education,
  detail,
  welfare: '包午饭#节日福利',
  number: 1,
  state: 1,
  status: 1,
  address: '重庆市青禾县桑溪镇槐树街-12号',
  longitude: '106.5566',
  latitude: '29.5487',
  created: hoursAgo(hours),
  ...more,
})
const positions = table('recruitPositions', (): KeptPosition[] => {
  const harbour = { address: '重庆市青禾县物流园-2号楼一层', longitude: '106.5628', latitude: '29.5301' }
  const factory = { address: '重庆市青禾县石桥镇工业路-8号', longitude: '106.5701', latitude: '29.5312' }
  return [
    position(
      7201,
      701,
      101,
      [5000, 7000],
      [2, 2],
      5,
      '管一间店的进货、排班和对账。\n早上七点开门，晚上七点关门，每周休一天。\n会用电子秤和收银机，镇上的人认得你更好。',
      { welfare: '五险一金#包午饭#节日福利', number: 1 },
    ),
    position(7202, 701, 302, [4500, 6000], [1, 1], 400, '骑三轮送米送油，一天二十来单。', { state: 2 }),
    position(7203, 701, 103, [3000, 3800], [1, 1], 2000, '收银，下午班。', { ends: hoursAgo(1300) }),
    position(7204, 701, 601, [4000, 5500], [3, 2], 1200, '记账报税，一周来两天。', { status: 2 }),
    position(7205, 703, 401, [6500, 9500], [3, 1], 20, '做门套和门扇，按件算钱，多劳多得。', {
      ...factory,
      welfare: '五险一金#包吃住#多劳多得',
      number: 6,
    }),
    position(7206, 703, 402, [6000, 8000], [2, 1], 30, '木门喷漆，有中央除尘和防护。', {
      ...factory,
      welfare: '五险一金#年度体检',
      number: 2,
    }),
    position(7207, 703, 403, [4500, 5500], [1, 2], 52, '出厂前一樘一樘地量尺寸、看漆面。', factory),
    position(7208, 704, 301, [4500, 6000], [2, 2], 26, '管两千平米的仓，会用扫码枪。', {
      ...harbour,
      welfare: '五险一金#双休',
      number: 2,
    }),
    position(7209, 704, 303, [8000, 11000], [3, 1], 28, '跑县城到各镇，当天来回。需要 B2 驾照。', {
      ...harbour,
      welfare: '五险一金#包午饭#油费报销',
      number: 4,
    }),
    position(7210, 704, 602, [3500, 4500], [1, 2], 75, '接电话、录单子，坐办公室。', { ...harbour, welfare: '双休' }),
    position(7211, 705, 501, [0, 0], [1, 1], 90, '喂料、清圈、看牛，工钱见面谈。', {
      address: '重庆市青禾县石桥镇五里坡-7组',
      longitude: '106.5742',
      latitude: '29.5274',
      welfare: '包吃住',
      number: 2,
    }),
    position(7212, 705, 502, [4000, 5000], [1, 2], 96, '跟着兽医打针、记台账，学得会就行。', {
      address: '重庆市青禾县石桥镇五里坡-7组',
      longitude: '106.5742',
      latitude: '29.5274',
      welfare: '',
    }),
    position(7213, 704, 302, [5000, 7500], [1, 1], 110, '送快递，一件一块二，自带三轮车加三百。', {
      ...harbour,
      number: 8,
    }),
  ]
})
const isOver = ({ ends }: KeptPosition) => Boolean(ends && ends < now())
const isOpen = (one: KeptPosition) => one.created > 0 && one.state === 1 && one.status === 1 && !isOver(one)
const editable = ({ created }: KeptPosition) => created > now() - 24 * 3600

function seenPosition(kept: KeptPosition): Position {
  const { company: id, created, ends, ...one } = kept
  const { name, contacts, phone, img, scale, industry } = companies.find((company) => company.id === id)!
  const job = jobOf(one.position_id)?.name
  return {
    ...one,
    position_name: job,
    position: { name: job },
    salary: one.salary_two ? payText(one) : '',
    company_id: id,
    company_name: name,
    contacts,
    phone,
    img,
    scale,
    industry,
    create_time: when(created),
    is_expire: isOver(kept) ? 2 : 1,
    is_edit: editable(kept) ? 1 : 2,
  }
}
const payText = ({ salary_one, salary_two }: Position) => `${salary_one}-${salary_two}`

interface KeptResume extends Applicant, ResumeLists {
  /** Whose it is; from 9000 on, people who don't use the app here. */
  person: number
}

const records = (...rows: ResumeRecord[]) => rows.map((row, index) => ({ id: index + 1, ...row }))
const applicant = (
  person: number,
  name: string,
  img: string,
  [age, sex, education, working_time]: [number, number, number, string],
  [salary_one, salary_two]: [number, number],
  wish: number,
  more: Partial<KeptResume> = {},
): KeptResume => ({
  person,
  name,
  img,
  age,
  sex,
  education,
  working_time,
  salary_one,
  salary_two,
  address: '青禾县',
  phone: `139000${String(person).padStart(5, '0')}`,
  email: `jianli${person}@example.com`,
  city: '青禾县',
  industry: '',
  position: jobOf(wish) ?? null,
  salary: `${salary_one}-${salary_two}`,
  ...more,
})
const resumes = table('resumes', (): KeptResume[] => [
  applicant(101, '林小满', face('woman-light', 'pink'), [27, 2, 3, '4'], [5000, 7000], 101, {
    phone: '13800000001',
    email: 'lin.xiaoman@example.com',
    industry: '零售',
    workExperience: records(
      {
        company_name: '春芽水果店',
        position: '副店长',
        start_time: '2024-03',
        end_time: '2026-10',
        industry: '零售',
        salary: '4800',
        content: '管三个人的班，进货、盘点都做。\n店里的损耗从一成降到百分之六。',
      },
      {
        company_name: '万家大超市',
        position: '收银员',
        start_time: '2022-07',
        end_time: '2024-02',
        industry: '商超',
        salary: '3200',
        content: '收银、理货，逢年过节带新人。',
      },
    ),
    educationExperience: records({
      name: '重庆工商大学',
      education: 3,
      major: '市场营销',
      start_time: '2018-09',
      end_time: '2022-06',
      content: '大三在学校超市做过一年店长。',
    }),
    projectExperience: records({
      name: '水果店线上接龙',
      position: '负责人',
      start_time: '2025-05',
      end_time: '2025-09',
      content: '带着两个小区的邻居接龙订水果，一天六十单。',
    }),
    trainExperience: records({
      name: '青禾县就业中心',
      start_time: '2025-11',
      end_time: '2025-12',
      content: '门店管理',
    }),
    certificate: records({ name: '食品安全管理员', time: '2025年12月' }),
  }),
  applicant(104, '赵大勇', face('man-light', 'blue'), [38, 1, 2, '15'], [6000, 8000], 302, {
    phone: '13800000004',
    workExperience: records({
      company_name: '青禾县物流园',
      position: '货车司机',
      start_time: '2011-04',
      end_time: '2026-09',
      industry: '物流',
      salary: '7500',
      content: '跑县城到各镇，没出过事故。',
    }),
    educationExperience: records({
      name: '青禾职业技术学院',
      education: 2,
      major: '汽车维修',
      start_time: '2007-09',
      end_time: '2010-06',
      content: '学校运输队的修车工，边修边学开车。',
    }),
    certificate: records({ name: '道路货运从业资格证', time: '2012年5月' }),
  }),
  applicant(9001, '秦素芬', face('woman-cook-light', 'amber'), [45, 2, 1, '20'], [5500, 6500], 201, {
    workExperience: records({
      company_name: '桑溪镇中学食堂',
      position: '厨师',
      start_time: '2006-02',
      end_time: '2026-07',
      industry: '餐饮',
      salary: '5200',
      content: '一顿饭做六百人的。',
    }),
  }),
  applicant(9002, '许春禾', face('student-light', 'violet'), [22, 1, 2, '应届'], [3500, 4500], 103, {
    educationExperience: records({
      name: '重庆商务职业学院',
      education: 2,
      major: '会计',
      start_time: '2023-09',
      end_time: '2026-06',
      content: '拿过两次奖学金。',
    }),
  }),
  applicant(9003, '彭立秋', face('man-office-worker-light', 'sand'), [33, 1, 3, '9.5'], [6500, 8500], 101),
  applicant(9004, '邱月华', face('woman-office-worker-light', 'teal'), [29, 2, 2, '6'], [4500, 5500], 102),
])
const resumeOf = (person: number) => resumes.find((one) => one.person === person)
/** The kinds of entries, by the number that the app names them by, less one. */
const lists = ['workExperience', 'projectExperience', 'educationExperience', 'trainExperience', 'certificate'] as const
const recordsOf = (own: KeptResume | undefined, type: unknown): ResumeRecord[] => own?.[lists[Number(type) - 1]!] ?? []

interface Delivery {
  id: number
  person: number
  position: number
  status: number
  seen: boolean
  created: number
}
const [delivered, unsuitable, invited, interviewed] = [1, 2, 3, 4]
const deliveries = table('resumeDeliveries', (): Delivery[] =>
  (
    [
      [104, 7201, delivered, false, 2],
      [9002, 7201, delivered, false, 4],
      [9001, 7201, delivered, true, 4.5],
      [9004, 7202, unsuitable, true, 380],
      [9003, 7201, invited, true, 3],
      [9004, 7203, interviewed, true, 1700],
      [101, 7207, delivered, false, 6],
      [101, 7208, invited, true, 22],
      [101, 7210, unsuitable, true, 70],
      [101, 7212, interviewed, true, 90],
    ] as const
  ).map(([person, position, status, seen, hours], index) => ({
    id: 7401 + index,
    person,
    position,
    status,
    seen,
    created: hoursAgo(hours),
  })),
)
const positionOf = (id: unknown) => positions.find((one) => one.id === Number(id))
const newestFirst = <Row extends { created: number }>(rows: Row[]) =>
  rows.toSorted((one, other) => other.created - one.created)

/** All that was sent for the positions of this person's company. */
const receivedBy = (me: Person) =>
  newestFirst(deliveries.filter(({ position }) => positionOf(position)?.company === companyOf(me)?.id))

function asReceived({ id, person, position, seen, created }: Delivery): CompanyDelivery {
  const { person: _whose, workExperience, ...resume } = resumeOf(person) ?? { person }
  return {
    id,
    resume,
    experience: workExperience ?? [],
    position_name: jobOf(positionOf(position)?.position_id)?.name,
    is_see: seen ? 2 : 1,
    create_time: when(created),
  }
}

function asSent({ position, status, seen, created }: Delivery): OwnDelivery {
  const firm = companies.find(({ id }) => id === positionOf(position)?.company)
  return {
    position_id: position,
    status,
    is_see: seen ? 2 : 1,
    create_time: when(created),
    company: firm && { img: firm.img, contacts: firm.contacts, name: firm.name },
  }
}

const packages = [
  { id: 1, price: '19.90', days: 15 },
  { id: 2, price: '29.90', days: 30 },
  { id: 3, price: '69.00', days: 90 },
]
payable(22, {
  price: ({ price_id, position_id }, me) => {
    const one = positionOf(position_id)
    if (!one || one.company !== approvedOf(me)?.id) return '没有找到这个职位'
    if (one.created) return '这个职位已经发布了'
    return toCents(packages.find(({ id }) => id === Number(price_id))?.price) || '请选择套餐'
  },
  paid: ({ price_id, position_id }) => {
    const one = positionOf(position_id)!
    const days = packages.find(({ id }) => id === Number(price_id))!.days
    Object.assign(one, { created: now(), ends: now() + days * 86_400 })
    return one.id
  },
})

/** The operator's answer to what a company says of itself. */
export function decideCompany({ id, status }: Fields) {
  const found = companies.find((one) => one.id === Number(id))
  if (!found || (found.review !== underReview && !found.changes)) return refuse('这家公司的资料不在审核中')
  const yes = Number(status) === approved
  if (found.review === underReview) found.review = yes ? approved : refused
  else if (yes) Object.assign(found, found.changes)
  found.changes = undefined
  tellAnswer(found.person, '公司资料', yes, '/pages/recruitment/enterprise/My')
  return ok(null, yes ? '已通过' : '已拒绝')
}

function resumeOrNew(me: Person): KeptResume {
  const known = resumeOf(me.id)
  if (known) return known
  const fresh = { person: me.id }
  resumes.push(fresh)
  return fresh
}

/** Keeps some fields of one's own résumé. */
const keepApplicant = (names: readonly string[], made: (fields: Fields) => Applicant = () => ({})) =>
  signedIn((fields, { me }) => {
    Object.assign(resumeOrNew(me), textsIn(fields, names), made(fields))
    return ok(null, '保存成功')
  })

/** Adds an entry to one's own résumé, or changes one. */
const keepRecord = (type: number, names: readonly string[]) =>
  signedIn((fields, { me }) => {
    const rows = (resumeOrNew(me)[lists[type - 1]!] ??= []) as (ResumeRecord & { id: number })[]
    const sent = textsIn(fields, names)
    const old = rows.find(({ id }) => id === Number(fields.id))
    if (fields.id && !old) return refuse('这条记录已经删除了')
    if (old) Object.assign(old, sent)
    else rows.push({ id: nextId(rows), ...sent })
    return ok(null, '保存成功')
  })

/** For companies that the operator has approved. */
const ofCompany = <Data, Asked = Fields>(handler: (fields: Asked, own: KeptCompany) => Reply<Data, string>) =>
  signedIn((fields: Asked, { me }) => {
    const own = approvedOf(me)
    return own ? handler(fields, own) : refuse('公司资料审核通过后才能招人')
  })

const positionFields = [
  'detail',
  'experience',
  'education',
  'salary_one',
  'salary_two',
  'address',
  'longitude',
  'latitude',
  'welfare',
  'number',
] as const
const companyFields = [
  'name',
  'scale',
  'industry',
  'contacts',
  'phone',
  'introduce',
  'img',
  'business_license_img',
  'legal_person',
  'establish_time',
  'registered_capital',
  'url',
]

/** People look for work, and companies for people. */
export const recruitmentArea: Area = {
  Recruit: {
    positionList: () => ok(jobs),
    enterprisePositionList: ({ position_id, page, number }) => {
      const open = positions.filter((one) => isOpen(one) && (!position_id || one.position_id === Number(position_id)))
      return ok({ list: paged(newestFirst(open), page, Number(number) || 10).map(seenPosition) })
    },
    enterprisePositionDetail: ({ id }, { me }) => {
      const one = positionOf(id)
      if (!one) return refuse('这个职位已经不在了')
      const sent = deliveries.some(({ person, position }) => person === me?.id && position === one.id)
      return ok({ ...seenPosition(one), is_delivery: sent ? 1 : 2 })
    },
    companyDetail: ({ id }) => {
      const found = companies.find((one) => one.id === Number(id))
      if (found?.review !== approved) return refuse('没有找到这家公司')
      const open = positions.filter((one) => one.company === found.id && isOpen(one))
      return ok({ companyInfo: seenCompany(found), positionList: newestFirst(open).map(seenPosition) })
    },

    DeliveryResume: signedIn(({ position_id }, { me }) => {
      const one = positionOf(position_id)
      const own = resumeOf(me.id)
      if (!own?.name || !own.position) return refuse('请先完善简历')
      if (!one || !isOpen(one)) return refuse('这个职位已经停止招聘')
      if (deliveries.some(({ person, position }) => person === me.id && position === one.id))
        return refuse('已经投递过了')
      const fresh = { person: me.id, position: one.id, status: delivered, seen: false, created: now() }
      deliveries.push({ id: nextId(deliveries), ...fresh })
      return ok(null, '投递成功')
    }),
    getRelationshipRecord: signedIn(({ page, number }, { me }) => {
      const own = newestFirst(deliveries.filter(({ person }) => person === me.id))
      return ok(paged(own, page, Number(number) || 10).map(asSent))
    }),

    userMine: signedIn((_fields, { me }) => {
      const { person, ...own } = resumeOf(me.id) ?? { person: me.id }
      return ok({ ...Object.fromEntries(lists.map((name) => [name, []])), ...own })
    }),
    getInfoDetail: signedIn(({ type, id }, { me }) => {
      const own = resumeOf(me.id)
      if (Number(type) === 6) return ok(own ?? null)
      return ok(recordsOf(own, type).find((one) => one.id === Number(id)) ?? null)
    }),
    submitPersonalData: keepApplicant([
      'img',
      'name',
      'age',
      'sex',
      'education',
      'working_time',
      'address',
      'phone',
      'email',
    ]),
    submitPersonalIntention: keepApplicant(['city', 'industry', 'salary_one', 'salary_two'], (fields) => ({
      position: jobOf(fields.position_id) ?? null,
      salary: payText(fields),
    })),
    submitWorkExperience: keepRecord(1, [
      'company_name',
      'position',
      'start_time',
      'end_time',
      'industry',
      'salary',
      'content',
    ]),
    submitProjectExperience: keepRecord(2, ['name', 'position', 'start_time', 'end_time', 'content']),
    submitEducationExperience: keepRecord(3, ['name', 'education', 'major', 'start_time', 'end_time', 'content']),
    submitTrainExperience: keepRecord(4, ['name', 'start_time', 'end_time', 'content']),
    submitCertificate: keepRecord(5, ['name', 'time']),
    delInfo: signedIn(({ type, id }, { me }) => {
      const rows = recordsOf(resumeOf(me.id), type)
      const at = rows.findIndex((one) => one.id === Number(id))
      if (at < 0) return refuse('这条记录已经删除了')
      rows.splice(at, 1)
      return ok(null, '删除成功')
    }),

    chargeCompany: signedIn((_fields, { me }) => {
      const review = companyOf(me)?.review
      if (review === approved) return ok()
      return review === underReview ? refuse('公司资料正在审核中') : refuse('请先填写公司资料', 2)
    }),
    enterpriseMine: signedIn((_fields, { me }) => {
      const own = companyOf(me)
      return ok({
        interviewCount: receivedBy(me).filter(({ status }) => status === invited).length,
        positionCount: positions.filter((one) => own && one.company === own.id && one.created).length,
        RecruitCompany: own ? ownCompany(own) : null,
      })
    }),
    ownCompanyDetail: signedIn((_fields, { me }) => {
      const own = companyOf(me)
      return ok(own ? ownCompany(own) : null)
    }),
    submitCompanyInfo: signedIn((fields, { me, request }) => {
      const sent = textsIn(fields, companyFields)
      if (!sent.name || !sent.business_license_img) return refuse('公司资料不完整')
      const old = companyOf(me)
      const own = old ?? { id: nextId(companies), person: me.id, review: underReview }
      if (own.review === approved) own.changes = sent
      else Object.assign(own, sent, { review: underReview })
      if (!old) companies.push(own)
      askOperator(request, `${sent.name} wants to recruit`, `company?id=${own.id}`, approved, refused)
      return ok(null, '提交成功')
    }),
    submitFeedback: signedIn(({ content }, { me }) => {
      if (!content) return refuse('反馈内容不能为空')
      console.info(`${me.record.user_nickname || me.mobile} says about recruiting: ${content}`)
      return ok(null, '感谢您的反馈')
    }),

    getPrice: () => ok(packages),
    getPositionList: signedIn(({ state, page, number }, { me }) => {
      const own = positions.filter((one) => one.company === companyOf(me)?.id && one.created)
      const asked = newestFirst(Number(state) === 1 ? own.filter(isOpen) : own)
      return ok((page ? paged(asked, page, Number(number) || 10) : asked).map(seenPosition))
    }),
    releasePosition: ofCompany(({ id, position_id, ...fields }, own) => {
      const sent = textsIn(fields, positionFields)
      const old = positions.find((one) => one.id === Number(id) && one.company === own.id)
      if (id && !old) return refuse('没有找到这个职位')
      if (old?.created && !editable(old)) return refuse('修改时间已过')
      if (!jobOf(position_id) || !sent.detail || !sent.address) return refuse('职位信息不完整')
      if (old?.created) {
        Object.assign(old, sent)
        return ok(null, '修改成功')
      }
      const free = !positions.some((one) => one.company === own.id && isOpen(one))
      const one = old ?? { id: nextId(positions), company: own.id, position_id: 0, created: 0, state: 1, status: 1 }
      Object.assign(one, sent, { position_id: Number(position_id), created: free ? now() : 0 })
      if (!old) positions.push(one)
      // One at a time is free.
      return free ? ok(null, '发布成功') : { code: 3, msg: '请购买套餐', data: one.id }
    }),
    SetStopRecruiting: ofCompany(({ id }, own) => {
      const one = positions.find((position) => position.id === Number(id) && position.company === own.id)
      if (!one) return refuse('没有找到这个职位')
      if (one.state === 2) return refuse('这个职位已经下架了')
      one.state = 2
      return ok(null, '下架成功')
    }),

    getResumeBy: signedIn(({ position_id, page, number }, { me }) => {
      const sent = receivedBy(me).filter(({ position }) => position === Number(position_id))
      return ok(paged(sent, page, Number(number) || 10).map(asReceived))
    }),
    getAllResumeByCompanyIdStatus: signedIn((fields, { me }) => {
      const asked = receivedBy(me).filter(({ status }) => status === Number(fields.status))
      return ok(paged(asked, fields.page, Number(fields.number) || 10).map(asReceived))
    }),
    refuseResume: signedIn(({ relationship_id, status }, { me }) => {
      const one = receivedBy(me).find(({ id }) => id === Number(relationship_id))
      const next = Number(status)
      if (!one) return refuse('没有找到这份简历')
      if (![unsuitable, invited, interviewed].includes(next)) return refuse('状态不对')
      if (one.status === interviewed) return refuse('面试已经完成了')
      if (next === interviewed && one.status !== invited) return refuse('还没有邀请面试')
      if (next === invited && one.status === invited) return refuse('已经邀请过了')
      one.status = next
      if (next === invited) tell(one.person, '有公司请你去面试', '/pages/recruitment/user/message')
      return ok(null, next === invited ? '已邀请面试' : '设置成功')
    }),
    getAllInfoDetail: signedIn(({ relationship_id }, { me }) => {
      const one = receivedBy(me).find(({ id }) => id === Number(relationship_id))
      const resume = one && resumeOf(one.person)
      if (!resume) return refuse('没有找到这份简历')
      // Who reads it has seen it.
      one.seen = true
      const { person, ...personal } = resume
      return ok({
        ...Object.fromEntries(lists.map((name) => [name, resume[name] ?? []])),
        personalInformation: personal,
      })
    }),
  },
}
