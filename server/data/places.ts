import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { toHtmlParagraphs } from './html.ts'

/** A place that isn't a shop, such as a park. The API nevertheless returns it in the same format as a merchant. */
export interface Place {
  id: number
  name: string
  sketch: string
  picture: [drawing: string, tint: Tint]
  place: [address: string, latitude: number, longitude: number]
  /** Category IDs: 291 for city parks, 310 for forest villages, 345 for water companies and 630 for gas companies. */
  categoryIds: number[]
  /** Detailed description, as HTML. */
  about?: string
}

export const waterCompanyId = 3451
export const villageWaterSupplierId = 3452
export const gasCompanyId = 6301

/** Returns a place's detailed description as HTML, with a picture above the text. */
const createPlaceDetailsHtml = (drawing: string, tint: Tint, ...lines: string[]) =>
  `<p><img src="/img${getPicturePath(drawing, tint)}" alt=""></p>${toHtmlParagraphs(...lines)}`

/** Parks, forest villages, and the water and gas companies whose bills users pay in the app. */
export const places: Place[] = [
  {
    id: waterCompanyId,
    name: '青禾县自来水公司',
    sketch: '停水会提前一天短信通知，抢修电话全天有人接',
    picture: ['droplet', 'blue'],
    place: ['青禾县人民路 52 号', 29.5423, 106.5531],
    categoryIds: [345],
  },
  {
    id: villageWaterSupplierId,
    name: '石桥供水站',
    sketch: '',
    picture: ['potable-water', 'teal'],
    place: ['青禾县石桥镇水厂路 1 号', 29.5321, 106.5688],
    categoryIds: [345],
  },
  {
    id: gasCompanyId,
    name: '青禾燃气',
    sketch: '闻到气味先关阀、开窗，再打电话',
    picture: ['fire', 'amber'],
    place: ['青禾县工业园 3 号', 29.5283, 106.5641],
    categoryIds: [630],
  },
  {
    id: 2911,
    name: '槐树街公园',
    sketch: '老槐树下有石桌，早上打太极，晚上跳舞',
    picture: ['deciduous-tree', 'green'],
    place: ['青禾县桑溪镇槐树街北口', 29.5502, 106.5569],
    categoryIds: [291],
    about: createPlaceDetailsHtml(
      'deciduous-tree',
      'green',
      '园里最老的槐树有三百多年，树下不能烧烤。',
      '开放时间：早上六点到晚上十点，不收门票。',
      '厕所在东门，有轮椅坡道。',
    ),
  },
  {
    id: 2912,
    name: '人民广场湖心公园',
    sketch: '绕湖一圈八百米，适合慢走',
    picture: ['national-park', 'teal'],
    place: ['青禾县人民路 1 号', 29.542, 106.5515],
    categoryIds: [291],
    about: createPlaceDetailsHtml('national-park', 'teal', '湖边有长椅和饮水点。', '周末下午有人拉二胡。'),
  },
  {
    id: 2913,
    name: '河边口袋公园',
    sketch: '',
    picture: ['playground-slide', 'amber'],
    place: ['青禾县河边集市对面', 29.5405, 106.5607],
    categoryIds: [291],
  },
  {
    id: 3101,
    name: '南坡森林村',
    sketch: '竹林里有三公里步道，笋子春天可以挖',
    picture: ['evergreen-tree', 'green'],
    place: ['青禾县南坡村', 29.5691, 106.5388],
    categoryIds: [310],
    about: createPlaceDetailsHtml(
      'evergreen-tree',
      'green',
      '村口有停车场，步道全程铺了石板。',
      '山里没有路灯，天黑前下山。',
    ),
  },
  {
    id: 3102,
    name: '五里坡林场',
    sketch: '松林、溪水和一座老木桥',
    picture: ['camping', 'sand'],
    place: ['青禾县石桥镇五里坡', 29.5269, 106.5751],
    categoryIds: [310],
    about: createPlaceDetailsHtml('camping', 'sand', '可以搭帐篷，不能生火。'),
  },
]
