import { splitImagePaths, type ImagePathList } from '@/actions/images'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { FormEntry } from '@/components/form/fieldTypes'
import { certificateNames, type CertificateKey, type CertificateFields } from '../meatOrder'

type InstitutionListName = 'a' | 'b' | 'c' | 'd'
/** The institutions that issue certificates, with a separate list for each certificate. */
export type InstitutionLists = Partial<Record<InstitutionListName, { id?: number; staff_name?: string }[] | null>>
const institutionListNames: Record<CertificateKey, InstitutionListName> = {
  img: 'a',
  img_a: 'b',
  img_b: 'c',
  img_c: 'd',
}

/**
 * Provides the choices for the institution field of each certificate. All fields share one request, because its reply
 * contains the lists for all certificates.
 */
export function useInstitutionChoices() {
  let sharedRequest: ReturnType<typeof api.door.getzhengjianname> | undefined
  return (certificate: CertificateKey) => async () => {
    sharedRequest ??= api.door.getzhengjianname({})
    const request = sharedRequest
    let isLoaded = false
    try {
      const { code, data } = await request
      isLoaded = code === 1
      if (!isLoaded) return false
      const institutions = arrayOrEmpty(data?.[institutionListNames[certificate]])
      return institutions.map(({ staff_name }) => toText(staff_name))
    } finally {
      // After a failure, send a new request when the user opens the choices again.
      if (!isLoaded && sharedRequest === request) sharedRequest = undefined
    }
  }
}

const createEmptyCertificateFields = (certificate: CertificateKey) => ({
  [certificate]: '',
  [`${certificate}_jigou_name`]: '',
  [`${certificate}_num`]: '',
  [`${certificate}_result`]: '合格',
  [`${certificate}_time`]: '',
})
/** Returns the initial form values for these certificates. */
export const createEmptyCertificates = <Name extends CertificateKey>(...names: Name[]) =>
  Object.assign({}, ...names.map(createEmptyCertificateFields)) as CertificateFields<Name>

/** Puts a "|" after each path. The server expects one even after the last path. */
export const addSeparatorAfterEachPath = (pictures: ImagePathList) =>
  splitImagePaths(pictures)
    .map((path) => `${path}|`)
    .join('')

/** Options of the field for a certificate's pictures. The user can add a picture of each page. */
export const certificatePicturesField = {
  kind: 'pictures',
  maxCount: 99,
  label: '选择图片',
  permissionReason: '上传商户资料',
  previewOnTap: true,
} as const

/** Creates the form fields for one certificate, below a heading with its name. */
export function createCertificateFields<Name extends CertificateKey>(
  name: Name,
  getInstitutionChoices: ReturnType<typeof useInstitutionChoices>,
  { required = false } = {},
): FormEntry<CertificateFields<Name>>[] {
  const title = certificateNames[name]
  const getRequiredMessage = (label: string) => (required ? `${title}>${label}必填` : undefined)
  return [
    title,
    {
      name: `${name}_jigou_name`,
      label: '检测机构名称',
      kind: 'choice',
      placeholder: '请输入检测机构名称',
      required: getRequiredMessage('检测机构名称'),
      choices: getInstitutionChoices(name),
    },
    {
      name: `${name}_num`,
      label: '报告编号',
      placeholder: '请输入报告编号',
      required: getRequiredMessage('报告编号'),
    },
    {
      name: `${name}_result`,
      label: '报告结果',
      placeholder: '请输入报告结果',
      required: getRequiredMessage('报告结果'),
    },
    {
      name: `${name}_time`,
      label: '报告时间',
      kind: 'date',
      placeholder: '请选择报告时间',
      required: getRequiredMessage('报告时间'),
    },
    { ...certificatePicturesField, name: `${name}`, required: getRequiredMessage('图片') },
  ]
}
