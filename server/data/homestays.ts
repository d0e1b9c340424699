import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { toHtmlParagraphs } from './html.ts'

export const homestayTypes = [
  { id: 1, type_name: '独院' },
  { id: 2, type_name: '大床房' },
  { id: 3, type_name: '家庭房' },
]

function createSampleHomestay(
  id: number,
  merchantId: number,
  typeId: number,
  title: string,
  address: string,
  [pricePerNight, priceNote, tags]: [pricePerNight: number, priceNote: string, tags: string],
  pictures: [drawing: string, tint: Tint][],
  amenities: string[],
) {
  const picturePaths = pictures.map(([drawing, tint]) => getPicturePath(drawing, tint))
  return {
    id,
    garden_title: title,
    garden_address: address,
    total_fee: pricePerNight,
    expect_money: priceNote,
    garden_tag: tags,
    type_id: typeId,
    merchant: { id: merchantId },
    type_name: homestayTypes.find(({ id: otherId }) => otherId === typeId)!.type_name,
    garden_img: picturePaths[0]!,
    garden_imgs: picturePaths.join(','),
    garden_detail: toHtmlParagraphs(...amenities),
  }
}

export const homestays = [
  createSampleHomestay(
    1,
    13,
    1,
    '南坡牛场小院',
    '青禾县桑溪镇南坡6组',
    [168, '含早饭', '看得见草场#可以喂牛#能停车'],
    [
      ['house-with-garden', 'green'],
      ['bed', 'sand'],
      ['cow', 'green'],
    ],
    ['两间卧室，一张炕。', '灶台和柴火可以用，菜地里的菜随便摘。', '有热水、暖气和无线网，没有电梯也用不着。'],
  ),
  createSampleHomestay(
    2,
    16,
    2,
    '蜂园边的小木屋',
    '青禾县南坡村2组',
    [128.8, '', '百花蜜#安静'],
    [
      ['hut', 'amber'],
      ['honey-pot', 'amber'],
    ],
    ['一张大床，一个能坐两个人的阳台。', '离蜂箱两百米，怕蜂的客人请先说一声。'],
  ),
  createSampleHomestay(
    3,
    20,
    3,
    '五里坡家庭房',
    '青禾县石桥镇五里坡7组',
    [236, '周末一样价', ''],
    [
      ['houses', 'blue'],
      ['camping', 'green'],
    ],
    ['一张大床加两张小床，带厨房。'],
  ),
]
