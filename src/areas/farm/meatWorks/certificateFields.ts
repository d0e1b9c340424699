import { splitImages, type ImagePathList } from '@/actions/images'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { FormEntry } from '@/components/form/fieldTypes'
import { certificates, type Certificate, type CertificateFields } from '../meatOrder'

type ListName = 'a' | 'b' | 'c' | 'd'
/** Who issues the certificates, a list for each. */
export type Issuers = Partial<Record<ListName, { id?: number; staff_name?: string }[] | null>>
const lists: Record<Certificate, ListName> = { img: 'a', img_a: 'b', img_b: 'c', img_c: 'd' }

/** Those of all certificates come in one answer. */
export function useIssuers() {
  let answer: ReturnType<typeof api.door.getzhengjianname> | undefined
  return (paper: Certificate) => async () => {
    const asked = (answer ??= api.door.getzhengjianname({}))
    let known = false
    try {
      const { code, data } = await asked
      known = code === 1
      return known && arrayOrEmpty(data?.[lists[paper]]).map(({ staff_name }) => toText(staff_name))
    } finally {
      // What was refused or got lost may come once somebody opens the list.
      if (!known && answer === asked) answer = undefined
    }
  }
}

/** As a form begins. */
export const blank = <Paper extends Certificate>(...papers: Paper[]) =>
  Object.assign(
    {},
    ...papers.map((paper) => ({
      [paper]: '',
      [`${paper}_jigou_name`]: '',
      [`${paper}_num`]: '',
      [`${paper}_result`]: '合格',
      [`${paper}_time`]: '',
    })),
  ) as CertificateFields<Paper>

/** The server wants "|" after every path, also after the last. */
export const ended = (pictures: ImagePathList) =>
  splitImages(pictures)
    .map((path) => `${path}|`)
    .join('')

/** There are as many pictures as the papers have pages. */
export const pages = {
  kind: 'pictures',
  maxCount: 99,
  label: '选择图片',
  permissionReason: '上传商户资料',
  previewOnTap: true,
} as const

/** The rows of a form for one certificate, which may have to be complete. */
export function certificateFields<Paper extends Certificate>(
  paper: Paper,
  issuersOf: ReturnType<typeof useIssuers>,
  complete = false,
): FormEntry<CertificateFields<Paper>>[] {
  const title = certificates[paper]
  const ask = (what: string) => (complete ? `${title}>${what}必填` : undefined)
  return [
    title,
    {
      name: `${paper}_jigou_name`,
      label: '检测机构名称',
      kind: 'choice',
      placeholder: '请输入检测机构名称',
      required: ask('检测机构名称'),
      choices: issuersOf(paper),
    },
    { name: `${paper}_num`, label: '报告编号', placeholder: '请输入报告编号', required: ask('报告编号') },
    { name: `${paper}_result`, label: '报告结果', placeholder: '请输入报告结果', required: ask('报告结果') },
    {
      name: `${paper}_time`,
      label: '报告时间',
      kind: 'date',
      placeholder: '请选择报告时间',
      required: ask('报告时间'),
    },
    { ...pages, name: `${paper}`, required: ask('图片') },
  ]
}
