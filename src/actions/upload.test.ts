/*
 * Tests uploads through `$Qiniu`, the picture field built on them, and how `submit` waits for
 * them. Camera, dialogs and network are replaced: `MockUploadRequest` records each stored file and
 * its path, and `failureCount` makes the next uploads fail. A test usually sets the chosen files
 * and the answers to `showConfirm`, runs an upload, and compares the returned URLs with what was
 * stored. Which page is open is shared state in `stack.top`, so tests that change it influence the
 * ones after them unless they reset it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { RepeatDeclinedError, AbortedError, type Reply } from '@/api'
import { settings } from '@/common/settings'
import PictureUploader from '@/components/form/PictureUploader.vue'
import { isCoolingDown } from '@/components/form/tapCooldown'
import { stack } from '@/runtime/stack'
import { splitImagePaths } from './images'
import { openOrRefetchPage } from './openOrRefetchPage'
import { submit } from './submit'
import { $Qiniu, trackUpload } from './upload'

/**
 * Vitest moves `vi.mock` above the imports, so the mocks its factories use have to be created in
 * `vi.hoisted`. By default, `showConfirm` agrees, which means that a failed upload is sent again.
 */
const { choosePictures, chooseVideo, getVideoDuration, toast, toastSuccess, showConfirm, $Loading } = vi.hoisted(
  () => ({
    choosePictures: vi.fn(),
    chooseVideo: vi.fn(),
    getVideoDuration: vi.fn(),
    toast: vi.fn(),
    toastSuccess: vi.fn(),
    showConfirm: vi.fn(async () => true),
    $Loading: vi.fn(),
  }),
)
// Only these three functions are replaced. The rest of the module stays real.
vi.mock('@/platform/camera', async (actual) => ({
  ...(await actual<object>()),
  choosePictures,
  chooseVideo,
  getVideoDuration,
}))
vi.mock('./openOrRefetchPage', () => ({ openOrRefetchPage: vi.fn() }))
vi.mock('@/common/feedback', () => ({
  toast,
  toastSuccess,
  showConfirm,
  // `submit` calls this after a rejection and keeps the result, so it has to return a function.
  createToastCloser: () => () => {},
  $Loading,
}))

/**
 * The text is both the content and the name. Its length is the file size, which the progress test
 * relies on.
 */
const createPhoto = (text: string) => new File([text], `${text}.png`, { type: 'image/png' })

/** Contents of the uploaded files. */
const storedFiles: string[] = []
/** Paths of the uploaded files, in the same order. */
const storedPaths: string[] = []
/** How many of the next uploads fail. */
let failureCount = 0
/**
 * Stands in for the browser's request. `send` reports the whole file as sent before it fails or
 * succeeds, so even a failed upload has made progress.
 */
class MockUploadRequest {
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
    // Checks for 0 before decrementing, so the counter never becomes negative. A negative number
    // is truthy and would make all further uploads fail.
    if (failureCount && failureCount--) return this.onerror()
    storedFiles.push(text)
    storedPaths.push(String(form.get('key')))
    this.responseText = JSON.stringify({ key: form.get('key') })
    this.onload()
  }
}

beforeEach(() => {
  vi.stubGlobal('XMLHttpRequest', MockUploadRequest)
  const tokenReply = { code: 1, msg: '', data: { token: 'upload token' } }
  // The body of a `Response` can be read only once, so each call gets a new one.
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json(tokenReply)),
  )
  failureCount = 0
  isCoolingDown.value = false
  // Empties the arrays in place, because the mock request keeps pushing to the same ones.
  storedFiles.length = storedPaths.length = 0
  // Clears the recorded calls but not the answers set with `mockResolvedValue`, so a test that
  // needs another choice of files has to set it.
  vi.clearAllMocks()
})
afterEach(() => void vi.unstubAllGlobals())

describe('$Qiniu', () => {
  test('returns the URLs in the order in which the user chose the pictures', async () => {
    // The picker returns three photos although only two were requested. The third must be dropped,
    // so the total is 3 + 5 = 8 bytes.
    choosePictures.mockResolvedValue([createPhoto('one'), createPhoto('three'), createPhoto('too many')])
    const onProgressUpdate = vi.fn()
    const onEachUpdate = vi.fn()
    const urls = await $Qiniu.qnImgUpload({ count: 2, type: 2, onProgressUpdate, onEachUpdate })
    expect(choosePictures).toHaveBeenCalledWith({ count: 2, source: 'album' })
    expect(storedFiles).toEqual(['one', 'three'])
    expect(onEachUpdate.mock.calls).toEqual(urls.map((url) => [{ url }]))
    expect(urls[0]).toMatch(new RegExp(`^${settings.imageHost}/app/\\w{32}\\.png$`))
    expect(onProgressUpdate.mock.calls.map(([{ sent, total }]) => `${sent}/${total}`)).toEqual([
      '0/8',
      '3/8',
      '3/8',
      '8/8',
      '8/8',
    ])
  })

  test('throws an error if no file is chosen or uploaded, but only asks about failed uploads', async () => {
    choosePictures.mockResolvedValue([])
    await expect($Qiniu.qnImgUpload()).rejects.toBeInstanceOf(AbortedError)
    expect(showConfirm).not.toHaveBeenCalled()
    // The only upload fails and the user declines to retry, so there is no URL to return and the
    // promise rejects.
    failureCount = 1
    showConfirm.mockResolvedValueOnce(false)
    await expect($Qiniu.qnFileUpload({ files: [createPhoto('voice')] })).rejects.toBeInstanceOf(AbortedError)
    expect(showConfirm).toHaveBeenCalledOnce()
  })

  test('keeps photos whose upload has failed, and only sends these again', async () => {
    const files = ['a', 'b', 'c'].map(createPhoto)
    const onEachUpdate = vi.fn()
    // The upload of `a` fails, `b` and `c` are stored, and then `a` is sent again. The storage
    // order is therefore b, c, a, while the URLs must keep the order a, b, c.
    failureCount = 1
    const urls = await $Qiniu.qnFileUpload({ files, onEachUpdate })
    expect(storedFiles).toEqual(['b', 'c', 'a'])
    // Finds the content behind each URL: without the host it's the stored path, whose index is
    // also that of the content.
    expect(urls.map((url) => storedFiles[storedPaths.indexOf(url.replace(`${settings.imageHost}/`, ''))])).toEqual([
      'a',
      'b',
      'c',
    ])
    expect(onEachUpdate.mock.calls).toEqual(urls.map((url) => [{ url }]))

    // The server doesn't accept any files at first.
    vi.mocked(fetch).mockResolvedValueOnce(Response.json({ code: 0, msg: '系统繁忙' }))
    // The refused token request causes a single question for all three files, which makes two with
    // the one above.
    expect(await $Qiniu.qnFileUpload({ files })).toHaveLength(3)
    expect(showConfirm).toHaveBeenCalledTimes(2)

    // Two fields of a form lose the connection at the same time, so the app only asks once.
    failureCount = 2
    // The answer takes 100 ms, so the second upload fails while the question is still open.
    // `setTimeout` passes its third argument to `resolve`, so the answer is `true`.
    showConfirm.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 100, true)))
    const uploads = ['d', 'e'].map((name) => $Qiniu.qnFileUpload({ files: [createPhoto(name)] }))
    expect((await Promise.all(uploads)).flat()).toHaveLength(2)
    expect(showConfirm).toHaveBeenCalledTimes(3)
    expect(toast).not.toHaveBeenCalled()
  })

  test('uploads the other photos if the user gives up one of them or has left the page', async () => {
    const files = ['a', 'b', 'c'].map(createPhoto)
    failureCount = 1
    showConfirm.mockResolvedValueOnce(false)
    expect(await $Qiniu.qnFileUpload({ files })).toHaveLength(2)
    failureCount = 1
    // Opens another page during the upload. It's also passed as the progress callback, so the page
    // has changed before the failure occurs. The user then gets a toast instead of a question.
    const onEachUpdate = () => void (stack.top = { id: 'another' } as typeof stack.top)
    expect(await $Qiniu.qnFileUpload({ files, onEachUpdate, onProgressUpdate: onEachUpdate })).toHaveLength(2)
    expect(toast).toHaveBeenCalledExactlyOnceWith('1个文件上传失败，请重试')
    expect(showConfirm).toHaveBeenCalledOnce()
    // Later tests would otherwise start with this page on top.
    stack.top = undefined
  })

  test('doesn’t cover the next page if the user leaves while the phone is preparing a photo', async () => {
    const openAnotherPage = () => void (stack.top = { id: 'another' } as typeof stack.top)
    // The user leaves at the moment the loading indicator first appears. After that, the only call
    // allowed is the one that hides it.
    $Loading.mockImplementationOnce(openAnotherPage)
    await $Qiniu.qnFileUpload({ files: [createPhoto('chat')], load: true })
    stack.top = undefined
    expect($Loading.mock.calls).toEqual([[true, '上传中'], [false]])
  })

  test('cancels an upload after a minute without progress, however long it takes in total', async () => {
    vi.useFakeTimers()
    // Reports progress after 50, 100 and 150 seconds and never finishes. A minute without progress
    // therefore ends at 210 seconds, between the two checks at 209 and 211.
    const send = vi.spyOn(MockUploadRequest.prototype, 'send').mockImplementation(async function (
      this: MockUploadRequest,
    ) {
      for (const loaded of [1, 2, 3]) setTimeout(() => this.upload.onprogress?.({ loaded }), loaded * 50_000)
    })
    showConfirm.mockResolvedValueOnce(false)
    // The handler is attached right away, so the rejection isn't reported as unhandled while the
    // timers advance.
    const upload = $Qiniu.qnFileUpload({ files: [createPhoto('video')] }).catch(() => 'failed')
    await vi.advanceTimersByTimeAsync(209_000)
    expect(showConfirm).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(2000)
    expect(await upload).toBe('failed')
    vi.useRealTimers()
    send.mockRestore()
  })
})

test('adds pictures up to the maximum, replaces and removes them', async () => {
  // The component doesn't keep its own value in this setup: the listener passes each update back
  // as a prop, as a parent with `v-model` would.
  const uploader = mount(PictureUploader, {
    props: {
      modelValue: '/a.png|/b.png',
      maxCount: 4,
      'onUpdate:modelValue': (modelValue) => uploader.setProps({ modelValue }),
    },
  })
  // Uploaded files have random names, so each of their paths is reduced to `new`.
  const getPictures = () =>
    splitImagePaths(String(uploader.props('modelValue'))).map((path) => path.replace(/^\/app.*/, 'new'))
  // `get` returns the first match, so this replaces or removes the first picture.
  const tap = async (label: string) => {
    await uploader.get(`[aria-label^=${label}]`).trigger('click')
    await flushPromises()
  }
  choosePictures.mockResolvedValue([createPhoto('c'), createPhoto('d')])
  await tap('更换')
  // Replacing asks for one picture. The mock returns two, and the second must be ignored.
  expect(choosePictures.mock.lastCall![0].count).toBe(1)
  expect(getPictures()).toEqual(['new', '/b.png'])
  await tap('添加图片')
  // Two of the four places are taken, so the user can choose two more. The button to add pictures
  // then disappears.
  expect(choosePictures.mock.lastCall![0].count).toBe(2)
  expect(getPictures()).toEqual(['new', '/b.png', 'new', 'new'])
  expect(uploader.find('[aria-label=添加图片]').exists()).toBe(false)
  await tap('删除')
  expect(getPictures()).toEqual(['/b.png', 'new', 'new'])
})

test('replaces the right picture even if an earlier one is removed in the meantime', async () => {
  const uploader = mount(PictureUploader, {
    props: {
      modelValue: ['/a.png', '/b.png', '/c.png'],
      maxCount: 4,
      'onUpdate:modelValue': (modelValue) => uploader.setProps({ modelValue }),
    },
  })
  // Keeps the picker open until the test calls this, so that a picture can be removed in the
  // meantime.
  let finishChoice!: (files: File[]) => void
  choosePictures.mockReturnValue(new Promise((resolve) => (finishChoice = resolve)))
  await uploader.findAll('[aria-label^=更换]')[1]!.trigger('click')
  // Removing `/a.png` moves `/b.png` from index 1 to index 0. If the component had remembered
  // index 1, the new picture would overwrite `/c.png`.
  await uploader.findAll('[aria-label^=删除]')[0]!.trigger('click')
  finishChoice([createPhoto('b2')])
  await vi.waitFor(() => expect(uploader.props('modelValue')).toEqual([expect.stringMatching(/^\/app/), '/c.png']))
})

test('can return a picture as a data URL, and rejects videos that are too long', async () => {
  const uploader = mount(PictureUploader, {
    props: {
      modelValue: '/a.png',
      asDataUrl: true,
      'onUpdate:modelValue': (modelValue) => uploader.setProps({ modelValue }),
    },
  })
  choosePictures.mockResolvedValue([createPhoto('face')])
  await uploader.get('[aria-label^=更换]').trigger('click')
  await vi.waitFor(() => expect(uploader.props('modelValue')).toBe(`data:image/png;base64,${btoa('face')}`))
  expect(uploader.findAll('[aria-label^=删除]')).toHaveLength(1)
  // A data URL contains the picture itself, so nothing may be uploaded.
  expect(storedFiles).toEqual([])

  chooseVideo.mockResolvedValue(new File(['video'], 'video.mp4', { type: 'video/mp4' }))
  getVideoDuration.mockResolvedValue(75)
  await expect($Qiniu.qnVideoUpload()).rejects.toBeInstanceOf(AbortedError)
  expect(toast).toHaveBeenCalledWith('视频最长60秒')
  // A fraction of a second over the limit is accepted, unlike the 75 seconds above.
  getVideoDuration.mockResolvedValue(60.4)
  expect(await $Qiniu.qnVideoUpload()).toHaveLength(1)
})

describe('submit', () => {
  const next = vi.fn()
  const createReply = (code: number): Reply => ({ code, msg: code ? '收到了' : '不行', data: null })
  // `submit` waits 500 ms between the success message and `next`, which these tests step through.
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  test('sends nothing if a check fails, and stays on the page if the server rejects the request', async () => {
    const call = vi.fn(async () => createReply(0))
    await submit({ check: () => false, call, next })
    expect(call).not.toHaveBeenCalled()
    // A rejected request returns `undefined`, and `successMessage` has no effect.
    expect(await submit({ check: () => true, call, successMessage: true, next })).toBeUndefined()
    expect(toast).toHaveBeenCalledWith('不行')
    expect(next).not.toHaveBeenCalled()
  })

  test('shows the success message before calling `next`, and doesn’t call `next` while another page is open', async () => {
    const send = () => submit({ call: async () => createReply(1), successMessage: true, next })
    const sent = send()
    // After 400 ms the message is visible, but the reading time of 500 ms isn't over. The next 100
    // ms complete it.
    await vi.advanceTimersByTimeAsync(400)
    expect(toastSuccess).toHaveBeenCalledWith('收到了', undefined)
    expect(next).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(100)
    expect(await sent).toEqual(createReply(1))
    expect(next).toHaveBeenCalledOnce()

    const openAnotherPageAndReply = async () => {
      // The page changes while the request is running, so `submit` finds that the user has left
      // and puts off `next`.
      stack.top = { id: 'another', hooks: new Map() } as unknown as typeof stack.top
      return createReply(1)
    }
    expect(await submit({ call: openAnotherPageAndReply, next })).toEqual(createReply(1))
    // This is still the one call from the first request.
    expect(next).toHaveBeenCalledOnce()
  })

  test('shows the user where to check an earlier request instead of repeating the request', async () => {
    vi.useRealTimers()
    const page = { id: 'form', path: 'pages/capacity/place_order', url: '/pages/capacity/place_order' }
    stack.top = { ...page, hooks: new Map() } as unknown as typeof stack.top
    // With this error, `submit` assumes that the user wants to check the earlier request.
    const call = () => Promise.reject(new RepeatDeclinedError())
    await submit({ call, statusPage: 'pages/my/smart_order/smart_order' })
    expect(openOrRefetchPage).toHaveBeenCalledExactlyOnceWith('pages/my/smart_order/smart_order')
    // Without a status page, a message tells the user where to check the result.
    await submit({ call, noResponseMessage: '可能已发布，请先查看订单' })
    expect(toast).toHaveBeenLastCalledWith('可能已发布，请先查看订单')
  })

  test('sends nothing while pictures of the page are still being uploaded', async () => {
    const call = vi.fn(async () => createReply(1))
    // Submits in the middle of the upload, when `submit` still counts a running one and returns
    // before it calls `call`.
    await $Qiniu.qnFileUpload({ files: [createPhoto('late')], onProgressUpdate: () => void submit({ call }) })
    expect(call).not.toHaveBeenCalled()
    await submit({ call })
    expect(call).toHaveBeenCalledOnce()
    // Uploads of a closed page don't matter.
    const stopTracking = trackUpload('closed page')
    // The tracked upload belongs to a page that isn't open, so it must not hold back this request.
    await submit({ call })
    // Running uploads are counted across tests, so this one has to be ended.
    stopTracking()
    expect(call).toHaveBeenCalledTimes(2)
  })
})
