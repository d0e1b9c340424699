import type { CameraPair, Driver, FarmHouse, FarmInfo } from '../../../src/areas/farm/video/farms.ts'
import { ok, refuse, type Area, type Fields, type Reply } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, table } from '../../tables.ts'
import '../../pictures/films.ts'
import { farmId as cattleFarm, pens } from '../../data/farm.ts'
import type { Shop } from '../../data/shops.ts'

/** What a shop may do with cameras: watch its vehicles, or keep farms with barns and ear tags. */
const [fleetOnly, wholeFarms] = [2, 3]
const withCameras =
  (...allowed: number[]) =>
  <Answer, Words = string>(answer: (fields: Fields, shop: Shop) => Reply<Answer, Words>) =>
    requireMerchant<Answer, Words>((fields, shop) =>
      allowed.includes(Number(shop.jiankong_status)) ? answer(fields, shop) : refuse('暂无权限'),
    )
export const byFarmer = withCameras(wholeFarms)
const byWatcher = withCameras(fleetOnly, wholeFarms)

interface Farm {
  id: number
  shop: number
  name: string
  type: string
  info: FarmInfo
}
const farm = (id: number, shop: number, name: string, type: number, manager: string[], eat_type: string): Farm => {
  const [fuzeren, fuzeren_phone] = manager
  const info = { id: id + 500, farm_name: name, fuzeren, fuzeren_phone, eat_type, type: String(type), yzc_id: id }
  return { id, shop, name, type: info.type, info }
}
const farms = table('monitoredFarms', () => [
  farm(21, cattleFarm, '桑溪吴家牛场', 2, ['吴春生', '13800000003'], '圈养'),
  farm(23, 20, '石桥孟家牛场', 2, ['孟远山', '13800000013'], '圈养'),
  farm(22, cattleFarm, '南坡羊圈', 3, ['吴春兰', '13900000051'], '放养'),
])
export const farmsOf = ({ id }: Shop) => farms.filter(({ shop }) => shop === id)

const [vehicle, barn] = [1, 2]
interface House {
  id: number
  farm: number
  kind: number
  name: string
  /** Nothing was ever bound to some barns. */
  pair?: CameraPair & { id: number; chepai: string; sj_info: Driver | '' }
}
const house = (
  id: number,
  farm: number,
  kind: number,
  name: string,
  codes?: string[],
  more: CameraPair = {},
): House => ({
  id,
  farm,
  kind,
  name,
  ...(codes && {
    pair: {
      device_code: codes[0] ?? '',
      device_codeb: codes[1] ?? '',
      ...more,
      id: id + 900,
      chepai: more.chepai ?? '',
      sj_info: more.sj_info ?? '',
    },
  }),
})
const driver = (sj_name: string, sj_phone: string) => ({ sj_name, sj_phone })
const houses = table('monitoredHouses', () => [
  house(1, 21, barn, pens[0], ['QH-NC-0101', 'QH-NC-0102']),
  house(2, 21, barn, pens[1], ['QH-NC-0201']),
  house(3, 21, barn, pens[2], ['', 'QH-NC-0302']),
  house(4, 21, barn, '隔离栏'),
  house(5, 21, vehicle, '运牛一号', ['QH-CD-0501', 'QH-CD-0502'], {
    chepai: '渝A·6N218',
    sj_info: driver('钱宏', '13900000052'),
  }),
  house(6, 21, vehicle, '运牛二号', ['QH-CD-0601'], { chepai: '渝A·6N305' }),
  house(8, 23, vehicle, '孟家一号车', ['QH-CD-0801', 'QH-CD-0802'], {
    chepai: '渝A·8M016',
    sj_info: driver('孟远山', '13800000013'),
  }),
  house(9, 23, vehicle, '孟家二号车', ['', 'QH-CD-0902'], {
    chepai: '渝A·8M117',
    sj_info: driver('孟小川', '13900000054'),
  }),
  house(10, 23, vehicle, '孟家三号车', [], { chepai: '渝A·8M220' }),
  house(7, 22, barn, '羊圈东棚', ['QH-YQ-0701']),
])
const drivers = table('fleetDrivers', () => [
  { id: 1, shop: cattleFarm, ...driver('钱宏', '13900000052') },
  { id: 2, shop: cattleFarm, ...driver('杜长贵', '13900000053') },
])

const housesOf = (shop: Shop) => {
  const own = new Set(farmsOf(shop).map(({ id }) => id))
  return houses.filter(({ farm }) => own.has(farm))
}
const slotOf = (type: unknown) => (type === 'two' ? 'device_codeb' : 'device_code')
const hasCamera = ({ pair }: House, code: unknown) =>
  !!code && [pair?.device_code, pair?.device_codeb].includes(code as string)

function rowOf({ id, farm, name, pair }: House): FarmHouse {
  const farmName = farms.find((one) => one.id === farm)?.name ?? ''
  return { id, name, deviceCode: pair && { ...pair, place_name: name, farmName, placeName: name, address: '' } }
}

/** All cameras show the same, a few seconds apart. */
const stream = (code: unknown, shop: Shop, from = 'live') =>
  housesOf(shop).some((one) => hasCamera(one, code))
    ? ok({ data: `/film/barn.mp4?${new URLSearchParams({ camera: String(code), from })}` })
    : refuse(code ? '没有找到这个设备' : '没有绑定设备')

/** Farms, barns and vehicles under cameras. */
export const farmVideoArea: Area = {
  merchant: {
    getFarms: byFarmer((_fields, shop) =>
      ok({ data: farmsOf(shop).map(({ id, name, type, info }) => ({ farmId: id, name, type, info })) }),
    ),
    addFarm: byFarmer(({ name, type, fuzeren, fuzeren_phone, eat_type }, shop) => {
      if (!name || !fuzeren || !fuzeren_phone || !eat_type || !type) return refuse('请把养殖场的信息填完整')
      if (farmsOf(shop).some((one) => one.name === name)) return refuse('已经有同名的养殖场了')
      farms.push(farm(nextId(farms), shop.id, name, type, [fuzeren, fuzeren_phone], eat_type))
      return ok(null, '添加成功')
    }),
    editFarm: byFarmer(({ farmId, name, type, fuzeren, fuzeren_phone, eat_type }, shop) => {
      const found = farmsOf(shop).find(({ id }) => id === Number(farmId))
      if (!found) return refuse('没有找到这个养殖场')
      Object.assign(found, farm(found.id, shop.id, name, type, [fuzeren, fuzeren_phone], eat_type))
      return ok(null, '修改成功')
    }),

    getHouses: byFarmer(({ farmId, house_type }, shop) => {
      const fits = ({ farm, kind }: House) => farm === Number(farmId) && (!house_type || kind === Number(house_type))
      return ok({ data: housesOf(shop).filter(fits).map(rowOf) })
    }),
    /** A new place comes with its first camera; to one that is there a camera is added. */
    deviceBind: byFarmer((fields, shop) => {
      const { deviceCode, farmName, houseName, chepai, house_type, selffarmid, selfhouseid, device_type } = fields
      if (!deviceCode) return refuse('请输入设备编号')
      if (houses.some((one) => hasCamera(one, deviceCode))) return refuse('这个设备已经绑定过了')
      const own = farmsOf(shop).find(({ id, name }) => (selffarmid ? id === Number(selffarmid) : name === farmName))
      if (!own) return refuse('没有找到这个养殖场')
      const there = houses.filter(({ farm }) => farm === own.id)
      if (house_type) {
        if (!houseName || there.some(({ name }) => name === houseName)) return refuse('请换一个名称')
        houses.push(house(nextId(houses), own.id, Number(house_type), houseName, [deviceCode], { chepai }))
        return ok(null, '添加成功')
      }
      const found = there.find(({ pair, name }) =>
        selfhouseid ? pair?.id === Number(selfhouseid) : name === houseName,
      )
      if (!found) return refuse('没有找到这个地方')
      found.pair ??= house(found.id, found.farm, found.kind, found.name, []).pair!
      found.pair[slotOf(device_type)] = deviceCode
      return ok(null, '绑定成功')
    }),
    deviceUnbind: byFarmer(({ deviceCode, device_type }, shop) => {
      const slot = slotOf(device_type)
      const found = housesOf(shop).find(({ pair }) => deviceCode && pair?.[slot] === deviceCode)
      if (!found) return refuse('这个设备已经解绑了')
      found.pair![slot] = ''
      return ok(null, '解绑成功')
    }),
    editAnimalPlace: byFarmer(({ houseId, houseName, chepai }, shop) => {
      const found = housesOf(shop).find(({ id }) => id === Number(houseId))
      if (!found?.pair || !houseName) return refuse('没有找到这辆车')
      found.name = houseName
      found.pair.chepai = chepai
      return ok(null, '修改成功')
    }),
    sjlist: byFarmer((_fields, shop) =>
      ok(
        drivers
          .filter((one) => one.shop === shop.id)
          .map(({ sj_name, sj_phone }) => {
            const given = housesOf(shop).find(({ pair }) => pair?.sj_info && pair.sj_info.sj_phone === sj_phone)
            return { sj_name, sj_phone, deviceCode: given && rowOf(given).deviceCode }
          }),
      ),
    ),
    /** A vehicle has one driver, and a driver one vehicle. */
    sjBangHouse: byFarmer(({ merchant_farm_house, sj_name, sj_phone }, shop) => {
      const given = housesOf(shop).find(({ pair }) => pair?.id === Number(merchant_farm_house))
      if (!sj_name || !sj_phone) return refuse('请输入司机名称和电话')
      if (!given) return refuse('请选择车队')
      for (const { pair } of housesOf(shop)) if (pair?.sj_info && pair.sj_info.sj_phone === sj_phone) pair.sj_info = ''
      given.pair!.sj_info = driver(sj_name, sj_phone)
      const known = drivers.some((one) => one.shop === shop.id && one.sj_phone === sj_phone)
      if (!known) drivers.push({ id: nextId(drivers), shop: shop.id, ...driver(sj_name, sj_phone) })
      return ok(null, '绑定成功')
    }),

    searchDevice: byWatcher(({ chepai = '' }, shop) =>
      ok(
        housesOf(shop)
          .filter(({ kind, pair }) => kind === vehicle && pair?.chepai.includes(chepai))
          .map((found) => {
            const { farmName, chepai, sj_info, device_code, device_codeb } = rowOf(found).deviceCode!
            const { sj_name, sj_phone } = sj_info || {}
            return {
              type: 2,
              farm_name: farmName,
              place_name: found.name,
              staff_name: sj_name,
              phone: sj_phone,
              car_num: chepai,
              car_numb: '',
              device_code,
              device_codeb,
            }
          }),
      ),
    ),
    getLiveStreamingUrl: byWatcher(({ deviceCode }, shop) => stream(deviceCode, shop)),
    getPlayUrlByRangeTime: byWatcher(({ deviceCode, stTime }, shop) => stream(deviceCode, shop, stTime)),
    getPlayUrlByTime: byWatcher(({ deviceCode, time }, shop) => stream(deviceCode, shop, time)),
    getInfoFromDeviceCode: byWatcher(({ device_code }, shop) => {
      const found = housesOf(shop).find((one) => hasCamera(one, device_code))
      if (!found) return refuse(device_code ? '没有找到这个设备' : '没有绑定设备')
      const spare = found.id + Number(hasCamera(found, device_code) && found.pair?.device_codeb === device_code)
      return ok({ env_temp: 9.5 + spare / 2, env_humidity: 68 + spare, dian: 14 - spare, biao: 12 - spare })
    }),
  },
}
