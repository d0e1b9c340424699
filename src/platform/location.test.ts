import { beforeEach, expect, test, vi } from 'vitest'

const phone = vi.hoisted(() => ({ isNative: true, system: 'android' }))
vi.mock('./native', () => phone)
const nativeReverseGeocode = vi.hoisted(() => vi.fn())
vi.mock('@capgo/nativegeocoder', () => ({ NativeGeocoder: { reverseGeocode: nativeReverseGeocode } }))
const getCurrentPosition = vi.hoisted(() => vi.fn())
vi.mock('@capacitor/geolocation', () => ({ Geolocation: { getCurrentPosition } }))

const here = { longitude: 106.55, latitude: 29.56 }
const found = { addresses: [{ locality: '重庆市', areasOfInterest: [] }] }

/** The app, started anew. */
async function start() {
  vi.resetModules()
  return import('./location')
}

/** Two ask for an address, the second while the first still waits. */
async function twice(ask: (point: typeof here) => Promise<unknown>) {
  const first = ask(here)
  await vi.dynamicImportSettled()
  const second = ask(here)
  await vi.dynamicImportSettled()
  return [first, second]
}

beforeEach(() => {
  vi.useFakeTimers()
  phone.system = 'android'
  localStorage.clear()
  nativeReverseGeocode.mockReset().mockResolvedValue(found)
  getCurrentPosition.mockReset()
  return () => vi.useRealTimers()
})

test('Android looks for one address after the other', async () => {
  const { reverseGeocode } = await start()
  let [running, most] = [0, 0]
  nativeReverseGeocode.mockImplementation(async () => {
    most = Math.max(most, ++running)
    await new Promise((resolve) => setTimeout(resolve, 1000))
    running--
    return found
  })
  const asked = await twice(reverseGeocode)
  await vi.advanceTimersByTimeAsync(2000)
  expect(await Promise.all(asked)).toMatchObject([{ city: '重庆市' }, { city: '重庆市' }])
  expect(most).toBe(1)
})

test('nobody waits for an Android that finds no address, and from then on it isn’t asked for a day', async () => {
  const { reverseGeocode } = await start()
  await reverseGeocode(here)
  nativeReverseGeocode
    .mockClear()
    .mockImplementation(() => new Promise((_, reject) => setTimeout(() => reject(new Error('timeout')), 60_000)))
  const asked = await twice(reverseGeocode)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await Promise.all(asked)).toEqual([undefined, undefined])
  await vi.advanceTimersByTimeAsync(25_000)
  const again = await start()
  expect(await again.reverseGeocode(here)).toBeUndefined()
  await vi.advanceTimersByTimeAsync(23 * 3_600_000)
  expect(await again.reverseGeocode(here)).toBeUndefined()
  expect(nativeReverseGeocode).toHaveBeenCalledOnce()
  nativeReverseGeocode.mockResolvedValue(found)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(await again.reverseGeocode(here)).toMatchObject({ city: '重庆市' })
})

test('looks up an address that the user asks for, even if lookups are paused', async () => {
  const { reverseGeocode } = await start()
  nativeReverseGeocode.mockImplementationOnce(
    () => new Promise((_, reject) => setTimeout(() => reject(new Error('timeout')), 3000)),
  )
  const automatic = reverseGeocode(here)
  await vi.dynamicImportSettled()
  // The pause begins while this lookup waits for the first one.
  const requested = reverseGeocode(here, { ignorePause: true })
  await vi.advanceTimersByTimeAsync(3000)
  expect(await automatic).toBeUndefined()
  expect(await requested).toMatchObject({ city: '重庆市' })
  expect(await reverseGeocode(here)).toBeUndefined()
  expect(await reverseGeocode(here, { ignorePause: true })).toMatchObject({ city: '重庆市' })
})

test.each([
  ['an iPhone that leaves the city empty', '重庆市', '', '渝中区', '重庆市', '渝中区'],
  ['an Android that names the district in its place', '重庆', '渝中区', '', '重庆市', '渝中区'],
  ['one that names the city', '重庆市', '重庆市', '渝中区', '重庆市', '渝中区'],
  ['any phone elsewhere', '四川省', '成都市', '青羊区', '成都市', '青羊区'],
])(
  'the city’s vouchers find their city on %s',
  async (_, administrativeArea, locality, subLocality, city, district) => {
    const { reverseGeocode } = await start()
    nativeReverseGeocode.mockResolvedValue({
      addresses: [{ administrativeArea, locality, subLocality, areasOfInterest: [] }],
    })
    expect(await reverseGeocode(here)).toMatchObject({ city, district })
  },
)

test.each([
  ['an Android that finds nothing in time tells where it was before', 'android', 'OS-PLUG-GLOC-0010', 2],
  ['one that isn’t allowed to tell is asked once', 'android', 'OS-PLUG-GLOC-0003', 1],
  ['an iPhone, which has taken longer, is asked once', 'ios', 'OS-PLUG-GLOC-0010', 1],
])('%s', async (_, system, code, times) => {
  phone.system = system
  const { getCoordinates } = await start()
  getCurrentPosition.mockRejectedValueOnce({ code }).mockResolvedValueOnce({ coords: here })
  expect(await getCoordinates()).toEqual(times === 2 ? here : undefined)
  expect(getCurrentPosition).toHaveBeenCalledTimes(times)
})
