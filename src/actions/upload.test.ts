import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { RepeatDeclinedError, AbortedError, type Reply } from '@/api'
import { settings } from '@/common/settings'
import PictureUploader from '@/components/form/PictureUploader.vue'
import { isCoolingDown } from '@/components/form/tapCooldown'
import { stack } from '@/runtime/stack'
import { splitImages } from './images'
import { openOrRefetchPage } from './openOrRefetchPage'
import { submit } from './submit'
import { $Qiniu, trackUpload } from './upload'

const { choosePictures, chooseVideo, lengthOf, toast, toastDone, confirm } = vi.hoisted(() => ({
  choosePictures: vi.fn(),
  chooseVideo: vi.fn(),
  lengthOf: vi.fn(),
  toast: vi.fn(),
  toastDone: vi.fn(),
  confirm: vi.fn(async () => true),
}))
vi.mock('@/platform/camera', async (actual) => ({
  ...(await actual<object>()),
  choosePictures,
  chooseVideo,
  getVideoDuration: lengthOf,
}))
vi.mock('./openOrRefetchPage', () => ({ openOrRefetchPage: vi.fn() }))
vi.mock('@/common/feedback', () => ({
  toast,
  toastSuccess: toastDone,
  showConfirm: confirm,
  getToastCloser: () => () => {},
  $Loading: vi.fn(),
}))

const photo = (text: string) => new File([text], `${text}.png`, { type: 'image/png' })

/** An object store that keeps what it got, and fails on request. */
const stored: string[] = []
/** How many uploads fail from now on. */
let broken = 0
class Store {
  upload: { onprogress?: (event: { loaded: number }) => void } = {}
  status = 200
  responseText = ''
  onload = () => {}
  onerror = () => {}
  open() {}
  abort() {}
  async send(form: FormData) {
    const file = form.get('file') as File
    const text = await file.text()
    this.upload.onprogress?.({ loaded: file.size })
    if (broken && broken--) return this.onerror()
    stored.push(text)
    this.responseText = JSON.stringify({ key: form.get('key') })
    this.onload()
  }
}

beforeEach(() => {
  vi.stubGlobal('XMLHttpRequest', Store)
  vi.stubGlobal('fetch', async () => Response.json({ code: 1, msg: '', data: { token: 'may' } }))
  broken = 0
  isCoolingDown.value = false
  stored.length = 0
  vi.clearAllMocks()
})
afterEach(() => void vi.unstubAllGlobals())

describe('uploading', () => {
  test('addresses come in the order chosen, without scheme', async () => {
    choosePictures.mockResolvedValue([photo('one'), photo('three'), photo('too many')])
    const progress = vi.fn()
    const each = vi.fn()
    const addresses = await $Qiniu.qnImgUpload({ count: 2, type: 2, onProgressUpdate: progress, onEachUpdate: each })
    expect(choosePictures).toHaveBeenCalledWith({ count: 2, source: 'album' })
    expect(stored).toEqual(['one', 'three'])
    expect(each.mock.calls).toEqual(addresses.map((url) => [{ url }]))
    expect(addresses[0]).toMatch(new RegExp(`^${settings.imageHost}/app/\\w{32}\\.png$`))
    expect(progress.mock.calls.map(([{ sent, total }]) => `${sent}/${total}`)).toEqual([
      '0/8',
      '3/8',
      '3/8',
      '8/8',
      '8/8',
    ])
  })

  test('nothing chosen is silent, nothing stored is said; both reject', async () => {
    choosePictures.mockResolvedValue([])
    await expect($Qiniu.qnImgUpload()).rejects.toBeInstanceOf(AbortedError)
    expect(toast).not.toHaveBeenCalled()
    broken = 1
    await expect($Qiniu.qnFileUpload({ files: [photo('voice')] })).rejects.toBeInstanceOf(AbortedError)
    expect(toast).toHaveBeenCalledOnce()
  })

  test('one photo that got lost keeps back no others', async () => {
    broken = 1
    expect(await $Qiniu.qnFileUpload({ files: [photo('a'), photo('b'), photo('c')] })).toHaveLength(2)
    expect(stored).toEqual(['b', 'c'])
    expect(toast).toHaveBeenCalledExactlyOnceWith('有1个没有上传成功，请再试一次')
  })

  test('a film may take long as long as it moves; one that stands still for a minute is lost', async () => {
    vi.useFakeTimers()
    const send = vi.spyOn(Store.prototype, 'send').mockImplementation(async function (this: Store) {
      for (const loaded of [1, 2, 3]) setTimeout(() => this.upload.onprogress?.({ loaded }), loaded * 50_000)
    })
    const film = $Qiniu.qnFileUpload({ files: [photo('film')] }).catch(() => 'lost')
    await vi.advanceTimersByTimeAsync(209_000)
    expect(toast).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(2000)
    expect(await film).toBe('lost')
    vi.useRealTimers()
    send.mockRestore()
  })
})

test('slots take as many pictures as there is room for, replace one in its place and remove it', async () => {
  const slots = mount(PictureUploader, {
    props: {
      modelValue: '/a.png|/b.png',
      maxCount: 4,
      'onUpdate:modelValue': (kept) => slots.setProps({ modelValue: kept }),
    },
  })
  const kept = () => splitImages(String(slots.props('modelValue'))).map((path) => path.replace(/^\/app.*/, 'new'))
  const tap = async (label: string) => {
    await slots.get(`[aria-label^=${label}]`).trigger('click')
    await flushPromises()
  }
  choosePictures.mockResolvedValue([photo('c'), photo('d')])
  await tap('更换')
  expect(choosePictures.mock.lastCall![0].count).toBe(1)
  expect(kept()).toEqual(['new', '/b.png'])
  await tap('添加图片')
  expect(choosePictures.mock.lastCall![0].count).toBe(2)
  expect(kept()).toEqual(['new', '/b.png', 'new', 'new'])
  expect(slots.find('[aria-label=添加图片]').exists()).toBe(false)
  await tap('删除')
  expect(kept()).toEqual(['/b.png', 'new', 'new'])
})

test('a picture is replaced where it stands when the new one is there, not where it stood', async () => {
  const slots = mount(PictureUploader, {
    props: {
      modelValue: ['/a.png', '/b.png', '/c.png'],
      maxCount: 4,
      'onUpdate:modelValue': (kept) => slots.setProps({ modelValue: kept }),
    },
  })
  let choose!: (files: File[]) => void
  choosePictures.mockReturnValue(new Promise((done) => (choose = done)))
  await slots.findAll('[aria-label^=更换]')[1]!.trigger('click')
  await slots.findAll('[aria-label^=删除]')[0]!.trigger('click')
  choose([photo('b2')])
  await vi.waitFor(() => expect(slots.props('modelValue')).toEqual([expect.stringMatching(/^\/app/), '/c.png']))
})

test('a picture that goes along in the request is text; a video that is too long is refused', async () => {
  const slots = mount(PictureUploader, {
    props: {
      modelValue: '/a.png',
      asDataUrl: true,
      'onUpdate:modelValue': (kept) => slots.setProps({ modelValue: kept }),
    },
  })
  choosePictures.mockResolvedValue([photo('face')])
  await slots.get('[aria-label^=更换]').trigger('click')
  await vi.waitFor(() => expect(slots.props('modelValue')).toBe(`data:image/png;base64,${btoa('face')}`))
  expect(slots.findAll('[aria-label^=删除]')).toHaveLength(1)
  expect(stored).toEqual([])

  chooseVideo.mockResolvedValue(new File(['film'], 'film.mp4', { type: 'video/mp4' }))
  lengthOf.mockResolvedValue(75)
  await expect($Qiniu.qnVideoUpload()).rejects.toBeInstanceOf(AbortedError)
  expect(toast).toHaveBeenCalledWith('视频最长60秒')
  lengthOf.mockResolvedValue(60.4)
  expect(await $Qiniu.qnVideoUpload()).toHaveLength(1)
})

describe('submit', () => {
  const next = vi.fn()
  const answer = (code: number): Reply => ({ code, msg: code ? '收到了' : '不行', data: null })
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  test('nothing is sent before the checks pass; a refusal leaves the page as it is', async () => {
    const call = vi.fn(async () => answer(0))
    await submit({ check: () => false, call, next })
    expect(call).not.toHaveBeenCalled()
    expect(await submit({ check: () => true, call, successMessage: true, next })).toBeUndefined()
    expect(toast).toHaveBeenCalledWith('不行')
    expect(next).not.toHaveBeenCalled()
  })

  test('success is said, then follows what is next, unless the user has left', async () => {
    const send = () => submit({ call: async () => answer(1), successMessage: true, next })
    const sent = send()
    await vi.advanceTimersByTimeAsync(400)
    expect(toastDone).toHaveBeenCalledWith('收到了', undefined)
    expect(next).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(100)
    expect(await sent).toEqual(answer(1))
    expect(next).toHaveBeenCalledOnce()

    void send()
    stack.top = { id: 'another', hooks: new Map() } as unknown as typeof stack.top
    await vi.advanceTimersByTimeAsync(1000)
    expect(next).toHaveBeenCalledOnce()
  })

  test('whoever would rather look whether it is done than do it again is led there', async () => {
    vi.useRealTimers()
    const place = { id: 'form', path: 'pages/capacity/place_order', url: '/pages/capacity/place_order' }
    stack.top = { ...place, hooks: new Map() } as unknown as typeof stack.top
    const call = () => Promise.reject(new RepeatDeclinedError())
    await submit({ call, statusPage: 'pages/my/smart_order/smart_order' })
    expect(openOrRefetchPage).toHaveBeenCalledExactlyOnceWith('pages/my/smart_order/smart_order')
  })

  test('it waits for pictures that are on their way', async () => {
    const call = vi.fn(async () => answer(1))
    await $Qiniu.qnFileUpload({ files: [photo('late')], onProgressUpdate: () => void submit({ call }) })
    expect(call).not.toHaveBeenCalled()
    await submit({ call })
    expect(call).toHaveBeenCalledOnce()
    // Those of a page that was left hold nobody up.
    const over = trackUpload('left')
    await submit({ call })
    over()
    expect(call).toHaveBeenCalledTimes(2)
  })
})
