import { table } from '../kept.ts'
import { banner } from '../pictures/paths.ts'

/** Where singles meet: the banners of matchmaking's first page, and what one signs up for. */
export const events = table('loveEvents', () => [
  {
    id: 601,
    title: '桑溪七夕相亲会',
    thumb: banner('桑溪七夕相亲会', '老槐树下，周六上午九点', 'bouquet.red-paper-lantern', 'pink'),
  },
  {
    id: 602,
    title: '橘园采摘交友',
    thumb: banner('橘园采摘交友', '一人一筐，边摘边聊', 'tangerine.basket', 'amber'),
  },
])
