/*
 * Keeps school applications and registration forms and answers the app's requests about them. An
 * application is stored under the user's id as under review, and studentApply then logs links that
 * carry this id. decideSchoolApplication uses the id to find the application, moves it to approved
 * or refused and notifies the applicant. A refused application can be sent again, while an
 * approved one is locked. The registration forms for changing schools go into a separate table and
 * get a number at once, with no decision step.
 */
import type { SchoolApplication } from '../../../src/areas/school/enrolment/application.ts'
import { SchoolApplicationStatus } from '../../../src/areas/school/enrolment/applicationStatus.ts'
import { isIdCardNumber, isMobileNumber } from '../../../src/common/checks.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { storePictureIfNew } from '../../files.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { redeemSmsCode } from '../../sms.ts'
import { table } from '../../tables.ts'

/**
 * Used twice in the starting application: spread in as the main address and copied into the
 * `live_` fields, so both addresses agree.
 */
const homeAddress = {
  province: '重庆市',
  county: '青禾县',
  town: '桑溪镇',
  road: '槐树街',
  house_number: '20 号 2 单元 301',
}

/**
 * The starting row is refused, so user 101 can submit again through studentApply. Its `other`
 * holds two entries split by "|", and `other_img` holds two picture paths split by a comma.
 */
const applications = table('enrolments', (): (SchoolApplication & { user_id: number })[] => [
  {
    user_id: 101,
    status: SchoolApplicationStatus.refused,
    school_name: '实验小学',
    name: '林一诺',
    sex: '女',
    nation: '汉族',
    birthday: '2014-08-15',
    idcard: '500101201408150020',
    with_fm: '女儿',
    ...homeAddress,
    fa_name: '林小满',
    fa_idcard: '500101198607120073',
    fa_mobile: '13800000001',
    live_province: homeAddress.province,
    live_county: homeAddress.county,
    live_town: homeAddress.town,
    live_road: homeAddress.road,
    live_house_number: homeAddress.house_number,
    live_be: '自购房',
    live_name: '林小满',
    live_idcard: '500101198607120073',
    live_with: '父母（继父母）',
    other: '2.现役军人子女|5.国家消防人员子女',
    other_img: [getPicturePath('identification-card', 'green'), getPicturePath('fire-engine', 'red')].join(','),
  },
])

/** Simulates the school district, which approves or refuses a parent's school application. */
export function decideSchoolApplication({ id: parentId, status: newStatus }: Fields) {
  // The id is the applicant's user id, not an application number. Number() lets an id that arrives
  // as text, such as "101", match the stored number.
  const application = applications.find(({ user_id }) => user_id === Number(parentId))
  // A missing application has an undefined status and is refused here too. A second decision also
  // stops here, because the first one has already changed the status.
  if (application?.status !== SchoolApplicationStatus.underReview) return refuse('这份报名不在审核中')
  // Any value other than the approved status counts as a refusal, including a missing one.
  const isApproved = Number(newStatus) === SchoolApplicationStatus.approved
  application.status = isApproved ? SchoolApplicationStatus.approved : SchoolApplicationStatus.refused
  notifyApplicantOfDecision(application.user_id, '学校报名', isApproved, '/pages/userModule/school/schoolSignUp')
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

const registrations = table('collectedPupils', (): Fields[] => [])

/** Saves a submitted registration form and returns the registration number. The numbers start at 1001. */
function saveSchoolRegistration(season: 'spring' | 'autumn', { data: formValues, batch_id: formId }: Fields) {
  // Store the season with the form id, because spring and autumn forms use the same ids.
  registrations.push({ ...formValues, batch: `${season}${formId}` })
  // The push comes first, so the length already counts this form: the third form gets 1000 + 3 =
  // 1003. Both seasons share one count.
  return 1000 + registrations.length
}

/** API methods for parents whose child starts school or changes schools. */
export const enrolmentArea: Area = {
  school: {
    StudentStatus: requireLogin((_fields, { me }) => ok(applications.find(({ user_id }) => user_id === me.id) ?? null)),
    studentApply: requireLogin(({ token, ...fields }, { me, request }) => {
      // The text fields are checked before the pictures, so a form refused here never reaches
      // storePictureIfNew.
      if (!fields.school_name) return refuse('请选择申请学校')
      if (!fields.name) return refuse('请填写学生姓名')
      if (!isIdCardNumber(String(fields.idcard))) return refuse('学生的身份证号码不对')
      if (!isMobileNumber(String(fields.fa_mobile))) return refuse('家长的联系电话不对')
      const earlierApplication = applications.find(({ user_id }) => user_id === me.id)
      // Applications that are under review or refused pass this check and are overwritten below.
      if (earlierApplication?.status === SchoolApplicationStatus.approved) return refuse('审核已经通过，不能再改')
      // `other_img` contains one picture or an array of pictures.
      const pictures = [fields.other_img ?? []].flat().map((picture) => storePictureIfNew(picture, 'enrolment'))
      // Without `other_img` the list is empty, and `every` is true for an empty list, so the form
      // passes. One falsy result among several pictures refuses the whole form.
      if (!pictures.every(Boolean)) return refuse('请为勾选的特殊类型上传证明图片')
      // The request's fields are spread first, so that the user id and status set here win over
      // fields of the same name in the request.
      const application = {
        ...fields,
        other_img: pictures.join(','),
        user_id: me.id,
        status: SchoolApplicationStatus.underReview,
      }
      // Updating the stored object in place keeps one application per user, which the lookups by
      // user id rely on. Fields that the new form leaves out keep their earlier values.
      if (earlierApplication) Object.assign(earlierApplication, application)
      else applications.push(application)
      logApprovalLinks(
        request,
        `${fields.name} applies for a place at ${fields.school_name}`,
        `enrolment?id=${me.id}`,
        SchoolApplicationStatus.approved,
        SchoolApplicationStatus.refused,
      )
      return ok(null, '提交成功')
    }),
    changSchoole: requireLogin((fields) => {
      const { parent_phone, code } = fields.data
      // The code is redeemed before saving, so a wrong code stores nothing and uses up no
      // registration number.
      return redeemSmsCode(parent_phone, code) ? ok(saveSchoolRegistration('spring', fields)) : refuse('验证码不对')
    }),
    changSchooleTwo: requireLogin((fields) => {
      const registrationNumber = saveSchoolRegistration('autumn', fields)
      const reviewPlace = fields.data.form_add
      return ok({ x: registrationNumber, y: reviewPlace })
    }),
  },
}
