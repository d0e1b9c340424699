import { reactive, watch } from 'vue'
import { loadBreedNames } from '@/areas/farm/loadBreedNames'
import { toText } from '@/common/coerce'
import { settings } from '@/common/settings'
import { useFormFields } from '@/components/form/useFormFields'
import type { CattleRecord } from '@/records/cattle'

/** Empty form for registering an animal. */
const emptyRegistration = {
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
/** Empty values of the fields that farmers can only fill in after the registration. */
const emptyAdditions = {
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
const { geneLaboratory } = settings
/**
 * Default laboratory and result of a genetic test. The form only fills them in for tested animals, because customers
 * can read these values in beef reports.
 */
const defaultGeneticTest = {
  niu_jyjc_jigou: `国内权威基因检测中心${geneLaboratory && `(机构编号：${geneLaboratory})`}`,
  niu_jyjc_result: '牛只基因检测完毕，牛只健康，录入基因库',
}

/** Empty form for editing an animal's record. */
const emptyRecordForm = { ...emptyRegistration, ...emptyAdditions }

/** Whether a form contains the number of a genetic test or of its report. */
const hasGeneticTest = ({ niu_jyjc, niu_jyjc_num }: typeof emptyRecordForm) =>
  Boolean(niu_jyjc.trim() || niu_jyjc_num.trim())

function addOrRemoveDefaultGeneticTest(values: typeof emptyRecordForm) {
  const isTested = hasGeneticTest(values)
  for (const name of ['niu_jyjc_jigou', 'niu_jyjc_result'] as const) {
    if (isTested) values[name] ||= defaultGeneticTest[name]
    else if (values[name] === defaultGeneticTest[name]) values[name] = ''
  }
}

/** Converts an animal's record to the values of the form for editing it. */
export function toCattleRecordFormValues(record: CattleRecord) {
  const values = { ...emptyRecordForm }
  for (const name of Object.keys(values) as (keyof typeof values)[]) values[name] = toText(record[name])
  addOrRemoveDefaultGeneticTest(values)
  return values
}

const breedField = {
  name: 'niu_cate',
  label: '品种',
  kind: 'choice',
  choices: loadBreedNames,
} as const
const sexField = { name: 'niu_color', label: '性别', kind: 'choice', choices: ['公牛', '母牛'] } as const
const pictureOptions = { kind: 'picture', permissionReason: '上传牛信息', mentionSettings: true } as const

/** Provides the form for registering an animal. */
export function useCattleRegistrationForm() {
  const form = reactive({ ...emptyRegistration })
  const fields = useFormFields(form, [
    { name: 'niu_bianhao', label: '编号', placeholder: '请输入编号(选填)' },
    { ...breedField, placeholder: '请选择品种(必填)', required: '请选择品种' },
    { ...sexField, placeholder: '请选择性别(必填)', required: '请选择性别' },
    {
      name: 'niu_chus',
      label: '出生日期',
      kind: 'date',
      maxDate: () => new Date(),
      placeholder: '请选择出生日期(选填)',
    },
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
      ...pictureOptions,
      // One picture is enough: of the animal or of its ear tag.
      get required() {
        return form.good_img ? '' : '牛照片和牛耳标须上传其一'
      },
    },
    { name: 'good_img', label: '耳标照片', ...pictureOptions },
  ])
  function clearForm() {
    Object.assign(form, emptyRegistration)
  }
  return { form, fields, clearForm }
}

/** Provides the form for editing the record of a registered animal. */
export function useCattleRecordForm(record: CattleRecord) {
  const form = reactive(toCattleRecordFormValues(record))
  watch(
    () => hasGeneticTest(form),
    () => addOrRemoveDefaultGeneticTest(form),
  )
  const fields = useFormFields(form, [
    { name: 'niu_bianhao', label: '编号', placeholder: '请输入编号' },
    { name: 'yangzhimuchang', label: '养殖牧场', placeholder: '请输入养殖牧场' },
    { ...breedField, placeholder: '请选择品种' },
    { ...sexField, placeholder: '请选择性别' },
    { name: 'niu_weight', label: '重量/斤', placeholder: '请输入重量/斤' },
    {
      name: 'niu_chus',
      label: '出生时间',
      kind: 'date',
      maxDate: () => new Date(),
      placeholder: '请选择出生日期',
    },
    { name: 'niu_descc', label: '备注', kind: 'textarea', placeholder: '请输入备注' },
    { name: 'good_img_thumbnail', label: '牛照片', ...pictureOptions },
    { name: 'good_img', label: '耳标图', ...pictureOptions },
    '检疫和基因检测',
    { name: 'niu_jyhgz', label: '检疫合格证', placeholder: '请输入检疫合格证' },
    { name: 'niu_jyjc', label: '基因检测编码', placeholder: '请输入基因检测编码' },
    { name: 'niu_jyjc_jigou', label: '检测机构名称', kind: 'textarea', placeholder: '请输入检测机构名称' },
    { name: 'niu_jyjc_num', label: '报告编号', placeholder: '请输入报告编号' },
    { name: 'niu_jyjc_result', label: '报告结果', kind: 'textarea', placeholder: '请输入报告结果' },
    { name: 'niu_jyjc_time', label: '报告时间', kind: 'date', placeholder: '请选择报告时间' },
    { name: 'jyjcbg', label: '基因检测报告', ...pictureOptions },
    { name: 'dwjyhgzm', label: '动物检疫合格证明', ...pictureOptions },
    { name: 'dwcpjyhg', label: '动物产品检疫合格', ...pictureOptions },
    { name: 'scjdj', label: '市场监督局和农业农村局合格证明', ...pictureOptions },
    { name: 'gchgz', label: '工厂合格证', ...pictureOptions },
  ])
  return { form, fields }
}
