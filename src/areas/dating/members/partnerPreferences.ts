import type { ProfileField } from './profileFields'

/** Partner preferences that members can set. Page URLs contain a preference's index in this list, so keep the order. */
export const partnerPreferences: readonly Pick<ProfileField, 'title' | 'name' | 'field'>[] = [
  { title: '年龄', name: 'love_standard_age', field: { label: '年龄', placeholder: '输入年龄段,如20~30' } },
  { title: '身高', name: 'love_standard_height', field: { label: '身高', placeholder: '输入身高段,如160cm~180cm' } },
  { title: '体重', name: 'love_standard_weight', field: { label: '体重', placeholder: '输入体重段,如50kg~60kg' } },
  {
    title: '学历',
    name: 'love_standard_study',
    field: { label: '学历', kind: 'choice', choices: ['高中以下', '中专', '大专', '本科', '硕士', '博士'] },
  },
]
