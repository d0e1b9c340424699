import { getBannerPath, getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { toHtmlParagraphs } from './html.ts'

interface Comment {
  id: number
  uid: number
  /** ID of the comment that this comment replies to. Undefined for comments on the post itself. */
  replyToId?: number
  content: string
  create_at: number
}

/**
 * A member's post or question, or the operator's review of an event. All three share one table, because requests to
 * like, comment on or delete an item contain only its ID, not its kind.
 */
export interface NewsItem {
  id: number
  kind: 'post' | 'question' | 'review'
  /** Member ID of the author. 0 for the operator. */
  uid: number
  title: string
  content: string
  pictures: string[]
  create_at: number
  readers: number
  /** IDs of the members who have tapped "like" in the app. */
  likers: number[]
  /** Number of likes in the sample data, in addition to those in `likers`. */
  likes: number
  options: { question: string; votes: number }[]
  /** Maps member IDs to the number of the poll option that the member has chosen. The first option is 1. */
  voters: Record<number, number>
  comments: Comment[]
}

/** Creates a post, question or review. Fields that aren't given are empty. */
export const createNewsItem = (fields: Partial<NewsItem> & Pick<NewsItem, 'id' | 'kind' | 'create_at'>): NewsItem => ({
  uid: 0,
  title: '',
  content: '',
  pictures: [],
  readers: 0,
  likers: [],
  likes: 0,
  options: [],
  voters: {},
  comments: [],
  ...fields,
})

/** `repliesTo` is the index of an earlier comment on the same post. */
type SampleComment = [uid: number, content: string, repliesTo?: number]

/** Creates sample comments on a post or question, posted 15 minutes apart. */
function createSampleComments(newsId: number, firstCommentAgeInHours: number, comments: SampleComment[]): Comment[] {
  const getCommentId = (index: number) => newsId * 10 + index
  return comments.map(([uid, content, repliesTo], index) => {
    const hoursAfterFirstComment = index / 4
    return {
      id: getCommentId(index),
      uid,
      content,
      create_at: hoursAgo(firstCommentAgeInHours - hoursAfterFirstComment),
      replyToId: repliesTo === undefined ? undefined : getCommentId(repliesTo),
    }
  })
}

type SamplePost = [
  uid: number,
  ageInHours: number,
  content: string,
  pictures: string,
  likes: number,
  ...comments: SampleComment[],
]
const samplePosts: SamplePost[] = [
  [
    503,
    2,
    '南坡的橘子红了，周末去摘了两筐。山上风大，记得带外套。',
    'tangerine basket mountain',
    12,
    [501, '路好走吗？我妈也想去。'],
    [503, '新修的，车能开到半坡。', 0],
    [505, '橘子甜不甜？'],
  ],
  [
    506,
    5,
    '牛场今早添了一头小牛，站起来只用了十分钟。',
    'cow',
    8,
    [504, '记得看看脐带。'],
    [506, '看过了，好着呢。', 0],
  ],
  [502, 9, '从成都回来的路上，云在脚底下。', 'sunrise-over-mountains articulated-lorry', 5, [501, '开慢点']],
  [501, 26, '教小朋友包了一下午汤圆，桌上全是面粉。', 'bowl-with-spoon cooked-rice dumpling cookie', 0],
  [505, 30, '桌子打好了，榫卯的，一颗钉子没用。', 'hammer', 21, [504, '接单吗？'], [505, '排到下个月了。', 0]],
  [504, 47, '出诊回来，狗在门口等我。', 'dog-face house', 17],
  [513, 52, '果园收工。今年最后一车，送给愿意来搬筐的人。', 'tangerine tractor', 9],
  [510, 71, '今天的第一束花。', 'bouquet', 14, [501, '是桔梗吗？'], [510, '是，快开完了。', 0]],
  [507, 80, '画了一整天的老槐树，叶子画不完。', 'artist-palette deciduous-tree', 6],
  [514, 98, '有没有人一起夜跑？河堤三公里，慢慢跑。', '', 3],
  [508, 120, '合唱团缺一个男低音，会识谱就行。', 'microphone', 2],
  [501, 140, '老槐树下的早市，豆浆还是那个味道。', 'glass-of-milk', 11],
]

/** `options` contains the poll options and their vote counts, such as "愿意:18 不愿意:7". */
type SampleQuestion = [
  uid: number,
  ageInHours: number,
  title: string,
  likes: number,
  options: string,
  ...comments: SampleComment[],
]
const sampleQuestions: SampleQuestion[] = [
  [503, 3, '第一次见面，谁来订地方？', 6, '男生:12 女生:3 一起商量:25', [502, '一起商量最好'], [504, '近一点就行']],
  [501, 20, '对方总在加班，要不要每天等他的消息？', 4, '', [503, '先把自己的日子过好。']],
  [506, 33, '牛场离县城四十里，会有人愿意来吗？', 15, '愿意:18 周末可以:22 不愿意:7'],
  [510, 50, '见过三次面了，送花会不会太急？', 2, '不会:9 再等等:6'],
  [514, 75, '值班的日子多，怎么跟人开口？', 7, ''],
  [507, 101, '异地半年，见面该谁跑？', 1, '轮流:31 谁闲谁跑:12 折中选个城市:5'],
]

type SampleReview = [ageInHours: number, title: string, picture: string, ...paragraphs: string[]]
const sampleReviews: SampleReview[] = [
  [
    30,
    '橘园里走出三对',
    'tangerine',
    '上周六，二十六个人一人背一只筐，进了南坡的橘园。规矩只有一条：摘满一筐，要两个人一起抬下山。',
    '太阳落山的时候，筐都满了，有三对约好了下周再来。',
  ],
  [98, '包饺子，看谁的馅漏了', 'dumpling', '十八个人，四张案板。会擀皮的教不会的，漏了馅的负责煮。'],
  [200, '河堤夜跑，慢的人最多', 'running-shoe', '三公里跑了五十分钟，因为大家都在聊天。'],
  [270, '老槐树下的书摊', 'books', '每人带一本看过的书，换一本没看过的。书里夹着纸条，写着自己的名字。'],
  [400, '第一届桑溪相亲会回顾', 'bouquet', '去年七夕，一百二十人到场，到今天有九对领了证。'],
]

/** Parses poll options and their vote counts, such as "愿意:18 不愿意:7". */
function parsePollOptions(options: string) {
  if (!options) return []
  return options.split(' ').map((option) => {
    const [text = '', votes] = option.split(':')
    // The API calls the option's text `question`.
    return { question: text, votes: Number(votes) }
  })
}

// Posts, questions and reviews share one table, so each kind has its own range of IDs.
const firstPostId = 801
const firstQuestionId = 851
const firstReviewId = 871

function createSamplePost([uid, ageInHours, content, pictures, likes, ...comments]: SamplePost, index: number) {
  const id = firstPostId + index
  const pictureNames = pictures ? pictures.split(' ') : []
  const tint = index % 2 ? 'green' : 'amber'
  return createNewsItem({
    id,
    kind: 'post',
    create_at: hoursAgo(ageInHours),
    uid,
    content,
    likes,
    pictures: pictureNames.map((name) => getPicturePath(name, tint)),
    // The first comment is half an hour newer than the post.
    comments: createSampleComments(id, ageInHours - 0.5, comments),
  })
}

function createSampleQuestion([uid, ageInHours, title, likes, options, ...comments]: SampleQuestion, index: number) {
  const id = firstQuestionId + index
  return createNewsItem({
    id,
    kind: 'question',
    create_at: hoursAgo(ageInHours),
    uid,
    title,
    likes,
    // Older questions have more readers.
    readers: ageInHours * 4 + 9,
    options: parsePollOptions(options),
    // The first comment is an hour newer than the question.
    comments: createSampleComments(id, ageInHours - 1, comments),
  })
}

function createSampleReview([ageInHours, title, picture, ...paragraphs]: SampleReview, index: number) {
  const bannerTitle = title.slice(0, 12)
  const bannerSubtitle = ''
  const bannerPath = getBannerPath(bannerTitle, bannerSubtitle, picture, 'pink')
  return createNewsItem({
    id: firstReviewId + index,
    kind: 'review',
    create_at: hoursAgo(ageInHours),
    title,
    pictures: [getPicturePath(picture, 'pink')],
    content: `<p><img src="/img${bannerPath}" alt=""></p>${toHtmlParagraphs(...paragraphs)}`,
  })
}

export const datingNews = table('loveNews', (): NewsItem[] => [
  ...samplePosts.map(createSamplePost),
  ...sampleQuestions.map(createSampleQuestion),
  ...sampleReviews.map(createSampleReview),
])
