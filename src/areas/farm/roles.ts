import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'
import { usePage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** What somebody is on the farm, in the server's words. */
export const farmRoles = ['管理员', '兽医', '管理员和兽医', '游客'] as const
export type FarmRole = (typeof farmRoles)[number]

declare module '@/api/replies' {
  interface Replies {
    'cattel.checkAuth': { auth?: FarmRole | '' } | null
  }
}

const roles = { admin: ['管理员', '管理员和兽医'], vet: ['兽医', '管理员和兽医'] }
/** Whether somebody runs the farm, or heals its animals. */
export const isRole = (wanted: keyof typeof roles, role: string | undefined) => roles[wanted].includes(role ?? '')

/** Pages for people of the farm. The service centre asks here before it opens one, and the page itself does. */
const gates: { [Path in PagePath]?: keyof typeof roles } = {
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

/** Whether a page is for this role; most are for everybody. */
export function isFor(path: PagePath, role: string | undefined) {
  const gate = gates[path]
  return !gate || isRole(gate, role)
}

/**
 * For pages that stand in `gates`, whatever led there. Goes on once the user is known to have the role; everybody else
 * signs in first, or is turned away.
 *
 *     void onlyFarmPeople().then(list.restart)
 */
export function onlyFarmPeople() {
  const { path } = usePage()
  return requireRole({
    role: 'farm',
    check: api.cattel.checkAuth,
    isAllowed: (data) => isFor(path, data?.auth),
    deniedMessage: '暂无权限',
  })
}
