/*
 * Serves a board where logged-in users publish research requests and approved experts take them
 * on. Two in-memory lists hold the state, one of experts and one of requests, and handlers append
 * to them or change a row in place. An expert's status is never stored but worked out from the row
 * at each call, so approval comes with time alone. Accepting a request writes the expert's ID into
 * it, which moves it from the open list to the accepted one. Rows lose their internal fields
 * before they go into a reply.
 */
import { businessTypes } from '../../../src/areas/farm/research/businessTypes.ts'
import type { ResearchExpert, ResearchRequest } from '../../../src/areas/farm/research/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { getAvatarPath } from '../../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** Values of `status`, the result of the operator's review of an expert. */
const [underReview, approved, rejected] = [0, 1, 2] as const
/**
 * Counted from `registeredAt`. A row registered at second 1000 is under review through 1007 and
 * approved from 1008.
 */
const reviewSeconds = 8

/**
 * Adds server-side fields to the API record. `toResearchExpert` removes them by name, so a new
 * internal field must be listed there too, or it will appear in replies. `id` stays in the reply.
 */
interface StoredExpert extends ResearchExpert {
  /**
   * Must not be 0, because `expertId` on a request is tested for truthiness to tell whether
   * somebody has accepted it.
   */
  id: number
  /** ID of the registered user, or 0 for sample experts without an account. */
  ownerId: number
  /** Time of the registration, in Unix seconds. */
  registeredAt: number
  /**
   * Its presence alone makes the expert rejected, however long ago the registration was. `teamAdd`
   * doesn't set it, so new registrations pass the review.
   */
  rejectionReason?: string
}
interface StoredResearchRequest extends ResearchRequest {
  /**
   * Must also differ from the expert IDs, because `temdDetail` looks up both kinds of row with the
   * same parameter.
   */
  id: number
  /** ID of the user who published the research request, or 0 for sample companies without an account. */
  ownerId: number
  /** ID of the expert who has accepted the research request. */
  expertId?: number
}

/**
 * The phone number has a fixed prefix plus two digits, 51 for ID 1, so it keeps its length only
 * for IDs below 50. The registration time lies hundreds of hours back, far beyond the review
 * period.
 */
const createSampleExpert = (
  id: number,
  ownerId: number,
  [name, avatar]: [string, string],
  [employer, title]: [string, string],
  expertise: string,
  introduction: string,
): StoredExpert => ({
  id,
  ownerId,
  registeredAt: hoursAgo(900 - id),
  team_name: name,
  team_img: getAvatarPath(avatar, 'teal'),
  team_danwei: employer,
  team_zhicheng: title,
  team_zhuanye: expertise,
  team_jieshao: introduction,
  team_dizhi: '青禾县农科路5号',
  team_mobile: `139000000${50 + id}`,
})

export const experts = table('researchExperts', (): StoredExpert[] => [
  createSampleExpert(
    1,
    112,
    ['苏半夏', 'woman-health-worker-light'],
    ['桑溪镇兽医站', '执业兽医师'],
    '犊牛腹泻、呼吸道病防治',
    '在牛场看了十二年病，记了四千多份病历，想弄清本地犊牛为什么总在换季时倒下。',
  ),
  createSampleExpert(
    2,
    0,
    ['黎致远', 'man-scientist-light'],
    ['青禾农业大学动物科学系', '教授'],
    '肉牛育种、基因组选择',
    '带着学生建了川南山地牛的育种档案，专做小体型母牛的难产问题。',
  ),
  createSampleExpert(
    3,
    0,
    ['方若兰', 'woman-scientist-light'],
    ['青禾肉牛产业研究院', '副研究员'],
    '青贮饲料、低成本育肥配方',
    '用酒糟和甘蔗尾叶做饲料，一头牛一天能省两块多。',
  ),
  {
    ...createSampleExpert(
      4,
      113,
      ['孟远山', 'man-farmer-light'],
      ['孟家牛场', '兽医'],
      '运输应激',
      '拉牛的路上，怎么让牛少掉膘。',
    ),
    rejectionReason: '工作照片看不清，请重新上传',
  },
])

/**
 * A higher ID gives a later publication time: 5001 is (5010 - 5001) * 40 = 360 hours old, and 5004
 * is 240 hours old.
 */
const createSampleResearchRequest = (
  id: number,
  ownerId: number,
  [companyName, businessTypeIndex]: [string, number],
  topic: string,
  suggestedSolution: string,
  budget: string,
  expertId?: number,
): StoredResearchRequest => ({
  id,
  ownerId,
  expertId,
  demand_name: companyName,
  demand_leixing: businessTypes[businessTypeIndex],
  demand_biaoti: topic,
  demand_jiejue: suggestedSolution,
  demand_money: budget,
  demand_zhichi: '科研力量，资金，品牌建设，市场营销，其它',
  demand_renyuan: '做过同类课题的老师，最好能到场里来看',
  demand_user_name: ownerId === 103 ? '吴春生' : '丁保田',
  demand_user_mobile: ownerId ? '13800000003' : '13900000033',
  create_at: formatHoursAgo((5010 - id) * 40),
})
/**
 * Keep the rows oldest first, since replies reverse this order instead of sorting by `create_at`.
 */
const researchRequests = table('researchDemands', (): StoredResearchRequest[] => [
  createSampleResearchRequest(
    5001,
    0,
    ['丰谷牧业', 3],
    '架子牛进场头一个月掉膘怎么减',
    '分批换料，配合驱虫，记录每天的采食量',
    '10-50万元',
  ),
  createSampleResearchRequest(
    5002,
    0,
    ['河湾肉牛合作社', 6],
    '酒糟代替三成精料的育肥配方',
    '先拿二十头试三个月，比一比日增重和肉色',
    '10万元以下',
  ),
  createSampleResearchRequest(
    5003,
    103,
    ['桑溪吴家牛场', 2],
    '山地母牛产后发情晚',
    '从补饲和断奶时间入手，找出最省钱的办法',
    '10万元以下',
  ),
  createSampleResearchRequest(
    5004,
    0,
    ['石桥镇何家牛场', 4],
    '犊牛换季腹泻的早期发现',
    '用耳标测体温，早一天知道，早一天隔离',
    '10-50万元',
    1,
  ),
])

/** Simulates the operator's review: experts are approved after a few seconds, unless they have a `rejectionReason`. */
function getExpertStatus({ registeredAt, rejectionReason }: StoredExpert) {
  // Must come before the time check, or a rejected expert would count as approved once the review
  // period is over.
  if (rejectionReason) return rejected
  const isUnderReview = nowInSeconds() - registeredAt < reviewSeconds
  return isUnderReview ? underReview : approved
}
/** Returns the user's latest registration as an expert. Users can register again after a rejection. */
const findExpertByUser = (userId: number) => experts.findLast(({ ownerId }) => ownerId === userId)

/** Converts a stored expert to the record that the API returns. */
const toResearchExpert = ({ ownerId, registeredAt, rejectionReason, ...expert }: StoredExpert): ResearchExpert => expert
/** Converts a stored research request to the record that the API returns. */
const toResearchRequest = ({ ownerId, expertId, ...researchRequest }: StoredResearchRequest): ResearchRequest =>
  researchRequest

/** Replies with one page of research requests, newest first. */
function replyWithResearchRequests(page: unknown, isListed: (researchRequest: StoredResearchRequest) => boolean) {
  // `demandAdd` appends, so reversing gives newest first. `toReversed` returns a copy and leaves
  // the stored order alone.
  const newestFirst = researchRequests.filter(isListed).toReversed()
  return ok({ list: paginate(newestFirst, page).map(toResearchRequest) })
}

/**
 * Every name here is both copied from the request and required, so an optional field can't simply
 * be added to this list.
 */
const expertFields = [
  'team_name',
  'team_img',
  'team_danwei',
  'team_zhicheng',
  'team_zhuanye',
  'team_jieshao',
  'team_dizhi',
  'team_mobile',
]
const demandFields = [
  'demand_name',
  'demand_leixing',
  'demand_biaoti',
  'demand_jiejue',
  'demand_zhichi',
  'demand_money',
  'demand_renyuan',
  'demand_user_name',
  'demand_user_mobile',
]
/** Returns the request parameters with these names, or undefined if one of them is missing or empty. */
function pickRequiredFields(params: Fields, names: readonly string[]) {
  const input = pickTrimmedStrings(params, names)
  // One empty string is enough to fail the whole form.
  const isComplete = Object.values(input).every(Boolean)
  return isComplete ? input : undefined
}

/** The research board, where companies publish research requests and approved experts accept them. */
export const researchArea: Area = {
  ranking: {
    teamStatus: requireLogin((_params, { me }) => {
      const expert = findExpertByUser(me.id)
      // A null reply means that the user has never registered, as opposed to a registration with a
      // status.
      if (!expert) return ok(null)
      return ok({ id: expert.id, status: getExpertStatus(expert), message_no: expert.rejectionReason ?? '' })
    }),
    teamList: requireLogin(({ page }) => {
      const approvedExperts = experts.filter((expert) => getExpertStatus(expert) === approved)
      return ok({ list: paginate(approvedExperts, page).map(toResearchExpert) })
    }),
    teamAdd: requireLogin((params, { me }) => {
      const input = pickRequiredFields(params, expertFields)
      if (!input) return refuse('请填写完整')
      const previous = findExpertByUser(me.id)
      // Only a rejected expert gets past this. The rejected row stays in the table, and the new
      // one takes over because `findExpertByUser` searches from the end.
      if (previous && getExpertStatus(previous) !== rejected) return refuse('您已经注册过了')
      experts.push({ ...input, id: nextId(), ownerId: me.id, registeredAt: nowInSeconds() })
      return ok(null, '提交成功，请等待审核')
    }),
    getleixing: requireLogin(() => ok(businessTypes)),
    demandAdd: requireLogin((params, { me }) => {
      const input = pickRequiredFields(params, demandFields)
      if (!input) return refuse('请填写完整')
      // `expertId` is left out, so the request starts in `demandList` and stays there until
      // `jiedan` sets it.
      researchRequests.push({
        ...input,
        id: nextId(),
        ownerId: me.id,
        create_at: formatTime(nowInSeconds()),
      })
      return ok(null, '发布成功')
    }),
    demandList: requireLogin(({ page }) => replyWithResearchRequests(page, ({ expertId }) => !expertId)),
    jiebangList: requireLogin(({ page }) => replyWithResearchRequests(page, ({ expertId }) => Boolean(expertId))),
    myDemandList: requireLogin(({ page }, { me }) =>
      replyWithResearchRequests(page, ({ ownerId }) => ownerId === me.id),
    ),
    temdDetail: requireLogin(({ id }, { me }) => {
      const expert = experts.find((row) => row.id === Number(id))
      // Owners can read their own record while it is under review or rejected. For others, such an
      // expert falls through to the request lookup and ends in the "not found" refusal.
      const canReadExpert = expert && (getExpertStatus(expert) === approved || expert.ownerId === me.id)
      if (canReadExpert) return ok(toResearchExpert(expert))
      const researchRequest = researchRequests.find((row) => row.id === Number(id))
      return researchRequest ? ok(toResearchRequest(researchRequest)) : refuse('没有找到')
    }),
    jiedan: requireLogin(({ id }, { me }) => {
      const expert = findExpertByUser(me.id)
      if (!expert || getExpertStatus(expert) !== approved) return refuse('请先去专家注册')
      const researchRequest = researchRequests.find((row) => row.id === Number(id))
      // An unknown ID gets the same refusal as a request that is already taken. The first expert
      // to accept keeps the request.
      if (!researchRequest || researchRequest.expertId) return refuse('这个需求已经有人揭榜了')
      if (researchRequest.ownerId === me.id) return refuse('不能揭自己发布的榜')
      // Stores the ID of the expert row, not of the user.
      researchRequest.expertId = expert.id
      return ok(null, '揭榜成功，我们会联系双方')
    }),
  },
}
