import { expect, test, vi } from 'vitest'
import { toast } from '@/common/feedback'
import { choosePictures } from './camera'

vi.mock('./native', () => ({ isNative: true, system: 'android' }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
// What the start of the app asks the phone would otherwise be answered after this test has ended.
vi.mock('@capacitor/app', () => ({ App: { addListener: vi.fn(), getLaunchUrl: async () => undefined } }))
const chosen = ['a', 'gone', 'b'].map((name) => ({ webPath: name }))
vi.mock('@capacitor/camera', () => ({
  CameraResultType: {},
  CameraSource: {},
  Camera: { chooseFromGallery: async () => ({ results: chosen }) },
}))

test('of several photos those that can be read are taken, and the user hears of the other', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    if (address === 'gone') throw new TypeError('unreadable')
    return new Response(address)
  })
  const files = await choosePictures({ count: 3, source: 'album' })
  expect(await Promise.all(files.map((file) => file.text()))).toEqual(['a', 'b'])
  expect(toast).toHaveBeenCalledExactlyOnceWith('有1张照片读不出来，其他的已经选好')
})
