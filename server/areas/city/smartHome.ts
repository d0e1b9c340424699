/*
 * Keeps the smart home devices that users have saved and plays the external platform on which
 * those devices are registered. The two sides hold separate tables: a saved device carries the
 * platform's serial number in apcos_number, and its device_mac leads to the online state and the
 * log. The merchant endpoints work for the logged-in user and filter saved devices and log entries
 * by user ID. The byPath endpoints take a token instead: a client first fetches one from
 * getAccessToken, then passes it along to list devices or send a command.
 */
import type { DeviceLog, HomeDevice } from '../../../src/areas/city/smartHome/devices.ts'
import type { PlatformDevice } from '../../../src/areas/city/smartHome/platform.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

interface RegisteredDevice extends PlatformDevice {
  serial_num: string
  device_mac: string
  /**
   * Missing means online: checkOnline_s reports a device as offline only when this is set. Like
   * isOn, it is mock state that getDevice removes from its reply.
   */
  isOffline?: boolean
  /** Whether the user has switched the device on. */
  isOn?: boolean
}
/** Devices that are registered on the external device platform. */
export const platformDevices = table('platformDevices', (): RegisteredDevice[] => [
  {
    id: 71,
    device_name: '曼顿S3空气开关',
    product_code: 'MDS3',
    isOn: true,
    serial_num: 'QH20260317000101',
    device_mac: '98CC4D000101',
  },
  {
    id: 72,
    device_name: '智能烟雾传感器III',
    product_code: 'YW03',
    isOffline: true,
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

/**
 * The id is the app's own number for the saved entry, which ApcosDel expects. It is unrelated to
 * the id that the platform gives the same device.
 */
interface SavedDevice extends HomeDevice {
  id: number
  userId: number
}
/** Devices that users have added in the app. */
const savedDevices = table('homeDevices', (): SavedDevice[] =>
  platformDevices.slice(0, 2).map(({ device_name, product_code, serial_num, device_mac }, index) => ({
    id: index + 1,
    userId: 101,
    name: device_name,
    product_code,
    apcos_number: serial_num,
    device_mac,
  })),
)

/** Formats a time in the past for the device log. */
const formatLogTimeHoursAgo = (hours: number) => formatTime(hoursAgo(hours), 'YYYY-M-D hh:mm:ss')
const logEntries = table('deviceLogs', (): (DeviceLog & { mac: string; userId: number })[] => [
  { userId: 101, mac: '98CC4D000101', opt: '关闭了曼顿S3空气开关', time: formatLogTimeHoursAgo(30) },
  { userId: 101, mac: '98CC4D000101', opt: '打开了曼顿S3空气开关', time: formatLogTimeHoursAgo(20) },
])

/** Access tokens for the device platform. Each token is valid for one minute. */
const platformTokens = table('platformTokens', (): { token: string; expiresAt: number }[] => [])
/**
 * The comparison is strict, so a token that expires at second 1060 still works at 1059 but no
 * longer at 1060.
 */
const isPlatformTokenValid = (token: unknown) =>
  platformTokens.some((platformToken) => platformToken.token === token && platformToken.expiresAt > nowInSeconds())

/**
 * These names serve both as the choices in ApcosList_setslist and as the list that ApcosAdd
 * accepts. They are collected once, when the module loads, so a platform device added later does
 * not become a new type.
 */
const deviceTypes = platformDevices.map(({ device_name }) => device_name!).concat('智能数据处理中心(M4)')

/** Creates a success reply with an array in `msg`: a status and a result. Other endpoints return a string in `msg`. */
const okWithStatusAndResult = <Result>(status: number, result: Result) =>
  ok<null, [number, Result]>(null, [status, result])

/** The users' smart home devices, and a mock of the external device platform. */
export const smartHomeArea: Area = {
  merchant: {
    ApcosList: requireLogin(({ seachType = '全部' }, { me }) => {
      // A device type is matched as a part of the device's name, so a search for '烟雾' finds
      // '智能烟雾传感器III'. A device without a name shows up only under '全部'.
      const matchingDevices = savedDevices.filter(({ userId, name }) => {
        const matchesType = seachType === '全部' || name?.includes(String(seachType))
        return userId === me.id && matchesType
      })
      return ok(matchingDevices.map(({ userId: _userId, ...device }) => device))
    }),
    ApcosList_setslist: requireLogin(() => ok(deviceTypes.map((sets_name) => ({ sets_name })))),
    ApcosAdd: requireLogin(({ name, product_code, apcos_number, device_mac }, { me }) => {
      if (!deviceTypes.includes(String(name))) return refuse('没有这种设备')
      // The check covers the devices of all users, so a serial number that one user has added
      // can't be added by another. The reply is still a success, and status 0 in `msg` tells it
      // apart from a new device, which gets status 1.
      const isAlreadyAdded = savedDevices.some((device) => device.apcos_number === apcos_number)
      if (isAlreadyAdded) return okWithStatusAndResult(0, '设备已经添加过了')
      savedDevices.push({ id: nextId(), userId: me.id, name, product_code, apcos_number, device_mac })
      return okWithStatusAndResult(1, '添加成功')
    }),
    checkOnline_s: requireLogin(({ device_mac }) => {
      const device = platformDevices.find((platformDevice) => platformDevice.device_mac === device_mac)
      // An unknown MAC address counts as offline. The status stays 1 in both cases, and only the
      // second element of `msg` says whether the device is online.
      const isOnline = device && !device.isOffline
      return okWithStatusAndResult(1, isOnline ? 1 : 0)
    }),
    ApcosGetlog: requireLogin(({ mac_id }, { me }) => {
      const deviceEntries = logEntries.filter(({ mac, userId }) => mac === mac_id && userId === me.id)
      return ok(deviceEntries.map(({ opt, time, timenum }) => ({ opt, time, timenum })))
    }),
    ApcosSaveStatus: requireLogin(({ mac_id, opt, time, timenum }, { me }) => {
      // The client supplies the text and the time of the entry. Only the user ID comes from the
      // login, which is what ApcosGetlog filters by.
      logEntries.push({ userId: me.id, mac: String(mac_id), opt, time, timenum })
      return ok()
    }),
    ApcosDel: requireLogin(({ id }, { me }) => {
      const index = savedDevices.findIndex((device) => device.id === Number(id) && device.userId === me.id)
      // This has to come before the splice, because splice(-1, 1) would remove the last device in
      // the table. A device of another user gets the same refusal as an unknown ID.
      if (index < 0) return refuse('没有找到设备')
      savedDevices.splice(index, 1)
      return ok(null, '删除成功')
    }),
    ApcosAlert_list: requireLogin((_fields, { me }) => {
      // Each saved device with '烟雾' in its name yields one alert with a fixed message, dated 52
      // hours ago. Users without such a device get an empty list.
      const smokeDetectors = savedDevices.filter(({ userId, name }) => userId === me.id && name?.includes('烟雾'))
      return ok(
        smokeDetectors.map(({ product_code, apcos_number }) => ({
          product_code,
          serial_num: apcos_number,
          create_time: formatHoursAgo(52),
          reportMessage: '烟雾浓度超标，电量剩12%',
        })),
      )
    }),
  },
  byPath: {
    '/butler/getAccessToken': () => {
      // The running number keeps tokens distinct when several are issued within the same second.
      // The second token, issued at second 1000, is "device-2-1000" and expires at 1060.
      const token = `device-${platformTokens.length + 1}-${nowInSeconds()}`
      platformTokens.push({ token, expiresAt: nowInSeconds() + 60 })
      return ok({ token })
    },
    '/api/device/getDevice'({ token }) {
      // An invalid token leads to an empty device list in a success reply, not to a refusal.
      const visibleDevices = isPlatformTokenValid(token) ? platformDevices : []
      const deviceList = visibleDevices.map(({ isOffline: _isOffline, isOn: _on, ...device }) => device)
      return { ...ok(), resultContent: { deviceList } } as Reply
    },
    '/api/device/sendDeviceCmd'({ token, serial_num, controlParams }) {
      // A command for an unknown serial number also gets a success reply and changes nothing. For
      // a known device, controlParams containing 'FF 00' switch it on, and any other non-empty
      // value switches it off.
      const device = platformDevices.find((platformDevice) => platformDevice.serial_num === serial_num)
      // Like the real platform, silently ignore commands with an expired token.
      if (device && isPlatformTokenValid(token) && controlParams) device.isOn = String(controlParams).includes('FF 00')
      return ok()
    },
  },
}
