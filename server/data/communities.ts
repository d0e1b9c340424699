import { getBannerPath, getAvatarPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { toHtmlParagraphs } from './html.ts'

/** Residential communities. Users can also choose them in the address form for parcels. */
export const communities = table('communities', () =>
  (
    [
      ['槐花巷小区', '十二栋楼，一棵两百年的槐树', '桑溪镇槐树街18号', 'houses', 'green', 286, 31, '0771-6820101'],
      [
        '书院里',
        '老书院改的院子，晚上有人说书',
        '青禾县书院路6号',
        'classical-building',
        'sand',
        142,
        18,
        '0771-6820102',
      ],
      ['人民路社区', '菜场、学校、医院都在楼下', '青禾县人民路45号', 'cityscape', 'blue', 97, 12, ''],
      [
        '南坡新村',
        '去年交房，阳台看得见橘园',
        '南坡村橘园路1号',
        'house-with-garden',
        'amber',
        203,
        24,
        '0771-6820104',
      ],
    ] as const
  ).map(([name, synopsis, address, drawing, tint, area_fabulous, good_man, mobile], index) => ({
    id: index + 1,
    name,
    synopsis,
    address,
    img: getPicturePath(drawing, tint),
    area_fabulous,
    good_man,
    mobile,
  })),
)

/**
 * Creates the same sample records for every community. Each record ID combines the row number and the community ID: in
 * community 4, the third row gets the ID 34.
 */
const createRecordsForEachCommunity = <Row, SampleRecord extends object>(
  rows: readonly Row[],
  createRecord: (row: Row, index: number) => SampleRecord,
) =>
  rows.flatMap((row, index) =>
    communities.map((community) => ({
      ...createRecord(row, index),
      id: (index + 1) * 10 + community.id,
      area: community.id,
    })),
  )

interface Home {
  id: number
  /** Community ID. */
  area: number
  /** Name of the owner. */
  master: string
  floor: string
  house_area: number
  car_area: number
  phone: string
  approve_user_img: string
  /** ID of the user who is verified as the owner, or 0. */
  user: number
}
const createSampleHome = (
  id: number,
  communityId: number,
  [ownerName, phone]: [string, string],
  floor: string,
  [homeArea, garageArea]: [number, number],
  [verifiedUserId, ownerPhoto] = [0, ''],
): Home => ({
  id,
  area: communityId,
  master: ownerName,
  phone,
  floor,
  house_area: homeArea,
  car_area: garageArea,
  user: verifiedUserId,
  approve_user_img: ownerPhoto,
})

/** All homes in the communities. Some of the owners aren't verified in the app. */
export const homes = table('communityHomes', (): Home[] => [
  createSampleHome(
    1,
    1,
    ['林小满', '13800000001'],
    '3栋1单元502',
    [89.6, 12],
    [101, getAvatarPath('woman-light', 'pink')],
  ),
  createSampleHome(2, 4, ['林小满', '13800000001'], '1栋2单元301', [76.2, 0]),
  createSampleHome(
    3,
    1,
    ['周德海', '13800000002'],
    '1栋1单元102',
    [118, 18],
    [102, getAvatarPath('old-man-light', 'sand')],
  ),
  createSampleHome(
    4,
    1,
    ['陈桂兰', '13800000007'],
    '5栋2单元101',
    [62.5, 0],
    [107, getAvatarPath('old-woman-light', 'violet')],
  ),
  createSampleHome(5, 4, ['赵大勇', '13800000004'], '2栋1单元603', [94, 12]),
  createSampleHome(6, 4, ['赵大勇', '13800000004'], '2栋1单元604', [58, 0]),
])

interface Post {
  id: number
  /** Community ID. */
  area: number
  /** 2: discussion, 5: activity. */
  type: number
  title: string
  title_img: string
  details: string
  create_time: string
  comments: { user: number; create_time: string; content: string }[]
  /** IDs of the users who like the post. */
  likers: number[]
}
/** Discussions and activities, oldest first. */
export const posts = table('communityPosts', (): Post[] =>
  createRecordsForEachCommunity(
    [
      [2, '快递柜放哪边', 'package', 'sand', '东门人多，西门有雨棚。大家说说，放哪边取件方便？', 3],
      [5, '周六一起补种桂花', 'potted-plant', 'green', '上午八点半在凉亭集合，工具和手套都备好了，孩子也能来。', 0],
      [2, '楼道里的旧家具怎么办', 'couch-and-lamp', 'amber', '消防通道堵了三处。下周三清运车来，能搬的先搬到楼下。', 1],
      [5, '重阳节百家宴', 'pot-of-food', 'red', '一家一个菜，坐满了二十桌。谢谢搬桌子的年轻人。', 0],
    ] as const,
    ([type, title, drawing, tint, text, commentCount], index) => ({
      type,
      title,
      title_img: getPicturePath(drawing, tint),
      details: `<p>${text}</p><p><img src="/img${getBannerPath(title, '', drawing, tint)}" alt=""></p>`,
      create_time: formatHoursAgo(24 * (30 - 6 * index)),
      comments: [
        { user: 107, create_time: formatHoursAgo(60), content: '西门好，下雨不用打伞。' },
        { user: 102, create_time: formatHoursAgo(50), content: '东门离停车的地方近。' },
        { user: 108, create_time: formatHoursAgo(20), content: '能不能两边各放一组？' },
      ].slice(0, commentCount),
      likers: type === 5 ? [107, 102, 108] : [],
    }),
  ),
)

interface Vote {
  id: number
  /** Community ID. */
  area: number
  title: string
  content: string
  create_time: string
  end_time: number
  /** 1: one option, 2: several options. */
  vote_type: number
  /** The maximum number of options that a voter can choose. */
  vote_num: number
  /** `people` is the number of households that chose the option, and `area` their total floor area in m². */
  options: { choose: string; people: number; area: number }[]
  /** The number of households that have voted in the sample data. */
  initialVoterCount: number
  /** IDs of the users who have voted in the app. */
  voters: number[]
}
export const votes = table('communityVotes', (): Vote[] =>
  createRecordsForEachCommunity(
    [
      ['小区大门刷什么颜色', -40, 1, '选一个颜色，国庆前刷好。', ['砖红', '墨绿', '米白']],
      ['要不要换物业公司', 90, 1, '合同月底到期。一户一票，面积另外计算。', ['续签两年', '重新招标']],
      [
        '电瓶车棚建在哪里',
        120,
        2,
        '预算够建两处，每户最多选两项。',
        ['2号楼东边空地', '大门右手边', '地下车库B区', '不用建'],
      ],
    ] as const,
    ([title, hoursLeft, vote_type, text, choices], index) => {
      const options = choices.map((choose, optionIndex) => {
        const people = 62 - 17 * optionIndex + index
        return { choose, people, area: people * 91 }
      })
      const chosenOptionCount = options.reduce((sum, { people }) => sum + people, 0)
      return {
        title,
        vote_type,
        // In the sample votes, the type is also the limit: one option for type 1, and two options for type 2.
        vote_num: vote_type,
        content: `<p>${text}</p>`,
        // Assume that every household has chosen the maximum number of options.
        initialVoterCount: chosenOptionCount / vote_type,
        voters: [],
        create_time: formatHoursAgo(200 - 20 * index),
        end_time: hoursAgo(-hoursLeft),
        options,
      }
    },
  ),
)

interface Question {
  /** Community ID. */
  area: number
  user: number
  problem: string
  /** Time of the question, in Unix seconds. */
  askedAt: number
  reply?: string
}
export const questions = table('communityQuestions', (): Question[] =>
  communities.flatMap(({ id: area }) => [
    {
      area,
      user: 107,
      problem: '3栋的声控灯不亮，晚上看不见台阶',
      askedAt: hoursAgo(30),
      reply: '灯泡已换，谢谢提醒。',
    },
    {
      area,
      user: 102,
      problem: '周末能不能借会议室给孩子过生日？',
      askedAt: hoursAgo(80),
      reply: '可以，提前一天到物业登记。',
    },
  ]),
)

interface Article {
  id: number
  /** Community ID. */
  area: number
  categoryId: number
  /** ID of the author, or 0 for the owners' committee. */
  user: number
  title: string
  details: string
  title_img: string
  create_time: string
  video?: string
  end_time?: number
  name?: string
  phone?: string
  /** When the resident submitted the article for review, in Unix seconds. */
  submittedAt: number
  isRejected?: boolean
}
/** Article category IDs. Residents write articles in the first three categories, and the owners' committee the rest. */
export const articleCategories = {
  goodDeeds: 1,
  interestGroups: 4,
  parentingTips: 5,
  finance: 2,
  rules: 3,
  broadcasts: 6,
  health: 10,
  classroom: 11,
  schoolWhitelist: 12,
}

export const articles = table('communityArticles', (): Article[] => {
  const committeeArticles = [
    [
      articleCategories.broadcasts,
      '明天上午停水三小时',
      'potable-water',
      'blue',
      toHtmlParagraphs('九点到十二点换总阀，请提前接好水。', '五楼以上恢复供水会晚半小时。'),
    ],
    [
      articleCategories.broadcasts,
      '电梯年检',
      'elevator',
      'sand',
      toHtmlParagraphs('周四下午两点起，每部电梯停四十分钟。'),
    ],
    [
      articleCategories.finance,
      '十一月公共收益',
      'bar-chart',
      'green',
      toHtmlParagraphs('广告位 3200 元，停车费 8460 元。', '支出：换路灯 1280 元，修围栏 960 元。'),
    ],
    [
      articleCategories.finance,
      '维修基金使用明细',
      'receipt',
      'amber',
      toHtmlParagraphs('屋面防水 2.4 万元，三家报价附在公告栏。'),
    ],
    [articleCategories.rules, '停车管理办法', 'automobile', 'blue', toHtmlParagraphs('一户一位，访客车两小时内免费。')],
    [
      articleCategories.health,
      '入冬了，老人怎么防摔',
      'stethoscope',
      'teal',
      toHtmlParagraphs('起床先坐三十秒。', '浴室铺防滑垫，夜里留一盏灯。'),
    ],
    [
      articleCategories.classroom,
      '垃圾分类一看就会',
      'wastebasket',
      'green',
      toHtmlParagraphs('剩菜进绿桶，快递盒压平进蓝桶。'),
    ],
    [
      articleCategories.schoolWhitelist,
      '教育白名单',
      'school',
      'violet',
      toHtmlParagraphs('以下机构证照齐全，收费公开：', '青禾少年宫、桑溪书法社、南坡足球俱乐部。'),
    ],
  ] as const
  const residentArticles = [
    [
      articleCategories.interestGroups,
      102,
      '周三晚上下象棋',
      'chess-pawn',
      'sand',
      '凉亭里三张桌子，会不会都能来。茶水自带。',
      '周德海',
    ],
    [
      articleCategories.interestGroups,
      101,
      '周末羽毛球',
      'badminton',
      'green',
      '体育馆两片场地，还差三个人。球拍可以借。',
      '林小满',
    ],
    [
      articleCategories.parentingTips,
      108,
      '孩子写作业总拖拉',
      'alarm-clock',
      'red',
      '先做最短的一科，十五分钟歇一次，比催管用。',
      '',
    ],
    [
      articleCategories.goodDeeds,
      107,
      '谢谢帮我搬煤气罐的小伙子',
      'thumbs-up-light',
      'amber',
      '五楼，没有电梯，他扛了就走，名字也没留。',
      '',
    ],
  ] as const
  return [
    ...createRecordsForEachCommunity(committeeArticles, ([categoryId, title, drawing, tint, details], index) => ({
      categoryId,
      title,
      details,
      user: 0,
      title_img: getPicturePath(drawing, tint),
      submittedAt: 0,
      create_time: formatHoursAgo(20 + 50 * index),
    })),
    ...createRecordsForEachCommunity(
      residentArticles,
      ([categoryId, user, title, drawing, tint, details, name], index) => ({
        categoryId,
        title,
        details,
        user,
        title_img: `,${getPicturePath(drawing, tint)}`,
        submittedAt: 0,
        create_time: formatHoursAgo(5 + 30 * index),
        ...(name && { name, phone: `13800000${user}`, end_time: hoursAgo(-70) }),
      }),
    ).map((article) => ({ ...article, id: article.id + 500 })),
    ...communities.map(({ id: area }) => ({
      id: 600 + area,
      area,
      categoryId: articleCategories.interestGroups,
      user: 101,
      title: '拼车去县城',
      details: '每天七点，四个座。',
      title_img: '',
      create_time: formatHoursAgo(100),
      end_time: hoursAgo(-20),
      name: '林小满',
      phone: '13800000001',
      submittedAt: 0,
      isRejected: true,
    })),
  ]
})

/** Creates a person with sample points and a sample phone number. Both depend on `index`. */
const createSampleCommunityMember = (name: string, job: string, drawing: string, tint: Tint, index: number) => ({
  name,
  job,
  picture: getAvatarPath(drawing, tint),
  points: 120 - 25 * index,
  phone: `139000008${10 + index}`,
})
/** Contact persons for the residents. All communities share the same sample people. */
export const members = {
  partyBranch: [
    createSampleCommunityMember('田秀英', '书记', 'old-woman-light', 'red', 0),
    createSampleCommunityMember('罗建平', '组织委员', 'man-office-worker-light', 'blue', 1),
  ],
  ownersCommittee: [
    createSampleCommunityMember('程立群', '主任', 'man-judge-light', 'sand', 0),
    createSampleCommunityMember('陈桂兰', '副主任', 'old-woman-light', 'violet', 1),
    createSampleCommunityMember('何静', '委员', 'woman-teacher-light', 'teal', 2),
  ],
  propertyStaff: [
    createSampleCommunityMember('高秋月', '物业经理', 'woman-office-worker-light', 'teal', 3),
    createSampleCommunityMember('石大顺', '水电工', 'man-mechanic-light', 'amber', 4),
    createSampleCommunityMember('严守义', '保安队长', 'man-guard-light', 'blue', 5),
  ],
}

/** A survey about the property management. */
interface Survey {
  id: number
  /** Community ID. */
  area: number
  title: string
  img: string
  create_time: string
  content: string
  end_time: number
  /** `status` is 1 if residents can choose one answer, or 2 if they can choose several. */
  questions: { id: number; title: string; status: number; options: readonly string[] }[]
  /** Submitted answers, keyed by user ID and then by question ID. */
  answers: Record<number, Record<string, string | readonly string[]>>
}
export const surveys = table('communitySurveys', (): Survey[] =>
  createRecordsForEachCommunity(
    [
      ['第四季度物业测评', 'memo', 'teal', 200, false],
      ['第三季度物业测评', 'clipboard', 'sand', -1800, true],
    ] as const,
    ([title, drawing, tint, hoursLeft, isAnswered]): Omit<Survey, 'id' | 'area'> => ({
      title,
      img: getPicturePath(drawing, tint),
      create_time: formatHoursAgo(300 - hoursLeft),
      end_time: hoursAgo(-hoursLeft),
      answers: isAnswered ? { 101: { 1: '满意', 2: ['保洁', '绿化'], 3: '不用' } } : {},
      content: toHtmlParagraphs('三个问题，一分钟答完。结果写进物业的考核。'),
      questions: [
        { id: 1, title: '您对物业满意吗', status: 1, options: ['满意', '一般', '不满意'] },
        { id: 2, title: '哪些做得好', status: 2, options: ['保洁', '保安', '绿化', '维修'] },
        { id: 3, title: '要不要增加夜间巡逻', status: 1, options: ['要', '不用'] },
      ],
    }),
  ),
)

/** Prizes in each community's prize draw. Residents win them in this order. */
export const prizes = [
  {
    name: '5公斤新米',
    img: getPicturePath('cooked-rice', 'red'),
    sponsor: '老槐树粮油铺',
    sponsorUserId: 102,
    url: '/pages/merchant/shop/shop?id=11',
    type_name: '实物',
    amount: 0,
  },
  {
    name: '8.8元红包',
    img: getPicturePath('red-envelope', 'red'),
    sponsor: '',
    sponsorUserId: 0,
    url: '',
    type_name: '红包',
    amount: 8.8,
  },
  {
    name: '紫砂壶',
    img: getPicturePath('teapot', 'teal'),
    sponsor: '老槐树粮油铺',
    sponsorUserId: 102,
    url: '',
    type_name: '实物',
    amount: 0,
  },
]
/** Creates a prize draw that has already started. `hoursAgo` with a negative number returns a time in the future. */
export const createSamplePrizeDraw = () => ({
  start_time: hoursAgo(48),
  end_time: hoursAgo(-240),
  win_time: hoursAgo(-480),
  address: '桑溪镇槐树街12号老槐树粮油铺',
  phone: '0771-6810011',
  ad_words: '满59元送到家',
  url: '/pages/merchant/shop/shop?id=11',
})
interface WonPrize {
  id: number
  /** Community ID. */
  area: number
  user: number
  prizeIndex: number
  isCollected: boolean
}
export const wonPrizes = table('communityWins', (): WonPrize[] => [
  { id: 1, area: 1, user: 102, prizeIndex: 1, isCollected: true },
  { id: 2, area: 1, user: 107, prizeIndex: 2, isCollected: false },
])

const reviewDurationInSeconds = 8
/** Returns whether the operator has finished reviewing a submission. `submittedAt` is in Unix seconds. */
export const isReviewFinished = (submittedAt: number) => nowInSeconds() - submittedAt >= reviewDurationInSeconds
