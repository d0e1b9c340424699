/*
 * Checks how choosing photos and videos on a simulated Android phone deals with unreadable files,
 * cancelled choices and a choice that never finished. Each album test sets the results of the
 * hoisted `pickImages` or `getPhoto` mock, then checks the returned files, the toast or the file
 * input in the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/common/feedback'
import { choosePictures, chooseVideo } from './camera'

vi.mock('./native', () => ({ isNative: true, system: 'android' }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
// Without this mock, requests to the phone from the app's start would only finish after the test.
vi.mock('@capacitor/app', () => ({
  App: { addListener: vi.fn(), getLaunchUrl: async () => undefined, exitApp: vi.fn() },
}))
/**
 * Vitest moves `vi.mock` above the imports, so the functions that its factory uses are hoisted as
 * well.
 */
const { pickImages, getPhoto } = vi.hoisted(() => ({ pickImages: vi.fn(), getPhoto: vi.fn() }))
vi.mock('@capacitor/camera', () => ({
  CameraResultType: {},
  CameraSource: {},
  Camera: { checkPermissions: async () => ({ photos: 'granted' }), pickImages, getPhoto },
}))
// Only `toast` is cleared. Calls of `getPhoto` add up across the tests, so an earlier test that
// calls it would break the counts below.
beforeEach(() => void vi.mocked(toast).mockClear())

test('returns the readable photos and tells the user that one is missing', async () => {
  // Each file contains its own path, so the texts show which photos were kept and in which order.
  vi.stubGlobal('fetch', async (url: string) => {
    if (url === 'gone') throw new TypeError('unreadable')
    return new Response(url)
  })
  pickImages.mockResolvedValue({ photos: ['a', 'gone', 'b'].map((name) => ({ webPath: name })) })
  const files = await choosePictures({ count: 3, source: 'album' })
  expect(await Promise.all(files.map((file) => file.text()))).toEqual(['a', 'b'])
  expect(toast).toHaveBeenCalledExactlyOnceWith('有1张照片无法读取，其他照片已选好')
})

test('shows a message if the phone can’t read a photo, but not if the user cancels', async () => {
  pickImages.mockRejectedValueOnce(new Error('User cancelled photos app'))
  expect(await choosePictures({ count: 3, source: 'album' })).toEqual([])
  expect(toast).not.toHaveBeenCalled()
  pickImages.mockRejectedValueOnce(new Error('Unable to process bitmap'))
  expect(await choosePictures({ count: 3, source: 'album' })).toEqual([])
  expect(toast).toHaveBeenCalledExactlyOnceWith('部分照片无法读取，请重新选择')
})

test('uses the browser’s file chooser after Android has closed the app during a choice, until the app is quit', async () => {
  // This promise never settles, like a choice during which Android closes the app.
  getPhoto.mockReturnValue(new Promise(() => {}))
  void choosePictures({ source: 'album' })
  await vi.waitFor(() => expect(getPhoto).toHaveBeenCalledOnce())
  for (const count of [3, 1]) {
    // Resetting the modules imitates a restart: variables are lost, but stored values stay.
    vi.resetModules()
    void (await import('./camera')).choosePictures({ count, source: 'album' })
    const fileInput = document.querySelector('input[type=file]')
    expect(fileInput).toMatchObject({ multiple: count > 1 })
    // Otherwise, the next `querySelector` could find this input instead of the new one.
    fileInput!.remove()
  }
  // `quitApp` removes the stored `choosing` mark, so the next choice calls `getPhoto` a second
  // time.
  await (await import('./app')).quitApp()
  vi.resetModules()
  void (await import('./camera')).choosePictures({ source: 'album' })
  await vi.waitFor(() => expect(getPhoto).toHaveBeenCalledTimes(2))
})

test('keeps a single file input in the page until the user has chosen a file, even if the browser doesn’t report that the user cancels', async () => {
  const getFileInputs = () => document.querySelectorAll<HTMLInputElement>('input[type=file]')
  // Nobody answers this first choice, so its input must be gone once the second one starts.
  void chooseVideo({ source: 'album' })
  const chosen = chooseVideo({ source: 'album' })
  expect(getFileInputs()).toHaveLength(1)
  const [fileInput] = getFileInputs()
  const video = new File(['film'], 'film.mov')
  // Scripts can't assign a plain array to `files`, so the test redefines the property.
  Object.defineProperty(fileInput, 'files', { value: [video] })
  fileInput!.dispatchEvent(new Event('change'))
  expect(await chosen).toBe(video)
  expect(getFileInputs()).toHaveLength(0)
})
