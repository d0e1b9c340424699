import type { DeviceLog, HomeDevice } from '../../../src/areas/city/smartHome/devices.ts'
import type { PlatformDevice } from '../../../src/areas/city/smartHome/platform.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

interface Device extends PlatformDevice {
  serial_num: string
  device_mac: string
  /** It no longer answers. */
  gone?: boolean
  on?: boolean
}
/** What is registered at the outside platform. */
export const platformDevices = table('platformDevices', (): Device[] => [
  {
    id: 71,
    device_name: '曼顿S3空气开关',
    product_code: 'MDS3',
    on: true,
    serial_num: 'QH20260317000101',
    device_mac: '98CC4D000101',
  },
  {
    id: 72,
    device_name: '智能烟雾传感器III',
    product_code: 'YW03',
    gone: true,
    serial_num: 'QH20260317000202',
    device_mac: '98CC4D000202',
  },
  {
    id: 73,
    device_name: '智能燃气泄漏传感器',
    product_code: 'RQ01',
    serial_num: 'QH20261201000303',
    device_mac: '98CC4D000303',
  },
])

interface Added extends HomeDevice {
  id: number
  person: number
}
const added = table('homeDevices', (): Added[] =>
  platformDevices.slice(0, 2).map(({ device_name, product_code, serial_num, device_mac }, index) => ({
    id: index + 1,
    person: 101,
    name: device_name,
    product_code,
    apcos_number: serial_num,
    device_mac,
  })),
)
/** As the app writes it itself. */
const logged = (hours: number) => formatTime(hoursAgo(hours), 'YYYY-M-D hh:mm:ss')
const logs = table('deviceLogs', (): (DeviceLog & { mac: string; person: number })[] => [
  { person: 101, mac: '98CC4D000101', opt: '关闭了曼顿S3空气开关', time: logged(30) },
  { person: 101, mac: '98CC4D000101', opt: '打开了曼顿S3空气开关', time: logged(20) },
])

/** Tokens of the platform; each lets one through for a minute. */
const tokens = table('platformTokens', (): { token: string; until: number }[] => [])
const lets = (token: unknown) => tokens.some((one) => one.token === token && one.until > nowInSeconds())
const kinds = platformDevices.map(({ device_name }) => device_name!).concat('智能数据处理中心(M4)')

/** Some answers are a pair in the place of the words. */
const said = <Second>(first: number, second: Second) => ok<null, [number, Second]>(null, [first, second])

/** What people keep of their home devices, and the platform to which those report. */
export const smartHomeArea: Area = {
  merchant: {
    ApcosList: requireLogin(({ seachType = '全部' }, { me }) =>
      ok(
        added
          .filter(({ person, name }) => person === me.id && (seachType === '全部' || name?.includes(String(seachType))))
          .map(({ person: _person, ...device }) => device),
      ),
    ),
    ApcosList_setslist: requireLogin(() => ok(kinds.map((sets_name) => ({ sets_name })))),
    ApcosAdd: requireLogin(({ name, product_code, apcos_number, device_mac }, { me }) => {
      if (!kinds.includes(String(name))) return refuse('没有这种设备')
      if (added.some((one) => one.apcos_number === apcos_number)) return said(0, '设备已经添加过了')
      added.push({ id: nextId(added), person: me.id, name, product_code, apcos_number, device_mac })
      return said(1, '添加成功')
    }),
    checkOnline_s: requireLogin(({ device_mac }) => {
      const found = platformDevices.find((one) => one.device_mac === device_mac)
      return said(1, found && !found.gone ? 1 : 0)
    }),
    ApcosGetlog: requireLogin(({ mac_id }, { me }) =>
      ok(
        logs
          .filter(({ mac, person }) => mac === mac_id && person === me.id)
          .map(({ opt, time, timenum }) => ({ opt, time, timenum })),
      ),
    ),
    ApcosSaveStatus: requireLogin(({ mac_id, opt, time, timenum }, { me }) => {
      logs.push({ person: me.id, mac: String(mac_id), opt, time, timenum })
      return ok()
    }),
    ApcosDel: requireLogin(({ id }, { me }) => {
      const at = added.findIndex((one) => one.id === Number(id) && one.person === me.id)
      if (at < 0) return refuse('没有找到设备')
      added.splice(at, 1)
      return ok(null, '删除成功')
    }),
    ApcosAlert_list: requireLogin((_fields, { me }) =>
      ok(
        added
          .filter(({ person, name }) => person === me.id && name?.includes('烟雾'))
          .map(({ product_code, apcos_number }) => ({
            product_code,
            serial_num: apcos_number,
            create_time: formatHoursAgo(52),
            reportMessage: '烟雾浓度超标，电量剩12%',
          })),
      ),
    ),
  },
  byPath: {
    '/butler/getAccessToken': () => {
      const token = `device-${tokens.length + 1}-${nowInSeconds()}`
      tokens.push({ token, until: nowInSeconds() + 60 })
      return ok({ token })
    },
    '/api/device/getDevice': ({ token }) =>
      ({
        ...ok(),
        resultContent: {
          deviceList: lets(token) ? platformDevices.map(({ gone: _gone, on: _on, ...device }) => device) : [],
        },
      }) as Reply,
    '/api/device/sendDeviceCmd': ({ token, serial_num, controlParams }) => {
      const device = platformDevices.find((one) => one.serial_num === serial_num)
      if (device && lets(token) && controlParams) device.on = String(controlParams).includes('FF 00')
      return ok()
    },
  },
}
