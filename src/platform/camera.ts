import { showActionSheet } from '@/common/showActionSheet'
import { showConfirm, toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { createPageCheck } from '@/runtime'
import { download } from './files'
import { isNative, system } from './native'
import { checkPermission } from './permission'
import { withMock } from './mockPhone'
import { isWeChatBrowser } from './weChatBrowser'

type Source = 'camera' | 'album'

/** Older browsers don't tell when the user gives up: then it stays until the next choice. */
let field: HTMLInputElement | undefined

/** The browser's own file chooser; on a phone's browser `capture` opens the camera. */
function chooseFiles(accept: string, source: Source | undefined, several: boolean): Promise<File[]> {
  field?.remove()
  const input = (field = document.createElement('input'))
  // Of several at once WeChat's browser hands over none on Android. There they are chosen one by one.
  const multiple = several && !(isWeChatBrowser() && /Android/i.test(navigator.userAgent))
  Object.assign(input, { type: 'file', accept, multiple, hidden: true })
  if (source === 'camera') input.capture = 'environment'
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
    // An iPhone forgets a field that is nowhere in the page, with what was chosen. It comes there only now, or its click would
    // count as a tap.
    document.body.append(input)
  }).finally(() => input.remove())
}

/** A file that a plugin has put down; `kind` is for phones that don't tell it. */
async function toFile(address: string, kind?: string) {
  const blob = await (await fetch(address)).blob()
  return new File([blob], address.split('/').pop() ?? '', { type: blob.type || kind })
}

interface Photo {
  webPath?: string
}

/** Was taken while the phone had closed the app, and waits for the tap that says where it belongs. */
let late: { photo: Photo; here: () => boolean } | undefined

export const hasRestoredPhoto = () => Boolean(late?.here())

/** Android hands it over once the app has started anew. It does so for the camera alone, not for the album. */
export async function listenForRestoredPhoto() {
  if (system !== 'android') return
  const { App } = await import('@capacitor/app')
  void App.addListener('appRestoredResult', ({ pluginId, success, data }) => {
    if (pluginId !== 'Camera' || !success) return
    late = { photo: data as Photo, here: createPageCheck() }
    toast('照片拍好了，再点一下要放照片的地方', 5000)
  })
}

/** One photo that the phone can't read, such as one that lies in a cloud, doesn't take the others with it. */
async function readPhotos(photos: Photo[]) {
  const read = await Promise.allSettled(photos.map(({ webPath = '' }) => toFile(webPath)))
  const files = read.flatMap((one) => (one.status === 'fulfilled' ? one.value : []))
  const lost = photos.length - files.length
  if (lost) toast(`有${lost}张照片读不出来${files.length ? '，其他的已经选好' : '，请换一张'}`)
  return files
}

/**
 * The camera's photo lies in the app's own folder, where nobody else sees or deletes it. One that can't be read goes as well:
 * nothing leads to it any more.
 */
async function readTaken(photo: Photo) {
  const files = await readPhotos([photo])
  if (system === 'android') {
    const path = `Pictures/${photo.webPath?.split('/').pop()}`
    void import('@capacitor/filesystem')
      .then(({ Directory, Filesystem }) => Filesystem.deleteFile({ path, directory: Directory.External }))
      .catch(console.info)
  }
  return files
}

/**
 * Where Android has closed the app behind its album, the plugin would end the app at the next choice: it stumbles over the
 * earlier one. Android keeps that over further starts until the app is quit, so `quitApp` takes this mark away.
 */
const stumbles = system === 'android' && storage.get('choosing')

/**
 * `getPhoto` and `pickImages` turn photos into a kind that everybody sees. Their successor leaves them as they are, can
 * leave Android's screen black, and on older ones may give one of several in the place of the others.
 */
async function pickPhotos(count: number): Promise<Photo[]> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  // An iPhone holds them all in memory, and ends the app when that is full.
  const sides = system === 'ios' ? { width: 2000, height: 2000 } : {}
  storage.set('choosing', true)
  try {
    // Android's album would let its user choose any number.
    if (system === 'android' && count === 1) {
      return [await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Photos })]
    }
    return (await Camera.pickImages({ limit: Math.min(count, 30), ...sides })).photos
  } catch (error) {
    // One that can't be read takes all with it. "User cancelled …" and "User denied …" come this way, too.
    if (!/^User /.test((error as Error).message)) toast('有照片读不出来，请重新选择')
    throw error
  } finally {
    storage.remove('choosing')
  }
}

/** A phone's camera gives one thing, its album several: the user says which, where the page hasn't. */
async function askSource(take: string): Promise<Source | undefined> {
  const which = await showActionSheet([take, '从相册选择'])
  return which === undefined ? undefined : which ? 'album' : 'camera'
}

/** Takes a photo or chooses pictures; none when the user gave up. */
export async function choosePictures({ count = 1, source }: { count?: number; source?: Source } = {}): Promise<File[]> {
  if (!isNative) return withMock('pictures', { count, source }, () => chooseFiles('image/*', source, count > 1))
  if (hasRestoredPhoto()) {
    const { photo } = late!
    late = undefined
    return readTaken(photo)
  }
  const from = source ?? (await askSource('拍照'))
  if (!from) return []
  if (from === 'album' && stumbles) return chooseFiles('image/*', undefined, count > 1)
  if (!(await checkPermission(from))) return []
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (from === 'album') return await readPhotos(await pickPhotos(count))
    // Its successor `takePhoto` loses the photo when Android closes the app behind the camera.
    const photo = await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Camera })
    return await readTaken(photo)
  } catch (error) {
    console.info(error)
    return []
  }
}

/** Records or chooses a video; none when the user gave up. What is chosen can be longer than `seconds`. */
export async function chooseVideo({ seconds = 60, source }: { seconds?: number; source?: Source } = {}) {
  const from = source ?? (isNative ? await askSource('拍摄') : undefined)
  if (isNative && !from) return undefined
  if (!isNative || from === 'album') {
    return withMock('video', { seconds, source }, async () => (await chooseFiles('video/*', source, false))[0])
  }
  // The phone's camera doesn't stop by itself.
  if (
    !(await checkPermission('camera')) ||
    !(await showConfirm({ content: `视频最长${seconds}秒`, confirmText: '开始拍摄' }))
  ) {
    return undefined
  }
  const { Camera } = await import('@capacitor/camera')
  const video = await Camera.recordVideo({ isPersistent: false }).catch(console.info)
  return video?.webPath ? toFile(video.webPath, 'video/quicktime') : undefined
}

/** How many seconds a video lasts; nothing when this phone can't play it. */
export function getVideoDuration(video: Blob): Promise<number | undefined> {
  const player = document.createElement('video')
  const address = URL.createObjectURL(video)
  return new Promise<number | undefined>((resolve) => {
    player.onloadedmetadata = () => resolve(Number.isFinite(player.duration) ? player.duration : undefined)
    player.onerror = () => resolve(undefined)
    player.preload = 'metadata'
    player.src = address
  }).finally(() => URL.revokeObjectURL(address))
}

async function keepInAlbum(path: string) {
  const { Media } = await import('@capacitor-community/media')
  // With an album the iPhone would ask for the right to see all photos.
  if (system === 'ios') return Media.savePhoto({ path })
  const album = 'Lumaro'
  // It is refused when it is there already.
  await Media.createAlbum({ name: album }).catch(() => {})
  const albums = await Media.getAlbumsPath()
  return Media.savePhoto({ path, albumIdentifier: `${albums.path}/${album}` })
}

/**
 * Saves a picture to the album; in a browser it is downloaded. WeChat's own can't do that: it shows the picture, and nothing
 * comes back, since its user keeps it himself.
 */
export async function savePicture(picture: Blob | string): Promise<boolean | undefined> {
  const isStillHere = createPageCheck()
  const blob = typeof picture === 'string' ? (await download(picture)).file : picture
  if (!blob) return false
  const name = `lumaro-${Date.now()}.${blob.type.includes('png') ? 'png' : 'jpg'}`
  if (isNative) {
    return keepInAlbum(await toDataUrl(blob)).then(
      () => true,
      (error) => {
        console.info(error)
        return false
      },
    )
  }
  return withMock('save', { system, name, size: blob.size }, async () => {
    if (isWeChatBrowser()) {
      const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/SavePictureSheet.vue')])
      const address = await toDataUrl(blob)
      // It may have come late.
      return isStillHere() ? openSheet<undefined>(sheet.default, { address }) : undefined
    }
    const link = document.createElement('a')
    link.href = URL.createObjectURL(blob)
    link.download = name
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
    return true
  })
}

/** A file as text, as the native side takes it. */
export const toDataUrl = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(blob)
  })
