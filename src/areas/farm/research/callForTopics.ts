/*
 * Builds the text of the call for topics once, when the module is loaded, from fixed wording, the
 * research board's settings and `businessTypes`. The number 二十一 is part of the wording, so it has
 * to be changed by hand if `businessTypes` grows or shrinks.
 */
import { settings } from '@/common/settings'
import { businessTypes } from './businessTypes'

/**
 * Without an organiser the opening says 研究院. One of the three contact details is enough to add the
 * contact section.
 */
const { organiser, phone, email, address } = settings.researchBoard

/** Letter in which the research institute asks cattle companies to suggest research topics. */
export const callForTopics = {
  greeting: '各有关单位：',
  opening: `${organiser || '研究院'}长期从事肉牛育种、饲养和加工研究。为使科研更好地服务生产，现面向全产业征集科研和生产经营中的难题。`,
  sections: [
    ['办院宗旨', '从牛场来，到牛场去。以养殖户和牛肉经营者的实际需求确定研究方向。'],
    ['征集目标', '通过征集函，将企业在生产中遇到的真实技术难题提供给科研人员，实现科研与生产的有效对接。'],
    [
      '现状',
      '不少科研成果停留在论文阶段，企业却仍面临犊牛腹泻、饲料成本高和屠宰损耗大等难题，双方缺少有效的沟通平台。',
    ],
    ['征集办法', '企业发布具体的难题和需求榜单，谁能解决谁揭榜。不论资历，不设门槛，以方案是否可行为准。'],
    [
      '申请主体',
      `肉牛产业的二十一类核心生产与服务类企业：${businessTypes.join('、')}；以及政府部门和事业单位、行业协会、科研院所和实验室，国外的牧场、加工厂和进口商。`,
    ],
    ['申请要求', '申请主体应证照齐全、真实有效。第一期申请截止到2027年3月31日。'],
    ['难题确认', '研究院召集专家评审，确认难题是否具体、是否有研究价值，再列入榜单。'],
    [
      '支持政策',
      '1. 解决难题的科研团队，优先进入研究院的合作课题。\n2. 成果转化的收益由团队和企业按约定分配。\n3. 提出难题的企业优先试用成果。\n4. 研究院为双方提供试验牛群和检测条件。',
    ],
    ...(phone || email || address ? [['联系我们', '如对征集有疑问或需补充资料，请与我们联系。']] : []),
  ],
  date: '2026年12月1日',
} as const
