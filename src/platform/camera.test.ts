import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/common/feedback'
import { choosePictures, chooseVideo } from './camera'

vi.mock('./native', () => ({ isNative: true, system: 'android' }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
// What the start of the app asks the phone would otherwise be answered after this test has ended.
vi.mock('@capacitor/app', () => ({
  App: { addListener: vi.fn(), getLaunchUrl: async () => undefined, exitApp: vi.fn() },
}))
const { pickImages, getPhoto } = vi.hoisted(() => ({ pickImages: vi.fn(), getPhoto: vi.fn() }))
vi.mock('@capacitor/camera', () => ({
  CameraResultType: {},
  CameraSource: {},
  Camera: { checkPermissions: async () => ({ photos: 'granted' }), pickImages, getPhoto },
}))
beforeEach(() => void vi.mocked(toast).mockClear())

test('of several photos those that can be read are taken, and the user hears of the other', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    if (address === 'gone') throw new TypeError('unreadable')
    return new Response(address)
  })
  pickImages.mockResolvedValue({ photos: ['a', 'gone', 'b'].map((name) => ({ webPath: name })) })
  const files = await choosePictures({ count: 3, source: 'album' })
  expect(await Promise.all(files.map((file) => file.text()))).toEqual(['a', 'b'])
  expect(toast).toHaveBeenCalledExactlyOnceWith('有1张照片读不出来，其他的已经选好')
})

test('who has chosen photos that the phone refuses hears of it, who has given up doesn’t', async () => {
  pickImages.mockRejectedValueOnce(new Error('User cancelled photos app'))
  expect(await choosePictures({ count: 3, source: 'album' })).toEqual([])
  expect(toast).not.toHaveBeenCalled()
  pickImages.mockRejectedValueOnce(new Error('Unable to process bitmap'))
  expect(await choosePictures({ count: 3, source: 'album' })).toEqual([])
  expect(toast).toHaveBeenCalledExactlyOnceWith('有照片读不出来，请重新选择')
})

test('an Android that has closed the app behind its album opens another one until the app is quit', async () => {
  getPhoto.mockReturnValue(new Promise(() => {}))
  void choosePictures({ source: 'album' })
  await vi.waitFor(() => expect(getPhoto).toHaveBeenCalledOnce())
  for (const count of [3, 1]) {
    vi.resetModules()
    void (await import('./camera')).choosePictures({ count, source: 'album' })
    const field = document.querySelector('input[type=file]')
    expect(field).toMatchObject({ multiple: count > 1 })
    field!.remove()
  }
  await (await import('./app')).quitApp()
  vi.resetModules()
  void (await import('./camera')).choosePictures({ source: 'album' })
  await vi.waitFor(() => expect(getPhoto).toHaveBeenCalledTimes(2))
})

test('a file field stands in the page until the choice is made, and none piles up where nobody tells of giving up', async () => {
  const fields = () => document.querySelectorAll<HTMLInputElement>('input[type=file]')
  void chooseVideo({ source: 'album' })
  const chosen = chooseVideo({ source: 'album' })
  expect(fields()).toHaveLength(1)
  const [field] = fields()
  const video = new File(['film'], 'film.mov')
  Object.defineProperty(field, 'files', { value: [video] })
  field!.dispatchEvent(new Event('change'))
  expect(await chosen).toBe(video)
  expect(fields()).toHaveLength(0)
})
