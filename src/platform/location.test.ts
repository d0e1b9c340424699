/*
 * Checks the address and position lookups of `./location` against fake phone plugins and a fake
 * clock. Each test sets how the plugins respond, loads the module afresh with `restartApp`, and
 * moves the clock to get past timeouts and pauses. The queue and the short pause live in that
 * module, so they end with a restart, while the day-long pause is stored and outlasts it. In the
 * results, null and undefined differ: for `reverseGeocode`, null means that lookups are paused.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * `vi.mock` calls are moved above the imports, so the objects that their factories use must be
 * hoisted too. With `isNative` set, `isPhoneMocked` is false, and the code calls the plugins
 * instead of returning its mocked location.
 */
const phone = vi.hoisted(() => ({ isNative: true, system: 'android' }))
vi.mock('./native', () => phone)
const [nativeReverseGeocode, nativeForwardGeocode] = vi.hoisted(() => [vi.fn(), vi.fn()])
vi.mock('@capgo/nativegeocoder', () => ({
  NativeGeocoder: { reverseGeocode: nativeReverseGeocode, forwardGeocode: nativeForwardGeocode },
}))
const getCurrentPosition = vi.hoisted(() => vi.fn())
vi.mock('@capacitor/geolocation', () => ({ Geolocation: { getCurrentPosition } }))

const coordinates = { longitude: 106.55, latitude: 29.56 }
/**
 * There is no `administrativeArea` here, so the city comes straight from `locality`.
 */
const geocoderResult = { addresses: [{ locality: '重庆市', areasOfInterest: [] }] }

/** Loads the module again, as after a restart of the app. */
async function restartApp() {
  // Without this, the import would return the same module again, with its old queue, pause and
  // `hasAddressService`. Local storage stays as it is.
  vi.resetModules()
  return import('./location')
}

/** Starts two lookups. The second one begins while the first one is still running. */
async function startTwoLookups(reverseGeocode: (point: typeof coordinates) => Promise<unknown>) {
  const first = reverseGeocode(coordinates)
  // The lookup loads its plugin with a dynamic import, which the fake clock doesn't control. Once
  // that has settled, the first lookup has reached the phone, and the second one has to queue.
  await vi.dynamicImportSettled()
  const second = reverseGeocode(coordinates)
  await vi.dynamicImportSettled()
  // The array keeps both promises pending. An async function that returned a bare promise would
  // wait for its result.
  return [first, second]
}

beforeEach(() => {
  vi.useFakeTimers()
  phone.system = 'android'
  localStorage.clear()
  nativeReverseGeocode.mockReset().mockResolvedValue(geocoderResult)
  nativeForwardGeocode.mockReset()
  getCurrentPosition.mockReset()
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers()
})

test('looks up only one address at a time on Android', async () => {
  const { reverseGeocode } = await restartApp()
  let [runningLookups, maxRunningLookups] = [0, 0]
  nativeReverseGeocode.mockImplementation(async () => {
    // The counter rises before the comparison, so two overlapping lookups would give a maximum of
    // 2.
    maxRunningLookups = Math.max(maxRunningLookups, ++runningLookups)
    await new Promise((resolve) => setTimeout(resolve, 1000))
    runningLookups--
    return geocoderResult
  })
  const addresses = await startTwoLookups(reverseGeocode)
  // The lookups take one second each and run one after the other, so both are done after exactly
  // 2000 ms.
  await vi.advanceTimersByTimeAsync(2000)
  expect(await Promise.all(addresses)).toMatchObject([{ city: '重庆市' }, { city: '重庆市' }])
  expect(maxRunningLookups).toBe(1)
})

test('skips lookups that nobody needs any more when the phone is ready for them', async () => {
  const { reverseGeocode } = await restartApp()
  let isNeeded = true
  void reverseGeocode(coordinates)
  await vi.dynamicImportSettled()
  const skipped = reverseGeocode(coordinates, { isNeeded: () => isNeeded })
  // The lookup reads this only when its turn comes, so a change after the call still counts.
  isNeeded = false
  expect(await skipped).toBeUndefined()
  expect(nativeReverseGeocode).toHaveBeenCalledOnce()
})

test('stops waiting for an Android phone that finds no address, and looks up none for a day', async () => {
  const { reverseGeocode } = await restartApp()
  await reverseGeocode(coordinates)
  // Clearing the calls leaves out the successful lookup above, so the count at the end covers only
  // the slow one.
  nativeReverseGeocode
    .mockClear()
    .mockImplementation(() => new Promise((_, reject) => setTimeout(() => reject(new Error('timeout')), 60_000)))
  const addresses = await startTwoLookups(reverseGeocode)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await Promise.all(addresses)).toEqual([undefined, undefined])
  // The clock is now at 35 seconds. The pause was stored at 30 seconds, so it ends at 24 hours and
  // 30 seconds. After 23 more hours it still holds, and one hour later it has been over for five
  // seconds.
  await vi.advanceTimersByTimeAsync(25_000)
  const restartedApp = await restartApp()
  expect(await restartedApp.reverseGeocode(coordinates)).toBeNull()
  expect(restartedApp.canLookUpAddresses()).toBe(false)
  await vi.advanceTimersByTimeAsync(23 * 3_600_000)
  expect(await restartedApp.reverseGeocode(coordinates)).toBeNull()
  expect(nativeReverseGeocode).toHaveBeenCalledOnce()
  nativeReverseGeocode.mockResolvedValue(geocoderResult)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(restartedApp.canLookUpAddresses()).toBe(true)
  expect(await restartedApp.reverseGeocode(coordinates)).toMatchObject({ city: '重庆市' })
})

test('notices that an Android phone has no address service', async () => {
  const { reverseGeocode, canLookUpAddresses } = await restartApp()
  expect(canLookUpAddresses()).toBe(true)
  // This failure is immediate, so it starts no pause. `canLookUpAddresses` turns false only
  // because of the error's message.
  nativeReverseGeocode.mockRejectedValue(new Error('Geocoder is not present on this device/emulator.'))
  expect(await reverseGeocode(coordinates)).toBeUndefined()
  expect(canLookUpAddresses()).toBe(false)
})

test('looks up an address that the user asks for, even if lookups are paused', async () => {
  const { reverseGeocode } = await restartApp()
  // Failing after 3 seconds counts as slow, because the limit is 2 seconds, and pauses lookups for
  // ten minutes. Later calls succeed again, as set in `beforeEach`.
  nativeReverseGeocode.mockImplementationOnce(
    () => new Promise((_, reject) => setTimeout(() => reject(new Error('timeout')), 3000)),
  )
  const automatic = reverseGeocode(coordinates)
  await vi.dynamicImportSettled()
  // The pause begins while these lookups wait for the first one.
  const skipped = reverseGeocode(coordinates)
  // The second lookup must get past the first pause check and into the queue before the pause
  // begins, so that the check at its turn is what skips it.
  await vi.dynamicImportSettled()
  const requested = reverseGeocode(coordinates, { ignorePause: true })
  await vi.advanceTimersByTimeAsync(3000)
  // Only the first lookup has failed. The result of a skipped lookup is null.
  expect(await automatic).toBeUndefined()
  expect(await skipped).toBeNull()
  expect(await requested).toMatchObject({ city: '重庆市' })
  // The successful requested lookup hasn't ended the pause.
  expect(await reverseGeocode(coordinates)).toBeNull()
  expect(await reverseGeocode(coordinates, { ignorePause: true })).toMatchObject({ city: '重庆市' })
})

test('looks up a corrected address right after a misspelt one, even if the phone is slow', async () => {
  const { forwardGeocode, reverseGeocode } = await restartApp()
  // Both errors arrive after 3 seconds, which is slow enough for a pause, so only the message
  // decides whether one begins.
  const replyLater = (error: string) => () =>
    new Promise((_, reject) => setTimeout(() => reject(new Error(error)), 3000))
  nativeForwardGeocode.mockImplementationOnce(replyLater('Cannot find a location.'))
  const misspelt = forwardGeocode('石乔镇')
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await misspelt).toBeUndefined()
  nativeForwardGeocode.mockResolvedValueOnce({ addresses: [{ ...coordinates, ...geocoderResult.addresses[0] }] })
  expect(await forwardGeocode('石桥镇')).toMatchObject({ ...coordinates, address: { city: '重庆市' } })

  // After other slow failures, the app doesn't look up anything for a while.
  nativeForwardGeocode.mockImplementationOnce(replyLater('Geocoder:getFromLocationName Error: grpc failed'))
  const failed = forwardGeocode('石桥镇')
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await failed).toBeNull()
  expect(await forwardGeocode('石桥镇')).toBeNull()
  // Both directions share one pause, so a failed search for a typed address also stops lookups by
  // coordinates.
  expect(await reverseGeocode(coordinates)).toBeNull()
})

test('finds no place if an iPhone doesn’t know an address', async () => {
  phone.system = 'ios'
  const { forwardGeocode } = await restartApp()
  // The null list is treated as an empty one. The result is therefore undefined, for an unknown
  // address, and not null, for a failed lookup.
  nativeForwardGeocode.mockResolvedValueOnce({ addresses: null })
  expect(await forwardGeocode('石乔镇')).toBeUndefined()
})

// After the title come the phone's three fields, then the expected city and district. In the
// second row, 渝中区 doesn't start with 重庆, so it becomes the district, and the city is 重庆 plus 市.
test.each([
  ['an iPhone leaves the city empty', '重庆市', '', '渝中区', '重庆市', '渝中区'],
  ['an Android phone returns the district as the city', '重庆', '渝中区', '', '重庆市', '渝中区'],
  ['a phone returns city and district', '重庆市', '重庆市', '渝中区', '重庆市', '渝中区'],
  ['the city belongs to a province', '四川省', '成都市', '青羊区', '成都市', '青羊区'],
])('finds the city for city vouchers if %s', async (_, administrativeArea, locality, subLocality, city, district) => {
  const { reverseGeocode } = await restartApp()
  nativeReverseGeocode.mockResolvedValue({
    addresses: [{ administrativeArea, locality, subLocality, areasOfInterest: [] }],
  })
  expect(await reverseGeocode(coordinates)).toMatchObject({ city, district })
})

// The last column is the expected number of position requests. Only a timeout on Android leads to
// a second one.
test.each([
  [
    'uses the previous location if an Android phone doesn’t find its location in time',
    'android',
    'OS-PLUG-GLOC-0010',
    2,
  ],
  ['doesn’t ask again if the user has denied access to the location', 'android', 'OS-PLUG-GLOC-0003', 1],
  ['doesn’t ask an iPhone again, because it has had more time already', 'ios', 'OS-PLUG-GLOC-0010', 1],
])('%s', async (_, system, code, expectedCalls) => {
  phone.system = system
  const { getCoordinates } = await restartApp()
  // A second request would succeed, so an undefined result also shows that none was made.
  getCurrentPosition.mockRejectedValueOnce({ code }).mockResolvedValueOnce({ coords: coordinates })
  expect(await getCoordinates()).toEqual(expectedCalls === 2 ? coordinates : undefined)
  expect(getCurrentPosition).toHaveBeenCalledTimes(expectedCalls)
})
