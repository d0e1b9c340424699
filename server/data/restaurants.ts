import { getPicturePath } from '../pictures/paths.ts'
import { table } from '../tables.ts'

/** Candidates in the vote for the ten best restaurants. `num` is the number of votes. */
export const restaurants = table('restaurants', () =>
  (
    [
      ['桑溪早点铺', 'steaming-bowl', 'red', '五点半开门，豆浆现磨，油条现炸', 326],
      ['石桥河鱼馆', 'fish', 'blue', '早上打的鱼，中午上桌', 298],
      ['老灶台小炒', 'cooking', 'amber', '柴火灶，八道菜，卖完就收', 274],
      ['何家面馆', 'spaghetti', 'sand', '牛腱卤一夜，汤不放味精', 251],
      ['南坡豆花饭', 'bowl-with-spoon', 'green', '石磨豆花，蘸水有三种', 187],
      ['河边烤红薯', 'roasted-sweet-potato', 'violet', '冬天才有，一炉二十个', 142],
      ['婆婆包子', 'dumpling', 'pink', '皮薄，一笼六个', 133],
      ['人民路汤锅', 'pot-of-food', 'red', '坐得下十二个人', 96],
      ['学堂路咖喱', 'curry-rice', 'amber', '学生多，分量足', 74],
      ['车站盒饭', 'bento-box', 'teal', '十分钟出餐，赶车来得及', 58],
      ['林场烤鸡', 'poultry-leg', 'sand', '要提前一天说', 41],
    ] as const
  ).map(([name, drawing, tint, content, num], index) => ({
    id: index + 1,
    name,
    img: getPicturePath(drawing, tint),
    content,
    num,
  })),
)

/** Times at which users have voted, in Unix seconds. Needed because users can only vote twice a day. */
export const ballots = table('ballots', (): { user: number; time: number }[] => [])
