/*
 * Builds two reactive forms for cattle, one for registering an animal and one for completing its
 * record, along with the field descriptions that display them. The blank objects decide which keys
 * a form has, and both forms share the breed, sex and photo options. Only the completion form
 * copies values from a record, and it then keeps the usual test texts in step with the test
 * numbers.
 */
import { reactive, watch } from 'vue'
import { breeds } from '@/areas/farm/breeds'
import { settings } from '@/common/settings'
import { toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import type { CattleRecord } from '@/records/cattle'

/**
 * The breed is kept as `niu_cate`, whereas `cattel.addNius` takes it as `good_name`, so the form's
 * values don't match that request as they stand.
 */
const blank = {
  niu_bianhao: '',
  niu_cate: '',
  niu_color: '',
  niu_chus: '',
  niu_weight: '',
  yangzhimuchang: '',
  niu_jyjc: '',
  niu_jyhgz: '',
  niu_descc: '',
  good_img_thumbnail: '',
  good_img: '',
}
/**
 * `cattel.addNius` has no parameters for these, so they appear only in the completion form.
 */
const blankLater = {
  niu_jyjc_jigou: '',
  niu_jyjc_num: '',
  niu_jyjc_result: '',
  niu_jyjc_time: '',
  jyjcbg: '',
  dwjyhgzm: '',
  dwcpjyhg: '',
  scjdj: '',
  gchgz: '',
}
/**
 * Read once when the module loads. An empty setting drops the whole bracketed part from the
 * laboratory's name.
 */
const { geneLaboratory } = settings
/** What most gene tests say. Reports print it, so it is written down only where there was a test. */
const usualTest = {
  niu_jyjc_jigou: `国内权威基因检测中心${geneLaboratory && `(机构编号：${geneLaboratory})`}`,
  niu_jyjc_result: '牛只基因检测完毕，牛只健康，录入基因库',
}

/**
 * `as const` keeps `name` and `kind` as literal types when the object is spread into a field.
 */
const breed = {
  name: 'niu_cate',
  label: '品种',
  kind: 'choice',
  choices: breeds,
} as const
const sex = { name: 'niu_color', label: '性别', kind: 'choice', choices: ['公牛', '母牛'] } as const
const photo = { kind: 'picture', permissionReason: '上传牛信息', mentionSettings: true } as const

/** Registers an animal. */
export function registration() {
  // The copy matters: `reactive` writes through to its source, so input would otherwise end up in
  // `blank` and `clear` could no longer empty the form.
  const form = reactive({ ...blank })
  const fields = useFormFields(form, [
    { name: 'niu_bianhao', label: '编号', placeholder: '请输入编号(选填)' },
    { ...breed, placeholder: '请选择品种(必填)', required: '请选择品种' },
    { ...sex, placeholder: '请选择性别(必填)', required: '请选择性别' },
    { name: 'niu_chus', label: '出生日期', kind: 'date', maxDate: new Date(), placeholder: '请选择出生日期(选填)' },
    {
      name: 'niu_weight',
      label: '重量/斤',
      kind: 'number',
      placeholder: '请输入重量/斤(必填)',
      required: '请输入重量',
    },
    { name: 'yangzhimuchang', label: '养殖牧场', placeholder: '请输入养殖牧场(必填)' },
    { name: 'niu_jyjc', label: '基因检测条码', placeholder: '请输入基因检测条码(选填)' },
    { name: 'niu_jyhgz', label: '检疫码', placeholder: '请输入检疫合格码(选填)' },
    { name: 'niu_descc', label: '备注', kind: 'textarea', placeholder: '请输入备注信息(选填)' },
    {
      name: 'good_img_thumbnail',
      label: '照片',
      ...photo,
      /** One of the two will do. */
      get required() {
        // Being a getter, this follows `good_img` as it changes. A plain value would be fixed
        // while the form is still blank.
        return form.good_img ? '' : '牛照片和牛耳标须上传其一'
      },
    },
    { name: 'good_img', label: '耳标照片', ...photo },
  ])
  // Overwrites the values in place, because `fields` is bound to this same `form` object.
  return { form, fields, clear: () => void Object.assign(form, blank) }
}

/** Completes the record of an animal that is registered. */
export function completion(record: CattleRecord) {
  // Only these keys are copied, so other properties of the record, such as its chip number, don't
  // reach the form.
  const names = Object.keys({ ...blank, ...blankLater }) as (keyof typeof blank | keyof typeof blankLater)[]
  const form = reactive({ ...blank, ...blankLater })
  // Has to precede the watcher, whose immediate first run must see the record's values.
  for (const name of names) form[name] = toText(record[name])
  // The source is a boolean, so typing on from "A1" to "A12" triggers nothing, and a usual text
  // that the user deletes meanwhile stays deleted. Numbers made up of spaces count as no test.
  watch(
    () => Boolean(form.niu_jyjc.trim() || form.niu_jyjc_num.trim()),
    (tested) => {
      for (const name of ['niu_jyjc_jigou', 'niu_jyjc_result'] as const) {
        // Text that is already there wins over the usual one. Once both numbers are gone, only an
        // exact match with the usual text is removed, so wording that the user edited survives.
        if (tested) form[name] ||= usualTest[name]
        else if (form[name] === usualTest[name]) form[name] = ''
      }
    },
    { immediate: true },
  )
  // Unlike in the registration, no field is `required` here, so a record can be completed bit by
  // bit.
  const fields = useFormFields(form, [
    { name: 'niu_bianhao', label: '编号', placeholder: '请输入编号' },
    { name: 'yangzhimuchang', label: '养殖牧场', placeholder: '请输入养殖牧场' },
    { ...breed, placeholder: '请选择品种' },
    { ...sex, placeholder: '请选择性别' },
    { name: 'niu_weight', label: '重量/斤', placeholder: '请输入重量/斤' },
    { name: 'niu_chus', label: '出生时间', kind: 'date', maxDate: new Date(), placeholder: '请选择出生日期' },
    { name: 'niu_descc', label: '备注', kind: 'textarea', placeholder: '请输入备注' },
    { name: 'good_img_thumbnail', label: '牛照片', ...photo },
    { name: 'good_img', label: '耳标图', ...photo },
    '检疫和基因检测',
    { name: 'niu_jyhgz', label: '检疫合格证', placeholder: '请输入检疫合格证' },
    { name: 'niu_jyjc', label: '基因检测编码', placeholder: '请输入基因检测编码' },
    { name: 'niu_jyjc_jigou', label: '检测机构名称', kind: 'textarea', placeholder: '请输入检测机构名称' },
    { name: 'niu_jyjc_num', label: '报告编号', placeholder: '请输入报告编号' },
    { name: 'niu_jyjc_result', label: '报告结果', kind: 'textarea', placeholder: '请输入报告结果' },
    { name: 'niu_jyjc_time', label: '报告时间', kind: 'date', placeholder: '请选择报告时间' },
    { name: 'jyjcbg', label: '基因检测报告', ...photo },
    { name: 'dwjyhgzm', label: '动物检疫合格证明', ...photo },
    { name: 'dwcpjyhg', label: '动物产品检疫合格', ...photo },
    { name: 'scjdj', label: '市场监督局和农业农村局合格证明', ...photo },
    { name: 'gchgz', label: '工厂合格证', ...photo },
  ])
  return { form, fields }
}
