import { businesses } from '../../../src/areas/farm/research/businesses.ts'
import type { ResearchDemand, ResearchExpert } from '../../../src/areas/farm/research/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getAvatarPath } from '../../pictures/paths.ts'

const [waiting, approved, refused] = [0, 1, 2]
/** How long the institute looks at a registration, in seconds. */
const reviewing = 8

interface Expert extends ResearchExpert {
  id: number
  owner: number
  since: number
  refusedFor?: string
}
interface Demand extends ResearchDemand {
  id: number
  owner: number
  /** The expert who has taken it. */
  taken?: number
}

const expert = (
  id: number,
  owner: number,
  [team_name, drawing]: [string, string],
  [team_danwei, team_zhicheng]: [string, string],
  team_zhuanye: string,
  team_jieshao: string,
): Expert => ({
  id,
  owner,
  since: hoursAgo(900 - id),
  team_name,
  team_img: getAvatarPath(drawing, 'teal'),
  team_danwei,
  team_zhicheng,
  team_zhuanye,
  team_jieshao,
  team_dizhi: '青禾县农科路5号',
  team_mobile: `139000000${50 + id}`,
})

export const experts = table('researchExperts', (): Expert[] => [
  expert(
    1,
    112,
    ['苏半夏', 'woman-health-worker-light'],
    ['桑溪镇兽医站', '执业兽医师'],
    '犊牛腹泻、呼吸道病防治',
    '在牛场看了十二年病，记了四千多份病历，想弄清本地犊牛为什么总在换季时倒下。',
  ),
  expert(
    2,
    0,
    ['黎致远', 'man-scientist-light'],
    ['青禾农业大学动物科学系', '教授'],
    '肉牛育种、基因组选择',
    '带着学生建了川南山地牛的育种档案，专做小体型母牛的难产问题。',
  ),
  expert(
    3,
    0,
    ['方若兰', 'woman-scientist-light'],
    ['青禾肉牛产业研究院', '副研究员'],
    '青贮饲料、低成本育肥配方',
    '用酒糟和甘蔗尾叶做饲料，一头牛一天能省两块多。',
  ),
  {
    ...expert(4, 113, ['孟远山', 'man-farmer-light'], ['孟家牛场', '兽医'], '运输应激', '拉牛的路上，怎么让牛少掉膘。'),
    refusedFor: '工作照片看不清，请重新上传',
  },
])

const demand = (
  id: number,
  owner: number,
  [demand_name, business]: [string, number],
  demand_biaoti: string,
  demand_jiejue: string,
  demand_money: string,
  taken?: number,
): Demand => ({
  id,
  owner,
  taken,
  demand_name,
  demand_leixing: businesses[business],
  demand_biaoti,
  demand_jiejue,
  demand_money,
  demand_zhichi: '科研力量，资金，品牌建设，市场营销，其它',
  demand_renyuan: '做过同类课题的老师，最好能到场里来看',
  demand_user_name: owner === 103 ? '吴春生' : '丁保田',
  demand_user_mobile: owner ? '13800000003' : '13900000033',
  create_at: formatHoursAgo((5010 - id) * 40),
})
const demands = table('researchDemands', (): Demand[] => [
  demand(5001, 0, ['丰谷牧业', 3], '架子牛进场头一个月掉膘怎么减', '分批换料，配合驱虫，记录每天的采食量', '10-50万元'),
  demand(
    5002,
    0,
    ['河湾肉牛合作社', 6],
    '酒糟代替三成精料的育肥配方',
    '先拿二十头试三个月，比一比日增重和肉色',
    '10万元以下',
  ),
  demand(5003, 103, ['桑溪吴家牛场', 2], '山地母牛产后发情晚', '从补饲和断奶时间入手，找出最省钱的办法', '10万元以下'),
  demand(
    5004,
    0,
    ['石桥镇何家牛场', 4],
    '犊牛换季腹泻的早期发现',
    '用耳标测体温，早一天知道，早一天隔离',
    '10-50万元',
    1,
  ),
])

const statusOf = ({ since, refusedFor }: Expert) =>
  refusedFor ? refused! : nowInSeconds() - since < reviewing ? waiting! : approved!
/** The newest registration holds. */
const ownOf = (user: number) => experts.findLast(({ owner }) => owner === user)

const seenExpert = ({ owner: _owner, since: _since, refusedFor: _why, ...told }: Expert): ResearchExpert => told
const seenDemand = ({ owner: _owner, taken: _taken, ...told }: Demand): ResearchDemand => told
const listed = (page: unknown, fits: (one: Demand) => boolean) =>
  ok({ list: paginate(demands.filter(fits).toReversed(), page).map(seenDemand) })

const aboutExperts = [
  'team_name',
  'team_img',
  'team_danwei',
  'team_zhicheng',
  'team_zhuanye',
  'team_jieshao',
  'team_dizhi',
  'team_mobile',
]
const aboutDemands = [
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
/** Nothing, where one of them is missing. */
function allOf(fields: Fields, names: readonly string[]) {
  const said = pickTexts(fields, names)
  return Object.values(said).every(Boolean) ? said : undefined
}

/** The research board: experts register, firms ask, and who is approved takes what they ask for. */
export const researchArea: Area = {
  ranking: {
    teamStatus: requireLogin((_fields, { me }) => {
      const mine = ownOf(me.id)
      return ok(mine ? { id: mine.id, status: statusOf(mine), message_no: mine.refusedFor ?? '' } : null)
    }),
    teamList: requireLogin(({ page }) => {
      const found = experts.filter((one) => statusOf(one) === approved)
      return ok({ list: paginate(found, page).map(seenExpert) })
    }),
    teamAdd: requireLogin((fields, { me }) => {
      const said = allOf(fields, aboutExperts)
      if (!said) return refuse('请填写完整')
      const mine = ownOf(me.id)
      if (mine && statusOf(mine) !== refused) return refuse('您已经注册过了')
      experts.push({ ...said, id: nextId(experts), owner: me.id, since: nowInSeconds() })
      return ok(null, '提交成功，请等待审核')
    }),
    getleixing: requireLogin(() => ok(businesses)),
    demandAdd: requireLogin((fields, { me }) => {
      const said = allOf(fields, aboutDemands)
      if (!said) return refuse('请填写完整')
      demands.push({ ...said, id: nextId(demands), owner: me.id, create_at: formatTime(nowInSeconds()) })
      return ok(null, '发布成功')
    }),
    demandList: requireLogin(({ page }) => listed(page, ({ taken }) => !taken)),
    jiebangList: requireLogin(({ page }) => listed(page, ({ taken }) => !!taken)),
    myDemandList: requireLogin(({ page }, { me }) => listed(page, ({ owner }) => owner === me.id)),
    temdDetail: requireLogin(({ id }, { me }) => {
      const known = experts.find((one) => one.id === Number(id))
      if (known && (statusOf(known) === approved || known.owner === me.id)) return ok(seenExpert(known))
      const asked = demands.find((one) => one.id === Number(id))
      return asked ? ok(seenDemand(asked)) : refuse('没有找到')
    }),
    jiedan: requireLogin(({ id }, { me }) => {
      const mine = ownOf(me.id)
      if (!mine || statusOf(mine) !== approved) return refuse('请先去专家注册')
      const asked = demands.find((one) => one.id === Number(id))
      if (!asked || asked.taken) return refuse('这个需求已经有人揭榜了')
      if (asked.owner === me.id) return refuse('不能揭自己发布的榜')
      asked.taken = mine.id
      return ok(null, '揭榜成功，我们会联系双方')
    }),
  },
}
