/*
 * Fakes an upload of three pictures whose checks stay pending until the test resolves them, and
 * compares the stored paths and the number of running uploads before and after.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import PictureUploader from './PictureUploader.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the variables of its factory must come from
 * `vi.hoisted`.
 */
const { qnImgUpload, uploads } = vi.hoisted(() => ({ qnImgUpload: vi.fn(), uploads: { running: 0 } }))
vi.mock('@/actions/upload', () => ({
  $Qiniu: { qnImgUpload },
  trackUpload: () => (uploads.running++, () => uploads.running--),
}))

test('adds a new picture only after its check, and counts it as a running upload until then', async () => {
  qnImgUpload.mockImplementation(async ({ onEachUpdate }) =>
    ['a', 'b', 'c'].forEach((name) => onEachUpdate({ url: `img.example.com/${name}.png` })),
  )
  const finishCheck: Record<string, (path?: string) => void> = {}
  const beforeAdd = (path: string) =>
    new Promise<string | undefined>((resolve) => {
      // The fifth character from the end is the name: `a` in `a.png`.
      const name = path.at(-5)!
      finishCheck[name] = resolve
    })
  const uploader = mount(PictureUploader, {
    props: {
      maxCount: 9,
      beforeAdd,
      modelValue: '/old.png',
      'onUpdate:modelValue': (modelValue) => uploader.setProps({ modelValue }),
    },
  })
  await uploader.get('[aria-label=添加图片]').trigger('click')
  await flushPromises()
  expect(uploader.props('modelValue')).toBe('/old.png')
  expect(uploads.running).toBe(3)
  // The checks finish out of order, and `a` resolves to undefined, which keeps it out of the
  // value.
  for (const [name, path] of Object.entries({ b: '/b.png', a: undefined, c: '/c.png' })) {
    finishCheck[name]!(path)
    await flushPromises()
  }
  expect(uploader.props('modelValue')).toBe('/old.png|/b.png|/c.png')
  expect(uploads.running).toBe(0)
})
