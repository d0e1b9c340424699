/*
 * Builds sample data for a talent portal: one account, a two-level tree of services and the
 * applications of that account. One factory creates the services, and a group holds its members in
 * `upper`, so a lookup has to flatten the tree first. An application points to its service by
 * `classify_id`. One list of stage statuses yields both its status fields and its log, which keeps
 * the two in step. The services are constants built while the module loads, so the helper
 * constants they use must stand above them.
 */
import { StageStatus, unrated } from '../../src/areas/jobs/talent/applicationStages.ts'
import type { TalentApplication, TalentService } from '../../src/areas/jobs/talent/records.ts'
import { getTransparentPicturePath, getPicturePath } from '../pictures/paths.ts'
import { table, formatHoursAgo } from '../tables.ts'
import { toHtmlParagraphs } from './html.ts'

/** An account of the talent portal. */
export interface TalentAccount {
  /**
   * The sample applications are created with the same number, 101, which ties them to this
   * account.
   */
  user_id: number
  user_account: string
  password: string
  user_level: string
  now_job: string
  user_address: string
}

export const talentAccounts = table('talents', (): TalentAccount[] => [
  {
    user_id: 101,
    user_account: 'xiaoman',
    password: 'rencai123',
    user_level: 'B类人才',
    now_job: '青禾县农技站 农艺师',
    user_address: '青禾县桑溪镇槐树街20号',
  },
])

/**
 * Converts the ID first, so the string "101" finds the account as well as the number does. An
 * undefined ID becomes NaN, which equals nothing, so the result is undefined.
 */
export const findTalentAccountByUserId = (userId: unknown) =>
  talentAccounts.find(({ user_id }) => user_id === Number(userId))

/**
 * Spread into each service before its `details`, so a single service can still give another
 * address or phone number.
 */
const talentOffice = { address: '青禾县人民路8号政务大厅3楼12号窗口', mobile: '023-0000-1818' }
/**
 * Returns a string, so callers can append it to the paragraphs with `+`. Joining with an empty
 * separator keeps the commas out that an array would otherwise put between the items.
 */
const toHtmlList = (...lines: string[]) => `<ol>${lines.map((line) => `<li>${line}</li>`).join('')}</ol>`

/** Creates a sample service of the talent portal. `detail` contains the conditions for applicants as HTML. */
const createSampleTalentService = (
  id: number,
  title: string,
  img: string,
  per_describe: string,
  detail: string,
  details: TalentService = {},
) => ({
  id,
  title,
  img,
  url: '',
  sort: 0,
  upper: [],
  per_describe,
  detail,
  word_txt: '',
  describe_text: '身份证、学历证书、劳动合同',
  ...talentOffice,
  ...details,
})

/** URL path of a form that applicants download, fill in and return to the talent bureau. */
export const downloadableFormPath = '/index/talent/xuqiushu'
/**
 * Passed as `details`, which are spread last and so replace the empty `word_txt`. Services without
 * it keep the empty path.
 */
const downloadableForm = { word_txt: downloadableFormPath }

/**
 * Must stand above `talentServices`, which puts this array into a group while the module loads.
 * The IDs share one range with all services and group members, so a new policy needs an unused
 * one.
 */
const policies = [
  createSampleTalentService(
    69,
    '人才引进办法',
    getTransparentPicturePath('scroll'),
    '哪些人算人才，分几类，怎么认定',
    toHtmlParagraphs('按学历、职称和业绩分 A、B、C、D 四类，每年三月、九月各认定一次。') +
      toHtmlList('与县里的单位签了三年以上合同', '在本单位缴纳社保满六个月', '没有不良信用记录'),
    downloadableForm,
  ),
  createSampleTalentService(
    70,
    '人才安居办法',
    getTransparentPicturePath('house-with-garden'),
    '公寓、租房补贴和购房补贴怎么领',
    toHtmlParagraphs('A、B 类人才可以住人才公寓，C、D 类人才领租房补贴。两样选一样，最长五年。'),
  ),
  createSampleTalentService(
    74,
    '返乡创业办法',
    getTransparentPicturePath('seedling'),
    '贷款贴息、场地补贴和税费减免',
    toHtmlParagraphs('回到青禾开公司、办合作社满一年，带动三个人以上就业的，都可以申请。'),
  ),
]

/** All services of the talent portal. The app shows the first two as large buttons, and the others as groups. */
export const talentServices: TalentService[] = [
  createSampleTalentService(
    10,
    '人才超值购',
    getTransparentPicturePath('shopping-bags'),
    '用人才钱包买券，到店里用',
    toHtmlParagraphs('有人才钱包的都可以买，付款时选“人才钱包”。'),
    { sort: 100, url: '/pages/userModule/discountCoupon/index2' },
  ),
  createSampleTalentService(
    11,
    '人才公寓',
    getTransparentPicturePath('office-building'),
    '两室一厅，拎包入住，每月租金六百元',
    toHtmlParagraphs('人才公寓在青禾县书院街，离农贸市场和县中学都不到一公里。') +
      toHtmlList('A、B 类人才，在县里没有房子', '和本县单位签了三年以上合同', '一家只能申请一套'),
    { sort: 90 },
  ),
  createSampleTalentService(
    12,
    '生活保障',
    getTransparentPicturePath('house-with-garden'),
    '住得下来，过得安心',
    toHtmlParagraphs('请选择具体的服务。'),
    {
      sort: 80,
      upper: [
        createSampleTalentService(
          21,
          '子女入学',
          getTransparentPicturePath('backpack'),
          '孩子就近上公办学校',
          toHtmlParagraphs('每年五月报名，按住址和意愿安排学校。'),
        ),
        createSampleTalentService(
          22,
          '健康体检',
          getTransparentPicturePath('stethoscope'),
          '每年一次，县医院做',
          toHtmlParagraphs('A、B 类人才每年可以体检一次。'),
        ),
        createSampleTalentService(
          23,
          '配偶就业',
          getTransparentPicturePath('handshake'),
          '帮家属找合适的工作',
          toHtmlParagraphs('家属愿意在县里工作的，三个月内推荐两个以上岗位。'),
        ),
        createSampleTalentService(
          24,
          '落户',
          getTransparentPicturePath('identification-card'),
          '一家人一起办',
          toHtmlParagraphs('材料齐的，五个工作日办完。'),
        ),
      ],
    },
  ),
  createSampleTalentService(
    13,
    '创业支持',
    getTransparentPicturePath('rocket'),
    '从想法到开张',
    toHtmlParagraphs('请选择具体的服务。'),
    {
      sort: 70,
      upper: [
        createSampleTalentService(
          31,
          '贷款贴息',
          getTransparentPicturePath('money-bag'),
          '三十万元以内，利息由县里付一半',
          toHtmlParagraphs('公司开办满半年，贷款用在经营上。'),
        ),
        createSampleTalentService(
          32,
          '场地补贴',
          getTransparentPicturePath('factory'),
          '头两年租金补三成',
          toHtmlParagraphs('租用工业园或者镇上的空铺面都算。'),
        ),
        createSampleTalentService(
          73,
          '技术需求',
          getTransparentPicturePath('microscope'),
          '有难题，找专家',
          toHtmlParagraphs('先下载需求书，填好以后交到窗口，一周内安排专家联系。') +
            toHtmlList('说清楚遇到了什么问题', '写上已经试过的办法', '留下联系人和电话'),
          downloadableForm,
        ),
      ],
    },
  ),
  createSampleTalentService(
    51,
    '交通',
    getTransparentPicturePath('bus'),
    '坐车、停车都省心',
    toHtmlParagraphs('凭人才卡坐县内公交不花钱，政务大厅、县医院停车前三小时不收费。'),
    {
      sort: 60,
      upper: [
        createSampleTalentService(
          52,
          '车站接送',
          getTransparentPicturePath('oncoming-taxi'),
          '高铁站到县城',
          toHtmlParagraphs('提前一天打电话预约，每月两次。'),
        ),
      ],
    },
  ),
  createSampleTalentService(
    14,
    '政策文件',
    getTransparentPicturePath('books'),
    '办事先看规定',
    toHtmlParagraphs('请选择具体的文件。'),
    {
      sort: 50,
      upper: policies,
    },
  ),
]
/** ID of the service group that contains all policies. The API returns this group if a request contains no ID. */
export const policyGroupId = 14

/** Finds a service of the talent portal, including services that belong to a group. */
export function findTalentServiceById(id: unknown) {
  // Puts each group directly before its members. Only one level is opened: service 21 is found
  // inside group 12, but a service nested inside 21 would not be. `upper` is optional in the type,
  // hence the fallback.
  const allServices = talentServices.flatMap((service) => [service, ...(service.upper ?? [])])
  // The first match wins, so IDs must be unique across both levels. An ID that isn't a number
  // finds nothing.
  return allServices.find((service) => service.id === Number(id))
}

interface StoredTalentApplication extends TalentApplication {
  id: number
  user_id: number
  /**
   * ID of the service itself, not of the group around it: 22 for the health check, not 12.
   */
  classify_id: number
}

/** The talent bureau's comments on passed stages, keyed by stage number. */
const sampleComments: Record<number, string> = {
  1: '材料齐，同意受理。',
  2: '学历和社保都对得上，同意。',
  3: '已经转给承办单位。',
  4: '办好了，请本人来窗口领取。',
}
/** An application's status fields, one for each stage in order. */
export const stageFields = ['status', 'last_status', 'handle_status', 'last_handle_status'] as const

/**
 * Creates a sample application for a service. `stageStatuses` contains the status of each stage that has begun.
 * Finished stages get a comment from the talent bureau.
 */
function createSampleTalentApplication(
  id: number,
  classify_id: number,
  ageInHours: number,
  stageStatuses: number[],
  remarks: string,
  details: TalentApplication = {},
): StoredTalentApplication {
  // Stage numbers start at 1, because `sampleComments` and the `type` of a log entry count from 1.
  const stages = stageStatuses.map((status, index) => ({ number: index + 1, status }))
  // Filters only after numbering, so a finished stage keeps its own number even if a stage before
  // it is left out.
  const finishedStages = stages.filter(({ status }) => status !== StageStatus.inProgress)
  // Statuses [2, 3] give `status` 2, `last_status` 3, and 0 for the two stages that haven't begun.
  // Log times derive from the age: at 120 hours, a finished stage 1 is dated 100 hours ago and a
  // finished stage 2 80 hours ago. `details` comes last so that it can replace defaults such as
  // `comment`.
  return {
    id,
    user_id: 101,
    classify_id,
    update_time: formatHoursAgo(ageInHours),
    apply_name: '林小满',
    apply_mobile: '13800000001',
    apply_address: '青禾县桑溪镇槐树街20号二楼',
    remarks,
    all_img: [
      getPicturePath('identification-card', 'blue'),
      getPicturePath('graduation-cap', 'violet'),
      getPicturePath('scroll', 'sand'),
    ].join(','),
    ...Object.fromEntries(stageFields.map((field, index) => [field, stageStatuses[index] ?? 0])),
    comment: unrated,
    log: finishedStages.map(({ number, status }) => ({
      type: number,
      text: status === StageStatus.rejected ? '劳动合同缺最后一页，请补齐再交。' : sampleComments[number],
      // One stage ends every 20 hours, and the last one at least half an hour ago.
      create_time: formatHoursAgo(Math.max(0.5, ageInHours - 20 * number)),
    })),
    ...details,
  }
}

/**
 * The second argument must be the ID of an existing service. Ages fall from 900 to 4 hours, so the
 * newest application stands last. Only the first one replaces the unrated `comment`, with 3.
 */
export const talentApplications = table('talentApplications', (): StoredTalentApplication[] => [
  createSampleTalentApplication(1, 22, 900, [2, 2, 2, 2], '想在周末体检', { comment: 3 }),
  createSampleTalentApplication(2, 24, 400, [2, 2, 2, 2], '和爸爸妈妈一起落户'),
  createSampleTalentApplication(3, 11, 170, [2, 2, 1, 1], '想住低一点的楼层'),
  createSampleTalentApplication(4, 31, 120, [2, 3], '合作社买烘干机用'),
  createSampleTalentApplication(5, 32, 70, [2, 1], '槐树街26号的铺面'),
  createSampleTalentApplication(6, 21, 30, [3], '孩子明年上一年级'),
  createSampleTalentApplication(7, 23, 4, [1], '家属做过会计'),
])
