/*
 * Describes four enrolment forms as data: a greeting, the rows of two steps and a function that
 * sends the answers. The transfer forms list their fields directly, while the two forms for new
 * pupils hand their differences to `newPupils`, which builds the rows around the answers being
 * filled in. Those rows share that object: the pupil's card writes the birthday into it, and the
 * guardian fields read the chosen category from it. Each `send` resolves to the same reply shape,
 * whichever endpoint it calls.
 */
import { api, type Reply } from '@/api'
import { askYesNo } from '@/common/feedback'
import { hasLength, isIdCard, isMobileNumber } from '@/common/checks'
import type { Numeric } from '@/common/numeric'
import type { FormEntry, FormField } from '@/components/form/fieldTypes'
import { back, createPageCheck } from '@/runtime'
import {
  centres,
  gradesInAutumn,
  gradesInSpring,
  isOfSchoolAge,
  months,
  registeredSince,
  streets,
  townPlaces,
} from './district'

/** What a parent fills in, by the server's names. */
export type Answers = Record<string, string>
type Rows = FormEntry<Answers>[]

/** One of the forms by which the district collects who changes school or begins. */
export interface Collection {
  welcome: string
  /** The rows of both steps; some depend on what is filled in. */
  steps: (form: Answers) => [Rows, Rows]
  /** What a field holds from the beginning. */
  preset?: Answers
  /** A code by SMS proves the parent's number. */
  codeBySms?: true
  /** Names the form to the page that tells how it went on. */
  type: 0 | 1 | 2 | 3
  /**
   * `x` and `y` follow the reply of `changSchooleTwo`; a form that uses another endpoint must
   * reshape its reply to match.
   */
  send: (data: Answers) => Promise<Reply<{ x?: Numeric; y?: string } | null>>
}

/**
 * Without `ask`, `required` stays undefined, as for the province and city in `allPupils`.
 */
const typed = (name: string, label: string, ask?: string): FormField<Answers> => ({ name, label, required: ask })
/**
 * `as const` keeps `kind` as the literal 'choice'. Widened to string, the object would no longer
 * fit the `FormField` union.
 */
const chosen = (
  name: string,
  label: string,
  choices: Extract<FormField<Answers>, { kind: 'choice' }>['choices'],
  ask?: string,
) => ({ name, label, kind: 'choice', choices, required: ask }) as const
const phone = (name: string, label: string, ask: string) =>
  ({ name, label, kind: 'phone', required: ask, check: isMobileNumber }) as const

/** Whoever doesn't want to type it again closes the form; who only closes the question stays. */
async function again(content: string) {
  // Taken before the question, so that it stands for the page that asked. The answer may come
  // after the parent has left, and `back` would then close some other page.
  const isStillHere = createPageCheck()
  const yes = await askYesNo({ title: '提示', content, confirmText: '重填', cancelText: '退出' })
  // Compares with false because a dismissed question gives no answer at all; `!yes` would throw
  // that parent out of the form.
  if (yes === false && isStillHere()) await back()
  return yes
}
const wrongCard = '你的身份证号码错误，请重新输入'
/** Tested when it is left; what is sent need only be there. */
const guardiansCard = (name: string, label: string, ask: string) => ({
  name,
  label,
  required: ask,
  // Gives false for a valid number, otherwise the parent's answer. There is no `check` here, so a
  // guardian whose number fails `isIdCard` can still send the form after choosing to stay.
  onBlur: async (text: string) => !isIdCard(text) && again(wrongCard),
})
/**
 * Adds `check` to the same field, so the number is tested on leaving and again before sending. Use
 * it where a wrong number must stop the form.
 */
const card = (...field: Parameters<typeof guardiansCard>) => ({ ...guardiansCard(...field), check: isIdCard })

const tooYoung = '您的孩子未达到入学年龄，不能申请入学。本次信息录入失败，系统不予保存。'
/**
 * Characters 6 to 13 of the card number hold the birthday as YYYYMMDD, such as "20150831". Nothing
 * is validated here, so callers test the number with `isIdCard` first.
 */
const birthdayIn = (idCard: string) => idCard.slice(6, 14)
const pupilsCard = (form: Answers): FormField<Answers> => ({
  name: 'student_cardnum',
  label: '身份证号',
  required: '请正确填写学生身份证号码',
  // Has three results: false for an invalid number, true for a valid one of school age, and the
  // `tooYoung` text for a valid one that fails only on age.
  check: (text) => isIdCard(text) && (isOfSchoolAge(birthdayIn(text)) || tooYoung),
  onBlur(text) {
    if (!isIdCard(text)) return again(wrongCard)
    // Fills the locked `age` field, which the parent can't edit. It is written before the age
    // test, so the birthday shows even for a child who is refused; an invalid number returns
    // earlier and leaves the previous value.
    form.age = birthdayIn(text)
    return !isOfSchoolAge(form.age) && again(tooYoung)
  },
})

const relations = ['父亲', '母亲', '父母', '祖父母', '外祖父母', '其他']
const withHimself = ['本人', ...relations]
const housing = ['自购房', '公共租赁性住房', '一般性租房']
const cases = [
  '无',
  '军人子女',
  '公安英模子女',
  '援藏干部子女',
  '国家综合性消防救援队伍人员子女',
  '政府引进高层次人才子女',
  'Ilvaro区征地拆迁安置对象子女',
  '公共租赁住房人员子女',
]
/**
 * A heading with its field, spread together into the second step so that neither appears without
 * the other.
 */
const oneOfCases = ['其他补充信息', chosen('supplementInfo', '其他补充信息', cases, '请选择补充信息')] as const

/**
 * One object shared by both transfer forms, so a change here reaches both.
 */
const schoolNumber: FormField<Answers> = {
  name: 'student_school_num',
  label: '学籍号',
  required: '你的学籍号码不足19位，请重新输入',
  check: hasLength(19),
}
const mistyped = '你的身份证号码输入错误，请重新输入'

export const springTransfer: Collection = {
  welcome:
    '家长朋友，欢迎你使用Ilvaro城区中小学2021年春季转学信息采集系统。请你根据户口本、房产证、学生学籍卡如实填写和选择相关内容，本系统将自动为你保存申报信息，谢谢！',
  codeBySms: true,
  type: 0,
  async send(data) {
    const reply = await api.school.changSchoole({ data, batch_id: 1 })
    // This endpoint replies with the bare number, so it is moved into `x`: a reply of 12 becomes
    // `{ x: 12 }`. `y` stays unset.
    return { ...reply, data: { x: reply.data } }
  },
  // Nothing here depends on the answers, so the argument is left out. The pupil's card has a
  // `check` but no `onBlur`: a wrong number brings up no question when the field is left.
  steps: () => [
    [
      '学生户籍信息',
      typed('student_name', '姓名', '请填写学生姓名'),
      { name: 'student_cardnum', label: '身份证号', required: mistyped, check: isIdCard },
      typed('student_province', '省市', '请填写学生户籍省市'),
      typed('student_city', '区县', '请填写学生户籍区县'),
      typed('student_street', '街道', '请填写学生户籍街道'),
      typed('student_road', '路段/村社', '请填写学生户籍路段/村社'),
      typed('student_house_number', '门牌号', '请填写学生户籍门牌号'),
      '居住房产信息',
      typed('house_name', '房产持有人姓名', '请填写居住房产信息房产持有人姓名'),
      chosen('house_relation', '与学生关系', relations, '请选择居住房产信息房产持有人与学生关系'),
      chosen('house_street', '街道', streets, '请选择居住房产信息房产街道'),
      typed('house_road', '路段/村社', '请填写居住房产信息房产路段'),
      typed('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
    ],
    [
      '转出学校信息',
      typed('chang_school_name', '学校名称', '请填写转出学校名称'),
      typed('chang_school_province', '所在省市', '请填写转出学校所在省市'),
      typed('chang_school_city', '所在区县', '请填写转出学校所在区县'),
      '学生学籍信息',
      schoolNumber,
      chosen('student_school_grade', '就读年级', gradesInSpring, '请选择学生学籍信息就读年级'),
      '家长信息',
      typed('parent_name', '家长姓名', '请填写家长信息家长姓名'),
      phone('parent_phone', '联系电话', '请输入正确的手机号'),
      typed('code', '验证码', '请填写验证码'),
      '',
      chosen('form_add', '申报地点', centres, '请选择申报地点'),
    ],
  ],
}

/**
 * Returns the sender for one autumn form. Its number equals the form's `type` in all three uses;
 * the spring form breaks that pattern, with `type` 0 and batch 1 on its own endpoint.
 */
const sendBatch = (batch_id: number) => (data: Answers) => api.school.changSchooleTwo({ data, batch_id })

export const autumnTransfer: Collection = {
  welcome:
    '家长朋友，欢迎你使用Ilvaro区2021年秋季中小学转学信息采集系统。请你根据户口本、房产证、学生学籍卡如实填写和选择相关内容，本系统将自动为你保存申报信息，谢谢！',
  type: 3,
  send: sendBatch(3),
  steps: () => [
    [
      '学生户籍信息',
      typed('student_name', '姓名', '请填写学生姓名'),
      card('student_cardnum', '身份证号', mistyped),
      typed('student_province', '省市', '请填写学生户籍省市'),
      typed('student_city', '区县', '请填写学生户籍区县'),
      typed('student_street', '街镇', '请填写学生户籍街镇'),
      typed('student_road', '路段/村社', '请填写学生户籍路段/村社'),
      typed('student_house_number', '门牌号', '请填写学生户籍门牌号'),
      '学生居住地信息',
      typed('house_street', '街镇', '请选择居住房产信息房产街镇'),
      typed('house_road', '路段/村社', '请填写居住房产信息房产路段'),
      typed('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
      chosen('house_category', '居住房屋类别', housing),
      typed('house_name', '房产持有人姓名', '请填写居住房产信息房产持有人姓名'),
      card('house_cardnum', '房产持有人或租赁人身份证号', mistyped),
      chosen('house_relation', '与学生关系', withHimself, '请选择居住房产信息房产持有人与学生关系'),
    ],
    [
      '学生学籍信息',
      typed('chang_school_province', '转出学校所在省市', '请填写转出学校所在省市'),
      typed('chang_school_city', '转出学校所在区县', '请填写转出学校所在区县'),
      typed('chang_school_name', '转出学校名称', '请填写转出学校名称'),
      chosen('student_school_grade', '就读年级', gradesInAutumn, '请选择学生学籍信息就读年级'),
      schoolNumber,
      '家长信息',
      typed('parent_name', '家长姓名', '请填写家长信息家长姓名'),
      phone('parent_phone', '联系电话', '请输入正确的手机号'),
      ...oneOfCases,
      '',
      chosen('form_add', '申报复核地点', centres, '请选择申报地点'),
    ],
  ],
}

/** New pupils of the town are told apart from those of the villages by where they are registered and who else looks after them. */
interface NewPupils {
  /**
   * Goes between the birthday and the road, and has to supply `student_province`, `student_city`
   * and `student_street`.
   */
  pupilsPlace: Rows
  firstYear: number
  /**
   * Shown only when the guardian category is '其他'.
   */
  otherGuardian: FormField<Answers>[]
  places: string[]
}

/**
 * Takes the differences once, when the module loads, and returns the `steps` function that later
 * receives the answers. The field objects passed in are therefore reused by every call.
 */
const newPupils =
  ({ pupilsPlace, firstYear, otherGuardian, places }: NewPupils): Collection['steps'] =>
  (form) => {
    // Copies each field and adds a condition that reads `form` when it is called, so a new choice
    // takes effect without rebuilding the rows. This needs `form` to be the very object that the
    // page updates. Before a choice, the fallback matches no list and all guardian fields stay
    // hidden; '父母' shows the father's three and the mother's three, '父亲' only the father's.
    const only = (guardians: string[], fields: FormField<Answers>[]) =>
      fields.map((field) => ({ ...field, when: () => guardians.includes(form.category_guardians ?? '') }))
    const parent = (name: string, label: string) => [
      typed(`${name}_name`, `${label}姓名`, `请填写${label}姓名`),
      guardiansCard(`${name}_cardnum`, `${label}身份证号`, `请填写${label}身份证号`),
      phone(`${name}_phone`, `${label}联系电话`, `请正确填写${label}电话`),
    ]
    // The inner array groups year and month under one label, which is why the month has none.
    // `category_guardians` must stay in the second step, since the fields after it depend on its
    // value.
    return [
      [
        '学生户籍信息',
        typed('student_name', '姓名', '请填写学生姓名'),
        pupilsCard(form),
        { name: 'age', label: '出生日期', locked: true },
        ...pupilsPlace,
        typed('student_road', '路段/村社', '请填写学生户籍路段/村社'),
        typed('student_house_number', '门牌号', '请填写学生户籍门牌号'),
        chosen('student_relation', '户主与学生关系', withHimself, '请选择户主与学生关系'),
        [
          chosen('student_year', '户籍登记时间', registeredSince(firstYear), '请选择户籍登记时间'),
          { name: 'student_month', kind: 'choice', choices: months, required: '请选择户籍登记时间' },
        ],
        '学生居住地信息',
        chosen('house_street', '街镇', streets, '请选择居住房产信息房产街镇'),
        typed('house_road', '路段/村社', '请填写居住房产信息房产路段'),
        typed('house_house_number', '门牌号', '请填写居住房产信息房产门牌号'),
        chosen('house_category', '居住房屋类别', housing, '请选择居住房屋类别'),
        typed('house_name', '房产持有人或租赁人姓名', '请填写房产持有人或租赁人姓名'),
        card('house_cardnum', '房产持有人或租赁人身份证号', '请正确填写房产持有人或租赁人身份证号'),
        chosen('house_relation', '房产持有人或租赁人与学生关系', withHimself, '请选择房产持有人或租赁人与学生关系'),
      ],
      [
        '学生监护人信息',
        chosen('category_guardians', '监护人类别', ['父母', '父亲', '母亲', '其他'], '请选择监护人类别'),
        ...only(['父母', '父亲'], parent('father', '父亲')),
        ...only(['父母', '母亲'], parent('mother', '母亲')),
        ...only(['其他'], otherGuardian),
        ...oneOfCases,
        '',
        chosen('form_add', '申报复核地点', places, '请选择申报地点'),
      ],
    ]
  }

const othersName = typed('other_name', '其他监护人姓名', '请填写监护人姓名')
const othersPhone = phone('other_phone', '其他监护人联系电话', '请正确填写监护人电话')

/**
 * Province and city are locked, so their values can come only from `preset`; without it the parent
 * would have no way to fill them in.
 */
export const townPupils: Collection = {
  welcome:
    '家长朋友，欢迎你使用Ilvaro区2021年城区小学新生信息采集系统。请你根据户口本、房产证等如实填报相关内容，本系统将自动为你保存申报信息，谢谢！',
  type: 1,
  send: sendBatch(1),
  preset: { student_province: '重庆市', student_city: 'Ilvaro区' },
  steps: newPupils({
    pupilsPlace: [
      { name: 'student_province', label: '省市', locked: true },
      { name: 'student_city', label: '区县', locked: true },
      chosen('student_street', '街镇', streets, '请选择学生户籍街镇'),
    ],
    firstYear: 2013,
    otherGuardian: [
      othersName,
      guardiansCard('other_cardnum', '其他监护人身份证号', '请填写其他身份证身份证号'),
      othersPhone,
    ],
    places: townPlaces,
  }),
}

/**
 * Province and city are typed here, so no `preset` is needed. `toReversed` returns a new array;
 * `reverse` would also turn round the `centres` that the transfer forms offer.
 */
export const allPupils: Collection = {
  welcome:
    '家长朋友，欢迎你使用Ilvaro区2021年小学新生信息采集系统。请你根据户口本、房产证等如实填报相关内容，本系统将自动为你保存申报信息，谢谢！',
  type: 2,
  send: sendBatch(2),
  steps: newPupils({
    pupilsPlace: [
      typed('student_province', '省市'),
      typed('student_city', '区县'),
      typed('student_street', '街镇', '请选择学生户籍街镇'),
    ],
    firstYear: 2015,
    otherGuardian: [
      othersName,
      othersPhone,
      chosen('other_relation', '其他监护人与学生关系', ['祖父母', '外祖父母', '其他亲属']),
    ],
    places: centres.toReversed(),
  }),
}
