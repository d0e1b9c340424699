/*
 * Provides the data for appeals that residential communities send to government departments, and
 * for lists of public institutions and departments. An appeal points to its account through
 * `account` and carries its whole history in `detail`, so no separate table of steps has to be
 * joined. Accounts and appeals are created by functions passed to `table`, while the other lists
 * are plain constants built when the module loads. Topics, institutions and departments take their
 * IDs from their position, so inserting an entry anywhere but at the end renumbers those after it.
 */
import type { AppealRecord, AppealStep, InstitutionRecord } from '../../src/areas/city/whistle/replies.ts'
import { getAvatarPath, getHomeBannerPath, getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'

/** Party branches use these accounts to ask government departments for help on behalf of a residential community. */
export const whistleAccounts = table('whistleAccounts', () => [
  { id: 71, user_name: '槐花巷小区党支部', mobile: '13800000002', password: 'chuishao123' },
])

/** Topics of appeals, such as fire safety. */
export const appealTopics = [
  '水电气供应',
  '物业服务纠纷',
  '排污管网',
  '消防安全',
  '老旧小区电梯改造',
  '网络安装',
  '绿化',
  '其他',
].map((title, index) => ({ id: index + 1, title }))

/** A residential community's request to government departments. */
export interface Appeal extends AppealRecord {
  id: number
  /**
   * ID of the row in `whistleAccounts` that made the appeal.
   */
  account: number
  /**
   * Set with `hoursAgo`, whereas the times of the steps in `detail` come from `formatHoursAgo`.
   */
  create_time: number
  /**
   * 1 while departments are still working on the appeal, 2 once it is closed. In the rows below,
   * status 2 goes together with an `end_time` and a last step of type 3.
   */
  status: number
  /**
   * Steps from oldest to newest. The first is the acceptance by the joint office, followed by the
   * replies of departments.
   */
  detail: AppealStep[]
}

/** Creates the step in which the joint office (department 0) accepted an appeal. */
const createAppealAcceptanceStep = (hoursSinceAcceptance: number): AppealStep => ({
  department_id: 0,
  type: 0,
  department_name: '',
  content: '联席办已受理',
  time: formatHoursAgo(hoursSinceAcceptance),
})

/**
 * The hours must fall from step to step to keep each history in order: appeal 802 is created 260
 * hours ago, accepted at 258, answered at 250, 240 and 191, and closed at 190. The department IDs
 * in the steps are numbered separately from `departments`: 12 is the housing committee here, but
 * the market regulator there.
 */
export const appeals = table('appeals', (): Appeal[] => [
  {
    id: 801,
    account: 71,
    appeal_title: '3栋电梯加装，一楼不同意',
    create_time: hoursAgo(30),
    status: 1,
    appeal_content: '十二户里有十户签了字，一楼两户担心采光。想请住建部门来讲一讲怎么补偿。',
    evaluate: '',
    detail: [
      createAppealAcceptanceStep(28),
      {
        department_id: 12,
        type: 1,
        department_name: '县住房城乡建委',
        department_peple: '廖建国',
        time: formatHoursAgo(20),
        content: '周五下午到小区开协调会，请两户都到场。',
      },
    ],
  },
  {
    id: 802,
    account: 71,
    appeal_title: '雨水井盖坏了两个',
    create_time: hoursAgo(260),
    status: 2,
    evaluate: '',
    appeal_content: '北门外人行道上，晚上看不见，已经有人绊倒。',
    end_time: hoursAgo(190),
    detail: [
      createAppealAcceptanceStep(258),
      {
        department_id: 21,
        type: 1,
        department_name: '县城市管理局',
        department_peple: '牟强',
        time: formatHoursAgo(250),
        content: '已放警示桩，井盖在调。',
      },
      {
        department_id: 33,
        type: 2,
        department_name: '桑溪镇人民政府',
        time: formatHoursAgo(240),
        content: '社区网格员每晚去看一次。',
      },
      {
        department_id: 21,
        type: 3,
        department_name: '县城市管理局',
        time: formatHoursAgo(191),
        content: '两个井盖都换好了，照片在附件里。',
        files: getPicturePath('construction', 'green'),
      },
    ],
  },
  {
    id: 803,
    account: 71,
    appeal_title: '晚上七点后水压低',
    create_time: hoursAgo(700),
    status: 2,
    appeal_content: '五楼以上洗不了澡。',
    end_time: hoursAgo(600),
    evaluate: '满意',
    detail: [
      createAppealAcceptanceStep(698),
      {
        department_id: 41,
        type: 3,
        department_name: '青禾自来水公司',
        department_peple: '舒平',
        time: formatHoursAgo(601),
        content: '加压泵换了新的，六楼试过，够用。',
      },
    ],
  },
])

/**
 * `categoryId` in `institutions` refers to these IDs, so change both together. Category 105 has
 * two institutions, the others one each.
 */
export const institutionCategories = [
  { id: 105, name: '党群服务中心' },
  { id: 106, name: '便民服务' },
  { id: 107, name: '志愿服务' },
]
/** Public services run by the party, such as service centres and volunteer stations. */
export const institutions: (InstitutionRecord & { id: number; categoryId: number })[] = (
  [
    [
      105,
      '桑溪镇党群服务中心',
      '办事、开会、看书，都在一楼。',
      '青禾县桑溪镇槐树街 1 号',
      29.5481,
      106.5558,
      'classical-building',
    ],
    [105, '石桥镇党群服务中心', '周六上午也有人值班。', '青禾县石桥镇桥头 1 号', 29.5329, 106.5685, 'office-building'],
    [
      106,
      '书院街便民服务点',
      '交水费、交电费、复印，不收手续费。',
      '青禾县书院街 8 号',
      29.5462,
      106.5531,
      'convenience-store',
    ],
    [107, '槐花巷志愿服务站', '帮老人换灯泡、修水龙头。', '青禾县桑溪镇槐树街 18 号', 29.5485, 106.5562, 'handshake'],
  ] as const
).map(([categoryId, title, content, address, latitude, longitude, drawing], index) => ({
  id: index + 1,
  categoryId,
  title,
  content,
  address,
  latitude: String(latitude),
  longitude: String(longitude),
  title_img: getPicturePath(drawing, 'red'),
  carousel_img: [
    getHomeBannerPath('有事您说话', title, `${drawing}.triangular-flag`, 'red'),
    getPicturePath(drawing, 'amber'),
  ].join(','),
  // Only the first institution has staff.
  partyPersonnel: index
    ? []
    : [
        {
          img: getAvatarPath('man-light', 'red'),
          name: '程立群',
          phone: '0771-6820110',
          duty: '中心主任',
          oath: '您的事，当天回话。',
        },
        {
          img: getAvatarPath('woman-light', 'amber'),
          name: '陈桂兰',
          phone: '0771-6820111',
          duty: '窗口服务',
          oath: '一次说清楚要带什么。',
        },
      ],
}))

/** Government departments where users can check in. */
export const departments = [
  '财政局',
  '教育局',
  '公安局',
  '民政局',
  '卫生健康委',
  '农业农村局',
  '交通局',
  '文化旅游局',
  '水利局',
  '住房城乡建委',
  '城市管理局',
  '市场监管局',
  '税务局',
  '档案馆',
].map((name, index) => ({ id: index + 1, name }))
