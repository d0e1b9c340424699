import { splitImagePaths, type ImagePathList } from '@/actions/images'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { FormEntry } from '@/components/form/fieldTypes'
import { certificateNames, type CertificateKey, type CertificateFields } from '../meatOrder'

type InstitutionListName = 'a' | 'b' | 'c' | 'd'
/** The testing institutions for each certificate. */
export type InstitutionLists = Partial<Record<InstitutionListName, { id?: number; staff_name?: string }[] | null>>
const institutionListNames: Record<CertificateKey, InstitutionListName> = {
  img: 'a',
  img_a: 'b',
  img_b: 'c',
  img_c: 'd',
}

/**
 * Returns a function that creates the `choices` for the institution field of a certificate. All fields share one
 * request, because the reply contains the institutions for all certificates.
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
      // `false` tells the form field that the choices couldn't be loaded.
      if (!isLoaded) return false
      const institutions = arrayOrEmpty(data?.[institutionListNames[certificate]])
      return institutions.map(({ staff_name }) => toText(staff_name))
    } finally {
      // Forget a failed request, so that the next attempt to open the choices sends a new one.
      if (!isLoaded && sharedRequest === request) sharedRequest = undefined
    }
  }
}

/** Creates the form values for a new certificate. The result is already filled in with "passed". */
const createInitialValuesForCertificate = (certificate: CertificateKey) => ({
  [certificate]: '',
  [`${certificate}_jigou_name`]: '',
  [`${certificate}_num`]: '',
  [`${certificate}_result`]: '合格',
  [`${certificate}_time`]: '',
})
/** Creates the initial form values for several certificates. */
export const createInitialCertificateValues = <Name extends CertificateKey>(...names: Name[]) =>
  Object.assign({}, ...names.map(createInitialValuesForCertificate)) as CertificateFields<Name>

/** Adds a "|" after each picture path. The server expects one even after the last path. */
export const addSeparatorAfterEachPath = (pictures: ImagePathList) =>
  splitImagePaths(pictures)
    .map((path) => `${path}|`)
    .join('')

/** Options for the picture field of a certificate. Certificates can have many pages, each with its own picture. */
export const certificatePicturesField = {
  kind: 'pictures',
  maxCount: 99,
  label: '选择图片',
  permissionReason: '上传商户资料',
  previewOnTap: true,
} as const

/** Creates a heading with the name of a certificate, followed by the form fields for the certificate. */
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
