import {
  decisions,
  delivered,
  interviewed,
  invited,
  unsuitable,
  type CompanyDelivery,
  type OwnDelivery,
} from '../../../src/areas/jobs/recruitment/deliveries.ts'
import type { Company, Position } from '../../../src/areas/jobs/recruitment/recruitment.ts'
import type { Applicant, ResumeRecord } from '../../../src/areas/jobs/recruitment/resume.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatRelativeDate } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { registerOrderKind } from '../../pay.ts'
import { notify, notifyAboutDecision } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import {
  approved,
  companies,
  findRecruiterJob,
  jobs,
  positions,
  refused,
  underReview,
  type KeptCompany,
  type KeptPosition,
} from '../../data/recruiters.ts'
import { deliveries, resumes, type Delivery, type KeptResume } from '../../data/resumes.ts'

const companyOf = (me: Person) => companies.find(({ person }) => person === me.id)
const approvedOf = (me: Person) => companies.find(({ person, review }) => person === me.id && review === approved)
/** What others may read of it. */
function seenCompany({ person, review, changes, business_license_img, ...open }: KeptCompany): Company {
  return open
}
/** What its own people see: with the changes they have sent. */
const ownCompany = ({ person, review, changes, ...own }: KeptCompany): Company => ({ ...own, ...changes })

const isOver = ({ ends }: KeptPosition) => Boolean(ends && ends < nowInSeconds())
const isOpen = (one: KeptPosition) => one.created > 0 && one.state === 1 && one.status === 1 && !isOver(one)
const editable = ({ created }: KeptPosition) => created > nowInSeconds() - 24 * 3600

function seenPosition(kept: KeptPosition): Position {
  const { company: id, created, ends, ...one } = kept
  const { name, contacts, phone, img, scale, industry } = companies.find((company) => company.id === id)!
  const job = findRecruiterJob(one.position_id)?.name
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
    create_time: formatRelativeDate(created),
    is_expire: isOver(kept) ? 2 : 1,
    is_edit: editable(kept) ? 1 : 2,
  }
}
const payText = ({ salary_one, salary_two }: Position) => `${salary_one}-${salary_two}`

const resumeOf = (person: number) => resumes.find((one) => one.person === person)
/** The kinds of entries, by the number that the app names them by, less one. */
const lists = ['workExperience', 'projectExperience', 'educationExperience', 'trainExperience', 'certificate'] as const
const recordsOf = (own: KeptResume | undefined, type: unknown): ResumeRecord[] => own?.[lists[Number(type) - 1]!] ?? []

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
    position_name: findRecruiterJob(positionOf(position)?.position_id)?.name,
    is_see: seen ? 2 : 1,
    create_time: formatRelativeDate(created),
  }
}

function asSent({ position, status, seen, created }: Delivery): OwnDelivery {
  const firm = companies.find(({ id }) => id === positionOf(position)?.company)
  return {
    position_id: position,
    status,
    is_see: seen ? 2 : 1,
    create_time: formatRelativeDate(created),
    company: firm && { img: firm.img, contacts: firm.contacts, name: firm.name },
  }
}

const packages = [
  { id: 1, price: '19.90', days: 15 },
  { id: 2, price: '29.90', days: 30 },
  { id: 3, price: '69.00', days: 90 },
]
registerOrderKind(OrderKind.jobOffer, {
  price: ({ price_id, position_id }, me) => {
    const one = positionOf(position_id)
    if (!one || one.company !== approvedOf(me)?.id) return '没有找到这个职位'
    if (one.created) return '这个职位已经发布了'
    return toCents(packages.find(({ id }) => id === Number(price_id))?.price) || '请选择套餐'
  },
  paid: ({ price_id, position_id }) => {
    const one = positionOf(position_id)!
    const days = packages.find(({ id }) => id === Number(price_id))!.days
    Object.assign(one, { created: nowInSeconds(), ends: nowInSeconds() + days * 86_400 })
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
  notifyAboutDecision(found.person, '公司资料', yes, '/pages/recruitment/enterprise/My')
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
  requireLogin((fields, { me }) => {
    Object.assign(resumeOrNew(me), pickTexts(fields, names), made(fields))
    return ok(null, '保存成功')
  })

/** Adds an entry to one's own résumé, or changes one. */
const keepRecord = (type: number, names: readonly string[]) =>
  requireLogin((fields, { me }) => {
    const rows = (resumeOrNew(me)[lists[type - 1]!] ??= []) as (ResumeRecord & { id: number })[]
    const sent = pickTexts(fields, names)
    const old = rows.find(({ id }) => id === Number(fields.id))
    if (fields.id && !old) return refuse('这条记录已经删除了')
    if (old) Object.assign(old, sent)
    else rows.push({ id: nextId(rows), ...sent })
    return ok(null, '保存成功')
  })

/** For companies that the operator has approved. */
const ofCompany = <Data, Asked = Fields>(handler: (fields: Asked, own: KeptCompany) => Reply<Data, string>) =>
  requireLogin((fields: Asked, { me }) => {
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
      return ok({ list: paginate(newestFirst(open), page, Number(number) || 10).map(seenPosition) })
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

    DeliveryResume: requireLogin(({ position_id }, { me }) => {
      const one = positionOf(position_id)
      const own = resumeOf(me.id)
      if (!own?.name || !own.position) return refuse('请先完善简历')
      if (!one || !isOpen(one)) return refuse('这个职位已经停止招聘')
      if (deliveries.some(({ person, position }) => person === me.id && position === one.id))
        return refuse('已经投递过了')
      const fresh = { person: me.id, position: one.id, status: delivered, seen: false, created: nowInSeconds() }
      const id = nextId(deliveries)
      deliveries.push({ id, ...fresh })
      const recruiter = companies.find((firm) => firm.id === one.company)?.person
      notify(recruiter, '有人投了简历', `/pages/recruitment/enterprise/resume?relationship_id=${id}`)
      return ok(null, '投递成功')
    }),
    getRelationshipRecord: requireLogin(({ page, number }, { me }) => {
      const own = newestFirst(deliveries.filter(({ person }) => person === me.id))
      return ok(paginate(own, page, Number(number) || 10).map(asSent))
    }),

    userMine: requireLogin((_fields, { me }) => {
      const { person, ...own } = resumeOf(me.id) ?? { person: me.id }
      return ok({ ...Object.fromEntries(lists.map((name) => [name, []])), ...own })
    }),
    getInfoDetail: requireLogin(({ type, id }, { me }) => {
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
      position: findRecruiterJob(fields.position_id) ?? null,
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
    delInfo: requireLogin(({ type, id }, { me }) => {
      const rows = recordsOf(resumeOf(me.id), type)
      const at = rows.findIndex((one) => one.id === Number(id))
      if (at < 0) return refuse('这条记录已经删除了')
      rows.splice(at, 1)
      return ok(null, '删除成功')
    }),

    chargeCompany: requireLogin((_fields, { me }) => {
      const review = companyOf(me)?.review
      if (review === approved) return ok()
      return review === underReview ? refuse('公司资料正在审核中') : refuse('请先填写公司资料', 2)
    }),
    enterpriseMine: requireLogin((_fields, { me }) => {
      const own = companyOf(me)
      return ok({
        interviewCount: receivedBy(me).filter(({ status }) => status === invited).length,
        positionCount: positions.filter((one) => own && one.company === own.id && one.created).length,
        RecruitCompany: own ? ownCompany(own) : null,
      })
    }),
    ownCompanyDetail: requireLogin((_fields, { me }) => {
      const own = companyOf(me)
      return ok(own ? ownCompany(own) : null)
    }),
    submitCompanyInfo: requireLogin((fields, { me, request }) => {
      const sent = pickTexts(fields, companyFields)
      if (!sent.name || !sent.business_license_img) return refuse('公司资料不完整')
      const old = companyOf(me)
      const own = old ?? { id: nextId(companies), person: me.id, review: underReview }
      if (own.review === approved) own.changes = sent
      else Object.assign(own, sent, { review: underReview })
      if (!old) companies.push(own)
      logApprovalLinks(request, `${sent.name} wants to recruit`, `company?id=${own.id}`, approved, refused)
      return ok(null, '提交成功')
    }),
    submitFeedback: requireLogin(({ content }, { me }) => {
      if (!content) return refuse('反馈内容不能为空')
      console.info(`${me.record.user_nickname || me.mobile} says about recruiting: ${content}`)
      return ok(null, '感谢您的反馈')
    }),

    getPrice: () => ok(packages),
    getPositionList: requireLogin(({ state, page, number }, { me }) => {
      const own = positions.filter((one) => one.company === companyOf(me)?.id && one.created)
      const asked = newestFirst(Number(state) === 1 ? own.filter(isOpen) : own)
      return ok((page ? paginate(asked, page, Number(number) || 10) : asked).map(seenPosition))
    }),
    releasePosition: ofCompany(({ id, position_id, ...fields }, own) => {
      const sent = pickTexts(fields, positionFields)
      const old = positions.find((one) => one.id === Number(id) && one.company === own.id)
      if (id && !old) return refuse('没有找到这个职位')
      if (old?.created && !editable(old)) return refuse('修改时间已过')
      if (!findRecruiterJob(position_id) || !sent.detail || !sent.address) return refuse('职位信息不完整')
      if (old?.created) {
        Object.assign(old, sent)
        return ok(null, '修改成功')
      }
      const free = !positions.some((one) => one.company === own.id && isOpen(one))
      const one = old ?? { id: nextId(positions), company: own.id, position_id: 0, created: 0, state: 1, status: 1 }
      Object.assign(one, sent, { position_id: Number(position_id), created: free ? nowInSeconds() : 0 })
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

    getResumeBy: requireLogin(({ position_id, page, number }, { me }) => {
      const sent = receivedBy(me).filter(({ position }) => position === Number(position_id))
      return ok(paginate(sent, page, Number(number) || 10).map(asReceived))
    }),
    getAllResumeByCompanyIdStatus: requireLogin((fields, { me }) => {
      const asked = receivedBy(me).filter(({ status }) => status === Number(fields.status))
      return ok(paginate(asked, fields.page, Number(fields.number) || 10).map(asReceived))
    }),
    refuseResume: requireLogin(({ relationship_id, status }, { me }) => {
      const one = receivedBy(me).find(({ id }) => id === Number(relationship_id))
      const next = Number(status)
      if (!one) return refuse('没有找到这份简历')
      if (!(next in decisions)) return refuse('状态不对')
      if (one.status === interviewed) return refuse('面试已经完成了')
      if (next === interviewed && one.status !== invited) return refuse('还没有邀请面试')
      if (next === invited && one.status === invited) return refuse('已经邀请过了')
      // The position names whom to call about it.
      const position = `/pages/recruitment/user/recruitmentDetails?id=${one.position}`
      if (one.status === invited && next === unsuitable) notify(one.person, '公司取消了你的面试', position)
      if (next === invited) notify(one.person, '有公司请你去面试', '/pages/recruitment/user/message')
      one.status = next
      return ok(null, next === invited ? '已邀请面试' : '设置成功')
    }),
    getAllInfoDetail: requireLogin(({ relationship_id }, { me }) => {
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
