import { splitImages, type ImagePathList } from '@/actions/images'
import { api } from '@/api'
import { listOf, textOf } from '@/common/given'
import type { Entry } from '@/components/form/rows'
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
      return known && listOf(data?.[lists[paper]]).map(({ staff_name }) => textOf(staff_name))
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
export const pages = { kind: 'pictures', most: 99, label: '选择图片', why: '上传商户资料', view: true } as const

/** The rows of a form for one certificate, which may have to be complete. */
export function certificateFields<Paper extends Certificate>(
  paper: Paper,
  issuersOf: ReturnType<typeof useIssuers>,
  complete = false,
): Entry<CertificateFields<Paper>>[] {
  const title = certificates[paper]
  const ask = (what: string) => (complete ? `${title}>${what}必填` : undefined)
  return [
    title,
    {
      name: `${paper}_jigou_name`,
      label: '检测机构名称',
      kind: 'choice',
      hint: '请输入检测机构名称',
      ask: ask('检测机构名称'),
      choices: issuersOf(paper),
    },
    { name: `${paper}_num`, label: '报告编号', hint: '请输入报告编号', ask: ask('报告编号') },
    { name: `${paper}_result`, label: '报告结果', hint: '请输入报告结果', ask: ask('报告结果') },
    { name: `${paper}_time`, label: '报告时间', kind: 'date', hint: '请选择报告时间', ask: ask('报告时间') },
    { ...pages, name: `${paper}`, ask: ask('图片') },
  ]
}
