import { getBannerPath, getShopWindowPath, getPicturePath, getQrCodePath } from '../pictures/paths.ts'
import { table } from '../tables.ts'
import { findDatingMemberById } from './datingMembers.ts'
import { toHtmlParagraphs } from './html.ts'

/** Large dating events. The dating home page shows them as banners. */
export const events = table('loveEvents', () => [
  {
    id: 601,
    title: '桑溪七夕相亲会',
    thumb: getShopWindowPath('bouquet.red-paper-lantern.love-letter', 'pink'),
    top_img: getBannerPath('桑溪七夕相亲会', '老槐树下，周六上午九点', 'bouquet.red-paper-lantern', 'pink'),
    wechat_code: getQrCodePath('https://lumaro.example/group/601'),
    content: toHtmlParagraphs(
      '周六上午九点，桑溪镇老槐树下。先喝茶，再分桌聊天，每桌二十分钟换一次人。',
      '报名的人就是嘉宾，照片会放上嘉宾墙，大家可以投票。票数最高的两位，中午坐一桌。',
      '年满18岁、单身，都可以报名。不收费，午饭镇上请。',
    ),
  },
  {
    id: 602,
    title: '橘园采摘交友',
    thumb: getShopWindowPath('tangerine.basket.deciduous-tree', 'amber'),
    top_img: getBannerPath('橘园采摘交友', '一人一筐，边摘边聊', 'tangerine.basket', 'amber'),
    wechat_code: '',
    content: toHtmlParagraphs('南坡橘园，一人一只筐，摘满了两个人一起抬下山。', '穿好走的鞋，山上风大，带件外套。'),
  },
])

type SampleActivity = [
  id: number,
  name: string,
  title: string,
  participants: number,
  time: string,
  address: string,
  picture: string,
]
const sampleActivities: SampleActivity[] = [
  [651, '包饺子', '冬至包饺子，馅自己选', 20, '12月26日 14:00', '桑溪镇文化站二楼', 'dumpling'],
  [652, '夜跑', '河堤三公里，慢慢跑', 15, '每周三 19:30', '青禾县滨河路北口', 'running-shoe'],
  [653, '读书会', '带一本书来，换一本走', 12, '12月27日 10:00', '老槐树下的茶馆', 'books'],
  [654, '观星', '去南坡看冬天的星星', 16, '12月28日 20:00', '南坡观景台', 'camping'],
  [655, '学跳舞', '零基础，有老师带', 24, '每周五 19:00', '青禾县工人文化宫', 'mirror-ball'],
]

/** Small weekly activities, such as cooking or running together. */
export const activities = table('loveActivities', () =>
  sampleActivities.map(([id, name, title, week_num, week_time, week_address, picture]) => ({
    id,
    name,
    title,
    week_num,
    week_time,
    week_address,
    thumb: getPicturePath(picture, 'pink'),
    week_thumb: getPicturePath(picture, 'pink'),
    top_img: getBannerPath(name, week_time, picture, 'pink'),
    wechat_code: getQrCodePath(`https://lumaro.example/group/${id}`),
    content: toHtmlParagraphs(
      `${title}。地点在${week_address}，一共${week_num}个人。`,
      '报名后群里通知，临时有事请提前一天说。',
    ),
  })),
)

/** A person who has signed up for an event. */
export interface Guest {
  id: number
  /** ID of the event or weekly activity. */
  event: number
  /** The person's account ID. */
  owner: number
  headimg: string
  name: string
  sex: string
  age: string
  study: string
  phone: string
  job: string
  company: string
  money: string
  is_car: string
  is_house: string
  marry_status: string
  son_status: string
  /** Number of votes in the sample data, in addition to those in `voters`. */
  votes: number
  /** Account IDs of the users who have voted for the guest in the app. */
  voters: number[]
}

/** Dating members who have signed up for an event, with their employer and monthly income. */
const sampleGuests: [eventId: number, memberId: number, company: string, income?: string][] = [
  [601, 511, '青禾通用机场', '16000'],
  [601, 514, '青禾县消防救援站', '9000'],
  [601, 512, '锦城软件公司'],
  [601, 513, '南坡橘园', '8000'],
  [601, 502, '自己的车'],
  [601, 507, '山城画室', '12000'],
  [601, 508, '江北区第一小学'],
  [601, 509, '锦江区人民医院', '7500'],
  [601, 510, '老街花店'],
  [601, 503, '青禾县中学', '8800'],
  [602, 501, '桑溪镇幼儿园'],
]

export const guests = table('loveGuests', (): Guest[] =>
  sampleGuests.map(([eventId, memberId, company, income = ''], index) => {
    const member = findDatingMemberById(memberId)!
    return {
      id: 701 + index,
      event: eventId,
      owner: member.user_id,
      company,
      money: income,
      headimg: member.love_topimg ?? '',
      name: member.love_name ?? '',
      sex: member.love_sex ? '女' : '男',
      study: member.love_study ?? '',
      age: String(new Date().getFullYear() - member.love_age),
      job: member.love_occupation ?? '',
      phone: String(member.love_phone),
      is_car: index % 2 ? '否' : '是',
      is_house: index % 3 ? '否' : '是',
      marry_status: Number(member.love_marry) ? '离异' : '未婚',
      son_status: '无',
      votes: 46 - index * 3,
      voters: [],
    }
  }),
)
