/*
 * Holds the sample homestays and the types that they belong to. Each homestay is written as a
 * `SampleHomestay` with readable names, and `createSampleHomestay` converts it to the stored
 * record, looking up the type's name and flattening lists into strings. The results are plain
 * arrays that are built once, when the module loads.
 */
import { getPicturePath } from '../pictures/paths.ts'
import { toHtmlParagraphs } from './html.ts'

/**
 * `SampleHomestay.typeId` refers to these IDs.
 */
export const homestayTypes = [
  { id: 1, type_name: '独院' },
  { id: 2, type_name: '大床房' },
  { id: 3, type_name: '家庭房' },
]

interface SampleHomestay {
  id: number
  /** The shop that rents out the homestay. */
  merchantId: number
  /**
   * Must be an ID from `homestayTypes`. With an unknown ID, reading `type_name` throws an error
   * while the module loads.
   */
  typeId: number
  title: string
  address: string
  /**
   * Can have a fraction, such as 128.8. It is copied to `total_fee` as a number, without
   * formatting.
   */
  pricePerNight: number
  priceNote: string
  /** Tags, separated by "#". */
  tags: string
  /** Paths of the pictures. The first one also appears in lists. */
  pictures: string[]
  /** Paragraphs of the description. */
  description: string[]
}

/**
 * `garden_img` repeats the first path of `garden_imgs`, so `pictures` needs at least one entry.
 * The paths are joined with commas, and therefore none of them may contain a comma. The merchant
 * becomes a nested object that contains only its ID.
 */
const createSampleHomestay = (homestay: SampleHomestay) => ({
  id: homestay.id,
  garden_title: homestay.title,
  garden_address: homestay.address,
  total_fee: homestay.pricePerNight,
  expect_money: homestay.priceNote,
  garden_tag: homestay.tags,
  type_id: homestay.typeId,
  merchant: { id: homestay.merchantId },
  type_name: homestayTypes.find(({ id }) => id === homestay.typeId)!.type_name,
  garden_img: homestay.pictures[0]!,
  garden_imgs: homestay.pictures.join(','),
  garden_detail: toHtmlParagraphs(...homestay.description),
})

/**
 * A merchant can have several homestays: 1 and 4 both belong to merchant 13. A homestay's own ID
 * therefore can't be replaced by its merchant's ID.
 */
export const homestays = [
  createSampleHomestay({
    id: 1,
    merchantId: 13,
    typeId: 1,
    title: '南坡牛场小院',
    address: '青禾县桑溪镇南坡6组',
    pricePerNight: 168,
    priceNote: '含早饭',
    tags: '看得见草场#可以喂牛#能停车',
    pictures: [
      getPicturePath('house-with-garden', 'green'),
      getPicturePath('bed', 'sand'),
      getPicturePath('cow', 'green'),
    ],
    description: [
      '两间卧室，一张炕。',
      '灶台和柴火可以用，菜地里的菜随便摘。',
      '有热水、暖气和无线网，没有电梯也用不着。',
    ],
  }),
  createSampleHomestay({
    id: 2,
    merchantId: 16,
    typeId: 2,
    title: '蜂园边的小木屋',
    address: '青禾县南坡村2组',
    pricePerNight: 128.8,
    priceNote: '',
    tags: '百花蜜#安静',
    pictures: [getPicturePath('hut', 'amber'), getPicturePath('honey-pot', 'amber')],
    description: ['一张大床，一个能坐两个人的阳台。', '离蜂箱两百米，怕蜂的客人请先说一声。'],
  }),
  createSampleHomestay({
    id: 3,
    merchantId: 20,
    typeId: 3,
    title: '五里坡家庭房',
    address: '青禾县石桥镇五里坡7组',
    pricePerNight: 236,
    priceNote: '周末一样价',
    tags: '',
    pictures: [getPicturePath('houses', 'blue'), getPicturePath('camping', 'green')],
    description: ['一张大床加两张小床，带厨房。'],
  }),
  createSampleHomestay({
    id: 4,
    merchantId: 13,
    typeId: 1,
    title: '溪边小院',
    address: '青禾县桑溪镇南坡6组',
    pricePerNight: 168,
    priceNote: '含早饭',
    tags: '开窗见水#能停车',
    pictures: [getPicturePath('house-with-garden', 'teal'), getPicturePath('bed', 'sand')],
    description: ['两间卧室，出门就是小溪。', '早饭在牛场小院吃，走路三分钟。'],
  }),
]
