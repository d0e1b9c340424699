import type { FormField } from '@/components/form/fieldTypes'

/** How many of a goods; both as the user chose and typed them. */
export interface BeefGoodsLine {
  good_name: string
  good_num: string
}

/** An application to the beef programme. A type sends empty texts for what it doesn't ask. */
export interface BeefApplication {
  type: string
  user_name: string
  user_phone: string
  user_address: string
  /** The work unit. */
  danwei: string
  /** How many people come, and when. */
  renshu: string
  huodong_time: string
  goods: BeefGoodsLine[]
}

export const programme = 'Tovaris·放心牛肉'

interface ApplicationType {
  /** What the entry's pictures say. */
  name: string
  title: string
  ordersGoods?: boolean
  fields: FormField<BeefApplication>[]
  letter?: { title: string; body: string[] }
}

export const types: Record<string, ApplicationType> = {
  1: {
    name: '组织团购放心牛肉',
    title: '组织团购放心牛肉',
    ordersGoods: true,
    fields: [
      { name: 'danwei', label: '单位名称:', placeholder: '请输入单位名称' },
      { name: 'user_phone', label: '联系电话:', kind: 'phone', placeholder: '请输入联系电话' },
    ],
  },
  2: {
    name: '家庭用户年单优惠',
    title: '年单家庭用户',
    ordersGoods: true,
    fields: [
      { name: 'user_phone', label: '电话:', kind: 'phone', placeholder: '请输入电话' },
      { name: 'user_name', label: '联系人:', placeholder: '请输入联系人' },
      { name: 'user_address', label: '地址:', placeholder: '请输入地址' },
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
        // The app may stay open overnight.
        get minDate() {
          return new Date()
        },
      },
      { name: 'user_phone', label: '联系电话', kind: 'phone', placeholder: '请输入联系电话' },
      { name: 'user_name', label: '联系人', placeholder: '请输入联系人' },
      { name: 'user_address', label: '地址', placeholder: '请输入地址' },
    ],
    letter: {
      title: '品鉴邀请函',
      body: [
        '我们的牛肉来自科尔沁草原。每头牛都有自己的 DNA 身份，每份产品的检测报告，扫一扫包装上的码就能查到。',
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
      { name: 'user_address', label: '居住地址', placeholder: '请输入地址' },
    ],
    letter: {
      title: '鉴官邀请函',
      body: [
        '我们的牛肉来自科尔沁草原，那里养牛育种已有七十年。',
        '喂养按国家标准，不注水，不注胶；每头牛有 DNA 身份，每份产品有检测报告。按订单生产，先订先发，冷链快递送到家。',
        '现在邀请您报名当放心牛肉品鉴官，品鉴官的条件随后公布。',
      ],
    },
  },
}

/** Fixed pictures of the programme: those of an entry are a banner, an icon, and what lies over them. */
export const picture = (name: string) => `/static/image/groupBuying/${name}.png`
