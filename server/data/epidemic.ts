/*
 * Builds the sample data for an epidemic section: case counts per area, institutions for testing
 * and vaccination, articles, and people stopped for a high temperature. The counts, institutions
 * and articles are plain arrays built when the module loads, while the cases come from a callback
 * passed to `table`. Each case combines a status with a person from a shorter list, and derives
 * its other varying details from its index. Times count back from the present, so the data doesn't
 * age.
 */
import { EpidemicCaseStatus } from '../../src/areas/city/epidemic/epidemicCaseStatus.ts'
import { InstitutionType } from '../../src/areas/city/epidemic/institutionType.ts'
import { getAvatarPath } from '../pictures/paths.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'

/**
 * Stores the four counts as passed. `nowConfirm` isn't calculated from the others, so change a
 * row's numbers together.
 */
const createSampleAreaWithCaseCounts = (
  name: string,
  nowConfirm: number,
  confirm: number,
  heal: number,
  dead: number,
) => ({
  name,
  total: { nowConfirm, confirm, heal, dead },
})

/**
 * In these rows, `nowConfirm` is `confirm` minus `heal` minus `dead`, such as 118 - 115 - 1 = 2.
 */
export const districts = [
  createSampleAreaWithCaseCounts('Ilvaro区', 2, 118, 115, 1),
  createSampleAreaWithCaseCounts('渝中区', 1, 96, 95, 0),
  createSampleAreaWithCaseCounts('江北区', 3, 142, 138, 1),
  createSampleAreaWithCaseCounts('沙坪坝区', 0, 88, 88, 0),
  createSampleAreaWithCaseCounts('南岸区', 1, 75, 74, 0),
  createSampleAreaWithCaseCounts('青禾县', 0, 23, 23, 0),
]
export const provinces = [
  createSampleAreaWithCaseCounts('北京', 12, 1820, 1799, 9),
  createSampleAreaWithCaseCounts('上海', 31, 6240, 6202, 7),
  createSampleAreaWithCaseCounts('广东', 44, 7012, 6960, 8),
  createSampleAreaWithCaseCounts('四川', 9, 2310, 2298, 3),
  createSampleAreaWithCaseCounts('重庆', 7, 702, 689, 6),
  createSampleAreaWithCaseCounts('湖北', 2, 68400, 63880, 4512),
]

/** Creates a test site or vaccination site. `type` is an `InstitutionType`. */
const createSampleInstitution = (
  type: number,
  name: string,
  address: string,
  mobile: string,
  latitude: string,
  longitude: string,
) => ({
  type,
  name,
  address,
  mobile,
  latitude,
  longitude,
})
const { testing, vaccination } = InstitutionType
export const institutions = [
  createSampleInstitution(testing, '青禾县疾控中心', '青禾县人民路 66 号', '023-6820-0166', '29.5421', '106.5539'),
  createSampleInstitution(
    testing,
    '青禾县人民医院发热门诊',
    '青禾县人民路 120 号',
    '023-6820-0120',
    '29.5403',
    '106.5547',
  ),
  createSampleInstitution(testing, '桑溪镇卫生院', '青禾县桑溪镇槐花巷 1 号', '023-6820-0161', '29.5489', '106.5558'),
  createSampleInstitution(
    vaccination,
    '桑溪镇卫生院接种门诊',
    '青禾县桑溪镇槐花巷 1 号二楼',
    '023-6820-0162',
    '29.5489',
    '106.5558',
  ),
  createSampleInstitution(
    vaccination,
    '书院路社区卫生服务站',
    '青禾县书院路 20 号',
    '023-6820-0163',
    '29.5437',
    '106.5561',
  ),
]

/**
 * IDs run from 41 to 44, and the articles are 5, 27, 49 and 71 hours old, so the newest comes
 * first.
 */
export const epidemicArticles = (
  [
    ['县人民医院发热门诊周末照常开放', '周六、周日八点到十八点，都可以来。请走东门，不要穿过住院部。'],
    ['桑溪镇加开一个接种窗口', '本周起，桑溪镇卫生院二楼有两个窗口，上午人少一些。'],
    ['学校食堂入口重新设测温点', '送孩子的家长请留两分钟，体温高的会请到一旁再量一次。'],
    ['外地回来怎么报备', '到家当天给社区打个电话，说清从哪来、坐什么车、住哪里，就可以了。'],
  ] as const
).map(([title, text], index) => ({
  id: 41 + index,
  title,
  create_time: formatHoursAgo(5 + 22 * index),
  content: `<p>${text}</p><p><span>有疑问请打社区电话。</span></p>`,
}))

/** A person whose temperature was too high at a checkpoint. */
interface StoredEpidemicCase {
  id: number
  /**
   * A value of `EpidemicCaseStatus`.
   */
  status: number
  create_time: string
  address: string
  number: string
  name: string
  city: string
  img: string
  IDCard: string
  phone: string
  test_time: string
  test_address: string
  temperature: string
  time: string
  do_num: number
  /**
   * Unix time in seconds, or 0 if there is no check to show.
   */
  verify_time: number
  /**
   * Free text such as "昨天下午三点", so don't parse it as a date.
   */
  treat_time: string
  treat_hospital: string
  treat_result: string
}

/**
 * The flag only selects the avatar and its tint.
 */
const samplePeople: [name: string, isWoman: boolean][] = [
  ['冯秀兰', true],
  ['蒋国平', false],
  ['罗小川', false],
  ['唐桂花', true],
  ['邓志明', false],
  ['谭雨欣', true],
  ['何建军', false],
  ['曾丽', true],
  ['彭大山', false],
  ['吕梅', true],
]
const { unchecked, normalTemperature, highTemperature, treatedInHospital, notTreated } = EpidemicCaseStatus
/** Statuses of the sample cases. The 17 unchecked cases fill more than one page of the list. */
const sampleStatuses = [
  ...Array<number>(17).fill(unchecked),
  normalTemperature,
  normalTemperature,
  highTemperature,
  highTemperature,
  treatedInHospital,
  notTreated,
]
const sampleTreatment = {
  treat_time: '昨天下午三点',
  treat_hospital: '青禾县人民医院',
  treat_result: '普通感冒，在家休息',
}
/**
 * Empty strings keep the three fields present in cases without treatment.
 */
const noTreatment = { treat_time: '', treat_hospital: '', treat_result: '' }

/**
 * Case 1 is the newest, at 2 hours old. Each further case is 3 hours older, up to 68 hours for
 * case 23.
 */
export const epidemicCases = table('epidemicCases', () =>
  sampleStatuses.map((status, index): StoredEpidemicCase => {
    const testTime = formatHoursAgo(2 + index * 3)
    // There are 23 cases but 10 people, so names repeat from case 11 on. The remainder keeps the
    // index within the list, which justifies the `!`.
    const [name, isWoman] = samplePeople[index % samplePeople.length]!
    // True for indexes 17 to 20. Their tests are at least 53 hours old, so a check one hour ago
    // comes after the test.
    const isChecked = status === normalTemperature || status === highTemperature
    // For example, index 21 gives ID 22, number TW2621 and temperature 37.9, as 21 % 8 is 5.
    // Adding 10 to the index keeps the suffix of `IDCard` and `phone` at two digits for up to 90
    // cases.
    return {
      id: index + 1,
      status,
      create_time: testTime,
      address: `槐树街 ${index * 2 + 3} 号 ${(index % 4) + 1} 单元`,
      number: `TW${2600 + index}`,
      name,
      city: '重庆市青禾县',
      img: getAvatarPath(isWoman ? 'woman-light' : 'man-light', isWoman ? 'pink' : 'blue'),
      IDCard: `5001011990010100${10 + index}`,
      phone: `139000000${10 + index}`,
      test_time: testTime,
      test_address: '行政中心食堂',
      temperature: (37.4 + (index % 8) / 10).toFixed(1),
      time: testTime,
      do_num: index % 3,
      verify_time: isChecked ? hoursAgo(1) : 0,
      ...(status === treatedInHospital ? sampleTreatment : noTreatment),
    }
  }),
)
