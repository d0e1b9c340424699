import { splitCommaImages } from '@/actions/shops'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Choice } from '@/components/form/choices'

/** Who recruits. */
export interface Company {
  id?: Numeric
  name?: string
  scale?: Numeric
  industry?: string
  contacts?: string
  phone?: Numeric
  legal_person?: string
  /** Written as people like, as are the other facts of its registration. */
  establish_time?: string
  registered_capital?: string
  url?: string | null
  introduce?: string
  /** Stored paths, joined with ","; lists show the first. */
  img?: string | null
  business_license_img?: string | null
}

/** A job that a company offers. */
export interface Position extends Pick<Company, 'contacts' | 'phone' | 'img' | 'scale' | 'industry'> {
  id?: Numeric
  /** Which job of the tree it is. Lists of the company's own have its name in `position`. */
  position_id?: Numeric
  position_name?: string
  position?: { name?: string } | null
  detail?: string | null
  experience?: Numeric
  education?: Numeric
  salary?: Numeric | null
  salary_one?: Numeric | null
  salary_two?: Numeric | null
  /** The place on the map, "-", and what leads to the door. */
  address?: string
  longitude?: Numeric
  latitude?: Numeric
  /** Joined with "#". */
  welfare?: string | null
  /** How many people are wanted. */
  number?: Numeric
  create_time?: string
  /** 2: stopped by the company. */
  state?: Numeric
  /** 2: its time is over. */
  is_expire?: Numeric
  /** 2: closed. */
  status?: Numeric
  /** 1: may still be changed. */
  is_edit?: Numeric
  company_id?: Numeric
  company_name?: string
  /** 1: the user has sent his résumé. */
  is_delivery?: Numeric
}

/** Jobs in two levels. */
export interface JobClass {
  id: Numeric
  name?: string
  children?: JobClass[] | null
}

/** How long a position stands for its price in yuan. */
export interface PositionPackage {
  id: Numeric
  price?: Numeric
  days?: Numeric
}

export const scales = { 1: '20以下', 2: '20~50', 3: '50~100', 4: '100~500', 5: '500以上' }
export const sexes = { 1: '男', 2: '女' }
export const experiences = { 1: '一年及以下', 2: '1~3年', 3: '3~5年', 4: '5年以上' }
/** The same levels are called otherwise where they are asked for, of a person, and of his time at one school. */
export const wantedEducations = { 1: '不限', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }
export const educations = { 1: '高中及以下', 2: '大专', 3: '本科', 4: '硕士', 5: '博士' }
export const schoolings = { 1: '高中及以下', 2: '专科', 3: '本科', 4: '硕士', 5: '博士' }

/** What a company shows of itself in lists. */
export const faceOf = ({ img }: { img?: string | null } = {}) =>
  splitCommaImages(img)[0] ?? '/static/image/icon/head.png'

export const welfareOf = ({ welfare }: Position) =>
  toText(welfare)
    .split('#')
    .map((one) => one.trim())
    .filter(Boolean)

export const wantedOf = ({ experience, education }: Position) => [
  getLabel(experiences, experience),
  getLabel(wantedEducations, education),
]

/** Monthly pay, or what somebody would like to get. */
export const payOf = ({ salary_one, salary_two }: Pick<Position, 'salary_one' | 'salary_two'>, between = '-') =>
  [salary_one, salary_two].map(toText).filter(Boolean).join(between)

/** Where one would work, in one piece; but "路12-3号" keeps its "-", or it would be another house. */
export const workplaceOf = ({ address, longitude, latitude }: Position) => ({
  longitude,
  latitude,
  address: toText(address).replace(/^([^-]*\p{Script=Han})-/u, '$1'),
})

/** Why a position no longer takes anybody; the first reason counts. */
export function overBecause({ is_expire, state, status }: Position) {
  if (isSameNumber(is_expire, 2)) return '已到期'
  if (isSameNumber(state, 2)) return '已停招'
  return isSameNumber(status, 2) ? '已关闭' : ''
}

const choiceOf = ({ id, name = '', children }: JobClass): Choice => ({
  text: name,
  value: id,
  children: children ? arrayOrEmpty(children).map(choiceOf) : undefined,
})

/** The jobs to choose from; who chooses one keeps its id. A class without any has nothing to choose. */
export async function loadJobs() {
  const reply = await withErrorToast(api.Recruit.positionList({}))
  return (
    reply &&
    arrayOrEmpty(reply.data)
      .filter(({ children }) => arrayOrEmpty(children).length)
      .map(choiceOf)
  )
}
