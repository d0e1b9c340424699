import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'
import { usePage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** The roles that a user can have on a farm: admin, vet, admin and vet, or visitor. */
export const farmRoles = ['管理员', '兽医', '管理员和兽医', '游客'] as const
export type FarmRole = (typeof farmRoles)[number]

declare module '@/api/replies' {
  interface Replies {
    'cattel.checkAuth': { auth?: FarmRole | '' } | null
  }
}

/** The roles that may open pages for farm admins or pages for vets. Users with both roles may open both. */
const rolesWithAccess = { admin: ['管理员', '管理员和兽医'], vet: ['兽医', '管理员和兽医'] }
type FarmAccess = keyof typeof rolesWithAccess

/** Whether a role may open pages for farm admins or vets. Returns false while the role is loading (undefined). */
export const hasFarmAccess = (access: FarmAccess, role: string | undefined) =>
  rolesWithAccess[access].includes(role ?? '')

/**
 * Pages that only farm admins or vets may open. The service centre checks the role before opening such a page. The page
 * checks the role again, because links and notifications can also open the page.
 */
const requiredAccess: { [Path in PagePath]?: FarmAccess } = {
  'pages/buysellcattle/addcunlan': 'admin',
  'pages/buysellcattle/baseinfo': 'admin',
  'pages/buysellcattle/baseinfodetail': 'admin',
  'pages/buysellcattle/chulandetail': 'admin',
  'pages/buysellcattle/chulanmes': 'admin',
  'pages/buysellcattle/cunlandetail': 'admin',
  'pages/buysellcattle/cunlanmes': 'admin',
  'pages/buysellcattle/doctorcheck': 'vet',
  'pages/buysellcattle/doctorcheckdetail': 'vet',
  'pages/buysellcattle/doctordone': 'vet',
  'pages/buysellcattle/doctordonedetail': 'vet',
  'pages/buysellcattle/feedrecords': 'admin',
  'pages/buysellcattle/jiaoyishichang/addcl': 'admin',
  'pages/buysellcattle/jiaoyishichang/addnz': 'admin',
  'pages/buysellcattle/jiaoyishichang/addrl': 'admin',
  'pages/buysellcattle/jiaoyishichang/jiaoyishichang': 'admin',
  'pages/buysellcattle/merchantnickdetail': 'admin',
  'pages/buysellcattle/merchantnicklist': 'admin',
  'pages/buysellcattle/rulandetail': 'admin',
  'pages/buysellcattle/rulanmes': 'admin',
  'pages/buysellcattle/settlement/index': 'admin',
  'pages/buysellcattle/touliaorecords': 'admin',
}

/** Whether a user with this farm role may open a page. Everybody may open pages that aren't in `requiredAccess`. */
export function canOpenFarmPage(path: PagePath, role: string | undefined) {
  const access = requiredAccess[path]
  if (!access) return true
  return hasFarmAccess(access, role)
}

/**
 * Closes the current page if the user doesn't have the required farm role. Guests have to sign in first. The returned
 * promise resolves once the server has confirmed the role.
 */
export function requireFarmRole() {
  const { path } = usePage()
  return requireRole({
    role: 'farm',
    check: api.cattel.checkAuth,
    isAllowed: (data) => canOpenFarmPage(path, data?.auth),
    deniedMessage: '暂无权限',
  })
}
