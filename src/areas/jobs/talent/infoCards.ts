import { isLocalServer } from '@/common/settings'

/** A card whose text is part of the app. Tapping it opens an information page. */
export interface InfoCard {
  title: string
  text: string
  /** Title of the information page, if it differs from the card's title. */
  pageTitle?: string
}

/** Sample notices from the talent bureau. Only shown with the local development server, because they are made up. */
export const noticeCards: InfoCard[] = isLocalServer
  ? [
      { title: '政务大厅周六照常办事', text: '元旦前的两个周六，人才服务窗口上午九点到下午四点都有人。' },
      { title: '人才卡可以坐公交了', text: '上车出示人才卡，县内的公交车不用买票，同行的孩子也一样。' },
    ]
  : []

/** Sample events of the talent bureau. Only shown with the local development server, because they are made up. */
export const eventCards: InfoCard[] = isLocalServer
  ? [
      { title: '乡村工匠评审会圆满结束', text: '十二位师傅带着自己的手艺来到县里，木工、竹编和酿造各有两位入选。' },
      { title: '人才驿站开门了', text: '来青禾找工作的年轻人，可以在人才驿站免费住七天，还有人帮忙介绍单位。' },
    ]
  : []

export const projectCards: InfoCard[] = [
  { title: 'Ilvaro英才项目', text: '支持带技术、带团队来创业的人，三年内分批拨付经费。' },
  { title: 'Ilvaro工匠项目', text: '支持有手艺、愿意带徒弟的师傅，每带出一个徒弟奖励一次。' },
]

export const assessmentCards: InfoCard[] = [
  { title: '考核', text: '考核内容', pageTitle: '考核内容' },
  { title: '评价', text: '评价内容', pageTitle: '评价内容' },
]
