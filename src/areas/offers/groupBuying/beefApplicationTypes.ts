import type { FormField } from '@/components/form/fieldTypes'

/** A beef product and its quantity. */
export interface BeefOrderLine {
  good_name: string
  good_num: string
}

/**
 * An application to the beef programme, for example to organize a group purchase. The server always expects all fields,
 * so the app sends an empty string for each field that the form doesn't show.
 */
export interface BeefApplication {
  /** Key in `beefApplicationTypes`. */
  type: string
  user_name: string
  user_phone: string
  user_address: string
  /** Name of the applicant's company or organization. */
  danwei: string
  /** Number of participants in a beef tasting. */
  renshu: string
  /** Date of the beef tasting. */
  huodong_time: string
  goods: BeefOrderLine[]
}

export const beefProgrammeName = 'Tovaris·放心牛肉'

interface BeefApplicationType {
  /** Label for screen readers, because the banner that opens the form is a picture. */
  name: string
  /** Title of the form. */
  title: string
  /** Whether the applicant has to choose products. */
  needsProducts?: boolean
  fields: FormField<BeefApplication>[]
  /** Invitation letter to show above the form. */
  letter?: { title: string; body: string[] }
}

export const beefApplicationTypes: Record<string, BeefApplicationType> = {
  1: {
    name: '组织团购放心牛肉',
    title: '组织团购放心牛肉',
    needsProducts: true,
    fields: [
      { name: 'danwei', label: '单位名称:', placeholder: '请输入单位名称' },
      { name: 'user_phone', label: '联系电话:', kind: 'phone', placeholder: '请输入联系电话' },
    ],
  },
  2: {
    name: '家庭用户年单优惠',
    title: '年单家庭用户',
    needsProducts: true,
    fields: [
      { name: 'user_phone', label: '电话:', kind: 'phone', placeholder: '请输入电话' },
      { name: 'user_name', label: '联系人:', placeholder: '请输入联系人' },
      { name: 'user_address', label: '地址:', kind: 'address', placeholder: '请输入地址' },
    ],
  },
  3: {
    name: '单位邀请举办放心牛肉品鉴会',
    title: '单位邀请举办放心牛肉品鉴会',
    fields: [
      { name: 'danwei', label: '受邀单位', placeholder: '请输入受邀单位' },
      { name: 'renshu', label: '参加人数', kind: 'number', placeholder: '请输入参加人数' },
      {
        name: 'huodong_time',
        label: '活动时间',
        kind: 'date',
        placeholder: '请选择活动时间',
        minDate: () => new Date(),
      },
      { name: 'user_phone', label: '联系电话', kind: 'phone', placeholder: '请输入联系电话' },
      { name: 'user_name', label: '联系人', placeholder: '请输入联系人' },
      { name: 'user_address', label: '地址', kind: 'address', placeholder: '请输入地址' },
    ],
    letter: {
      title: '品鉴邀请函',
      body: [
        '我们的牛肉来自科尔沁草原。每头牛都有自己的 DNA 身份证，扫一扫包装上的码，就能查到每份产品的检测报告。',
        '诚邀贵单位举办一场放心牛肉品鉴会，和同事们一起尝一尝草原的味道。',
      ],
    },
  },
  4: {
    name: '消费者申请放心牛肉品鉴官',
    title: '消费者申请放心牛肉品鉴官',
    fields: [
      { name: 'user_phone', label: '联系电话', kind: 'phone', placeholder: '请输入联系电话' },
      { name: 'user_name', label: '申请人', placeholder: '请输入联系人' },
      { name: 'user_address', label: '居住地址', kind: 'address', placeholder: '请输入地址' },
    ],
    letter: {
      title: '鉴官邀请函',
      body: [
        '我们的牛肉来自科尔沁草原，那里养牛育种已有七十年。',
        '喂养按国家标准，不注水，不注胶；每头牛有 DNA 身份证，每份产品有检测报告。按订单生产，先订先发，冷链快递送到家。',
        '诚邀您报名成为放心牛肉品鉴官，品鉴官的条件随后公布。',
      ],
    },
  },
}

/** Returns the path of a picture for the beef programme. `name` is its file name, such as "banner1" or "poster". */
export const getBeefPicturePath = (name: string) => `/static/image/groupBuying/${name}.png`
