import type { CameraPair, Driver, FarmHouse, FarmInfo } from '../../../src/areas/farm/video/monitoredFarm.ts'
import { ok, refuse, type Area, type Fields, type Reply } from '../../area.ts'
import { sampleFarmId, penNames } from '../../data/farm.ts'
import type { Shop } from '../../data/shops.ts'
import '../../pictures/sampleVideos.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, table } from '../../tables.ts'

/**
 * Kind of monitoring that a merchant uses: only vehicles (`fleet`), or whole farms with barns, vehicles and tagged
 * animals.
 */
const monitoringTypes = { fleet: 2, farms: 3 }

/** Creates a wrapper for handlers that only merchants with certain monitoring types may call. */
const createMonitoringTypeCheck =
  (...allowedTypes: number[]) =>
  <Data, Msg = string>(handler: (params: Fields, shop: Shop) => Reply<Data, Msg>) =>
    requireMerchant<Data, Msg>((params, shop) =>
      // `jiankong_status` is the merchant's monitoring type.
      allowedTypes.includes(Number(shop.jiankong_status)) ? handler(params, shop) : refuse('暂无权限'),
    )
export const requireMonitoredFarms = createMonitoringTypeCheck(monitoringTypes.farms)
const requireCameras = createMonitoringTypeCheck(monitoringTypes.fleet, monitoringTypes.farms)

interface StoredFarm {
  id: number
  /** ID of the merchant who owns the farm. */
  shop: number
  name: string
  type: string
  info: FarmInfo
}

/** Input for a new farm, or for changes to an existing farm. */
interface FarmInput {
  name: string
  /** Code of the species. */
  type: number | string
  /** The farm's manager. */
  fuzeren: string
  fuzeren_phone: string
  /** Feeding method. */
  eat_type: string
}

function createMonitoredFarm(farmId: number, merchantId: number, input: FarmInput): StoredFarm {
  const { name, fuzeren, fuzeren_phone, eat_type } = input
  const type = String(input.type)
  // The details have their own ID, which differs from the farm's.
  const infoId = farmId + 500
  const info = { id: infoId, farm_name: name, fuzeren, fuzeren_phone, eat_type, type, yzc_id: farmId }
  return { id: farmId, shop: merchantId, name, type, info }
}
const farms = table('monitoredFarms', () => [
  createMonitoredFarm(21, sampleFarmId, {
    name: '桑溪吴家牛场',
    type: 2,
    fuzeren: '吴春生',
    fuzeren_phone: '13800000003',
    eat_type: '圈养',
  }),
  createMonitoredFarm(23, 20, {
    name: '石桥孟家牛场',
    type: 2,
    fuzeren: '孟远山',
    fuzeren_phone: '13800000013',
    eat_type: '圈养',
  }),
  createMonitoredFarm(22, sampleFarmId, {
    name: '南坡羊圈',
    type: 3,
    fuzeren: '吴春兰',
    fuzeren_phone: '13900000051',
    eat_type: '放养',
  }),
])
export const getMonitoredFarms = (merchant: Shop) => farms.filter(({ shop }) => shop === merchant.id)

const vehicleType = 1
const barnType = 2

type StoredCameraPair = CameraPair & { id: number; chepai: string; sj_info: Driver | '' }

/** A barn or a vehicle. */
interface StoredHouse {
  id: number
  farm: number
  /** 1 for a vehicle, 2 for a barn. */
  type: number
  name: string
  /** Undefined if the barn or vehicle has never had a camera. */
  cameraPair?: StoredCameraPair
}

/** Creates the record of the two cameras in a barn or vehicle. A missing camera has an empty device code. */
function createCameraPair(houseId: number, deviceCodes: string[], vehicle: CameraPair = {}): StoredCameraPair {
  const [device_code = '', device_codeb = ''] = deviceCodes
  // This record has its own ID, which differs from the ID of the barn or vehicle.
  const cameraPairId = houseId + 900
  const { chepai: numberPlate, sj_info: driver } = vehicle
  return { device_code, device_codeb, id: cameraPairId, chepai: numberPlate ?? '', sj_info: driver ?? '' }
}
const createDriver = (name: string, phone: string) => ({ sj_name: name, sj_phone: phone })

const houses = table('monitoredHouses', (): StoredHouse[] => [
  { id: 1, farm: 21, type: barnType, name: penNames[0], cameraPair: createCameraPair(1, ['QH-NC-0101', 'QH-NC-0102']) },
  { id: 2, farm: 21, type: barnType, name: penNames[1], cameraPair: createCameraPair(2, ['QH-NC-0201']) },
  { id: 3, farm: 21, type: barnType, name: penNames[2], cameraPair: createCameraPair(3, ['', 'QH-NC-0302']) },
  { id: 4, farm: 21, type: barnType, name: '隔离栏' },
  {
    id: 5,
    farm: 21,
    type: vehicleType,
    name: '运牛一号',
    cameraPair: createCameraPair(5, ['QH-CD-0501', 'QH-CD-0502'], {
      chepai: '渝A·6N218',
      sj_info: createDriver('钱宏', '13900000052'),
    }),
  },
  {
    id: 6,
    farm: 21,
    type: vehicleType,
    name: '运牛二号',
    cameraPair: createCameraPair(6, ['QH-CD-0601'], { chepai: '渝A·6N305' }),
  },
  {
    id: 8,
    farm: 23,
    type: vehicleType,
    name: '孟家一号车',
    cameraPair: createCameraPair(8, ['QH-CD-0801', 'QH-CD-0802'], {
      chepai: '渝A·8M016',
      sj_info: createDriver('孟远山', '13800000013'),
    }),
  },
  {
    id: 9,
    farm: 23,
    type: vehicleType,
    name: '孟家二号车',
    cameraPair: createCameraPair(9, ['', 'QH-CD-0902'], {
      chepai: '渝A·8M117',
      sj_info: createDriver('孟小川', '13900000054'),
    }),
  },
  {
    id: 10,
    farm: 23,
    type: vehicleType,
    name: '孟家三号车',
    cameraPair: createCameraPair(10, [], { chepai: '渝A·8M220' }),
  },
  { id: 7, farm: 22, type: barnType, name: '羊圈东棚', cameraPair: createCameraPair(7, ['QH-YQ-0701']) },
])
const drivers = table('fleetDrivers', () => [
  { id: 1, shop: sampleFarmId, ...createDriver('钱宏', '13900000052') },
  { id: 2, shop: sampleFarmId, ...createDriver('杜长贵', '13900000053') },
])

function getBarnsAndVehicles(merchant: Shop) {
  const farmIds = getMonitoredFarms(merchant).map(({ id }) => id)
  return houses.filter(({ farm }) => farmIds.includes(farm))
}
/** Returns the field that contains the device code of the first ("one") or second ("two") camera. */
const getDeviceCodeField = (deviceType: unknown) => (deviceType === 'two' ? 'device_codeb' : 'device_code')
function hasCameraWithCode({ cameraPair }: StoredHouse, deviceCode: unknown) {
  if (!deviceCode) return false
  return cameraPair?.device_code === deviceCode || cameraPair?.device_codeb === deviceCode
}
function hasDriverWithPhone({ cameraPair }: StoredHouse, driverPhone: unknown) {
  const driver = cameraPair?.sj_info
  if (!driver) return false
  return driver.sj_phone === driverPhone
}

/** Converts a barn or vehicle to the app's format, in which `deviceCode` contains the record of the two cameras. */
function toBarnOrVehicleRecord({ id, farm: farmId, name, cameraPair }: StoredHouse): FarmHouse {
  if (!cameraPair) return { id, name, deviceCode: undefined }
  const farmName = farms.find((farm) => farm.id === farmId)?.name ?? ''
  return { id, name, deviceCode: { ...cameraPair, place_name: name, farmName, placeName: name, address: '' } }
}

/** Replies with the URL of a camera's video. All cameras show the same sample video, but their URLs differ. */
function createVideoUrlReply(deviceCode: unknown, shop: Shop, startTime = 'live') {
  if (!deviceCode) return refuse('没有绑定设备')
  const isOwnCamera = getBarnsAndVehicles(shop).some((house) => hasCameraWithCode(house, deviceCode))
  if (!isOwnCamera) return refuse('没有找到这个设备')
  const query = new URLSearchParams({ camera: String(deviceCode), from: startTime })
  return ok({ data: `/film/barn.mp4?${query}` })
}

/** Adds a barn or a vehicle together with its first camera. */
function addBarnOrVehicle(farmId: number, { house_type, houseName, deviceCode, chepai }: Fields) {
  const isNameTaken = houses.some(({ farm, name }) => farm === farmId && name === houseName)
  if (!houseName || isNameTaken) return refuse('请换一个名称')
  const id = nextId()
  const cameraPair = createCameraPair(id, [deviceCode], { chepai })
  houses.push({ id, farm: farmId, type: Number(house_type), name: houseName, cameraPair })
  return ok(null, '添加成功')
}
/** Adds a camera to an existing barn or vehicle. */
function bindCamera(farmId: number, { selfhouseid: cameraPairId, houseName, device_type, deviceCode }: Fields) {
  const house = houses.find(({ farm, name, cameraPair }) => {
    if (farm !== farmId) return false
    // If the barn or vehicle has never had a camera, the request contains no ID. Search by name instead.
    return cameraPairId ? cameraPair?.id === Number(cameraPairId) : name === houseName
  })
  if (!house) return refuse('没有找到这个地方')
  house.cameraPair ??= createCameraPair(house.id, [])
  house.cameraPair[getDeviceCodeField(device_type)] = deviceCode
  return ok(null, '绑定成功')
}

/** API methods for farms, barns and vehicles with cameras, and for their videos. */
export const farmVideoArea: Area = {
  merchant: {
    getFarms: requireMonitoredFarms((_params, shop) =>
      ok({ data: getMonitoredFarms(shop).map(({ id, name, type, info }) => ({ farmId: id, name, type, info })) }),
    ),
    addFarm: requireMonitoredFarms(({ name, type, fuzeren, fuzeren_phone, eat_type }, shop) => {
      if (!name || !fuzeren || !fuzeren_phone || !eat_type || !type) return refuse('请把养殖场的信息填完整')
      if (getMonitoredFarms(shop).some((farm) => farm.name === name)) return refuse('已经有同名的养殖场了')
      farms.push(createMonitoredFarm(nextId(), shop.id, { name, type, fuzeren, fuzeren_phone, eat_type }))
      return ok(null, '添加成功')
    }),
    editFarm: requireMonitoredFarms(({ farmId, name, type, fuzeren, fuzeren_phone, eat_type }, shop) => {
      const farm = getMonitoredFarms(shop).find(({ id }) => id === Number(farmId))
      if (!farm) return refuse('没有找到这个养殖场')
      Object.assign(farm, createMonitoredFarm(farm.id, shop.id, { name, type, fuzeren, fuzeren_phone, eat_type }))
      return ok(null, '修改成功')
    }),

    getHouses: requireMonitoredFarms(({ farmId, house_type }, shop) => {
      const matches = getBarnsAndVehicles(shop)
        .filter(({ farm }) => farm === Number(farmId))
        .filter(({ type }) => !house_type || type === Number(house_type))
      return ok({ data: matches.map(toBarnOrVehicleRecord) })
    }),
    deviceBind: requireMonitoredFarms((params, shop) => {
      const { deviceCode, farmName, house_type, selffarmid } = params
      if (!deviceCode) return refuse('请输入设备编号')
      if (houses.some((house) => hasCameraWithCode(house, deviceCode))) return refuse('这个设备已经绑定过了')
      const farm = getMonitoredFarms(shop).find(({ id, name }) =>
        selffarmid ? id === Number(selffarmid) : name === farmName,
      )
      if (!farm) return refuse('没有找到这个养殖场')
      // The app sends a house type only for a new barn or vehicle.
      return house_type ? addBarnOrVehicle(farm.id, params) : bindCamera(farm.id, params)
    }),
    deviceUnbind: requireMonitoredFarms(({ deviceCode, device_type }, shop) => {
      const codeField = getDeviceCodeField(device_type)
      const house = getBarnsAndVehicles(shop).find(
        ({ cameraPair }) => deviceCode && cameraPair?.[codeField] === deviceCode,
      )
      if (!house) return refuse('这个设备已经解绑了')
      house.cameraPair![codeField] = ''
      return ok(null, '解绑成功')
    }),
    editAnimalPlace: requireMonitoredFarms(({ houseId, houseName, chepai }, shop) => {
      const house = getBarnsAndVehicles(shop).find(({ id }) => id === Number(houseId))
      if (!house?.cameraPair || !houseName) return refuse('没有找到这辆车')
      house.name = houseName
      house.cameraPair.chepai = chepai
      return ok(null, '修改成功')
    }),
    sjlist: requireMonitoredFarms((_params, shop) => {
      const ownDrivers = drivers.filter((driver) => driver.shop === shop.id)
      return ok(
        ownDrivers.map(({ sj_name, sj_phone }) => {
          const vehicle = getBarnsAndVehicles(shop).find((house) => hasDriverWithPhone(house, sj_phone))
          return { sj_name, sj_phone, deviceCode: vehicle && toBarnOrVehicleRecord(vehicle).deviceCode }
        }),
      )
    }),
    sjBangHouse: requireMonitoredFarms(({ merchant_farm_house: cameraPairId, sj_name, sj_phone }, shop) => {
      const ownHouses = getBarnsAndVehicles(shop)
      const newVehicle = ownHouses.find(({ cameraPair }) => cameraPair?.id === Number(cameraPairId))
      if (!sj_name || !sj_phone) return refuse('请输入司机名称和电话')
      if (!newVehicle) return refuse('请选择车队')
      // A driver has only one vehicle, so remove the driver from the previous one.
      const previousVehicles = ownHouses.filter((house) => hasDriverWithPhone(house, sj_phone))
      for (const vehicle of previousVehicles) vehicle.cameraPair!.sj_info = ''
      newVehicle.cameraPair!.sj_info = createDriver(sj_name, sj_phone)
      const isKnownDriver = drivers.some((driver) => driver.shop === shop.id && driver.sj_phone === sj_phone)
      if (!isKnownDriver) drivers.push({ id: nextId(), shop: shop.id, ...createDriver(sj_name, sj_phone) })
      return ok(null, '绑定成功')
    }),

    searchDevice: requireCameras(({ chepai: searchText = '' }, shop) => {
      const vehicles = getBarnsAndVehicles(shop).filter(
        ({ type, cameraPair }) => type === vehicleType && cameraPair?.chepai.includes(searchText),
      )
      return ok(
        vehicles.map((vehicle) => {
          const {
            farmName,
            chepai,
            sj_info: driver,
            device_code,
            device_codeb,
          } = toBarnOrVehicleRecord(vehicle).deviceCode!
          const { sj_name, sj_phone } = driver || {}
          return {
            // In search results, 1 is a barn and 2 is a vehicle.
            type: 2,
            farm_name: farmName,
            place_name: vehicle.name,
            staff_name: sj_name,
            phone: sj_phone,
            car_num: chepai,
            car_numb: '',
            device_code,
            device_codeb,
          }
        }),
      )
    }),
    getLiveStreamingUrl: requireCameras(({ deviceCode }, shop) => createVideoUrlReply(deviceCode, shop)),
    getPlayUrlByRangeTime: requireCameras(({ deviceCode, stTime }, shop) =>
      createVideoUrlReply(deviceCode, shop, stTime),
    ),
    getPlayUrlByTime: requireCameras(({ deviceCode, time }, shop) => createVideoUrlReply(deviceCode, shop, time)),
    getInfoFromDeviceCode: requireCameras(({ device_code }, shop) => {
      const house = getBarnsAndVehicles(shop).find((row) => hasCameraWithCode(row, device_code))
      if (!house) return refuse(device_code ? '没有找到这个设备' : '没有绑定设备')
      // Make up measurements that differ from camera to camera. New barns have high IDs, so only use the remainder.
      const isSecondCamera = house.cameraPair?.device_codeb === device_code
      const cameraNumber = (house.id % 11) + Number(isSecondCamera)
      return ok({
        env_temp: 9.5 + cameraNumber / 2,
        env_humidity: 68 + cameraNumber,
        dian: 14 - cameraNumber,
        biao: 12 - cameraNumber,
      })
    }),
  },
}
