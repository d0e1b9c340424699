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
      { title: '政务大厅周六照常办理业务', text: '元旦前的两个周六，人才服务窗口9:00至16:00照常开放。' },
      { title: '持人才卡可免费乘坐公交', text: '上车时出示人才卡，即可免费乘坐县内公交车，同行子女同样免费。' },
    ]
  : []

/** Sample events of the talent bureau. Only shown with the local development server, because they are made up. */
export const eventCards: InfoCard[] = isLocalServer
  ? [
      { title: '乡村工匠评审会圆满结束', text: '十二位师傅带着自己的手艺来到县里，木工、竹编和酿造各有两位入选。' },
      { title: '人才驿站正式启用', text: '来青禾求职的青年可在人才驿站免费入住七天，并获得就业推荐服务。' },
    ]
  : []

export const projectCards: InfoCard[] = [
  { title: 'Ilvaro英才项目', text: '支持携技术、带团队前来创业的人才。' },
  { title: 'Ilvaro工匠项目', text: '支持技艺精湛、愿意授徒的工匠。' },
]

export const assessmentCards: InfoCard[] = [
  { title: '考核', text: '考核内容', pageTitle: '考核内容' },
  { title: '评价', text: '评价内容', pageTitle: '评价内容' },
]
