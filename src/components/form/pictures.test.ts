/*
 * Uploads three pictures at once and answers the `beforeAdd` question for each separately, to
 * check what enters the value and how long the uploads count as running.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import PictureUploader from './PictureUploader.vue'

const { qnImgUpload, uploads } = vi.hoisted(() => ({ qnImgUpload: vi.fn(), uploads: { running: 0 } }))
vi.mock('@/actions/upload', () => ({
  $Qiniu: { qnImgUpload },
  // Counts an upload as running, and returns the function that ends it.
  trackUpload: () => (uploads.running++, () => uploads.running--),
}))

test('a new picture counts once it has been admitted, and until then no form is sent', async () => {
  qnImgUpload.mockImplementation(async ({ onEachUpdate }) =>
    ['a', 'b', 'c'].forEach((name) => onEachUpdate({ url: `img.example.com/${name}.png` })),
  )
  const answers: Record<string, (path?: string) => void> = {}
  // Keeps the function that answers for a picture under its letter, the fifth character from the
  // end of `/b.png`.
  const admit = (path: string) => new Promise<string | undefined>((done) => (answers[path.at(-5)!] = done))
  const slots = mount(PictureUploader, {
    props: {
      maxCount: 9,
      beforeAdd: admit,
      modelValue: '/old.png',
      'onUpdate:modelValue': (now) => slots.setProps({ modelValue: now }),
    },
  })
  await slots.get('[aria-label=添加图片]').trigger('click')
  await flushPromises()
  expect(slots.props('modelValue')).toBe('/old.png')
  expect(uploads.running).toBe(3)
  // Answering `undefined` rejects picture a, which must also end its upload.
  for (const [name, path] of Object.entries({ b: '/b.png', a: undefined, c: '/c.png' })) {
    answers[name]!(path)
    await flushPromises()
  }
  expect(slots.props('modelValue')).toBe('/old.png|/b.png|/c.png')
  expect(uploads.running).toBe(0)
})
