import { showActionSheet } from '@/common/showActionSheet'
import { showConfirm, toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { createPageCheck } from '@/runtime'
import { downloadFile } from './files'
import { isNative, system } from './native'
import { checkPermission } from './permission'
import { withMock } from './mockPhone'
import { isWeChatBrowser } from './weChatBrowser'

type Source = 'camera' | 'album'

/** The last file input. Older browsers don't report when the user cancels, so the input stays until the next choice. */
let fileInput: HTMLInputElement | undefined

/** Opens the browser's file chooser, or the camera of a phone if `source` is 'camera'. */
function chooseFiles(accept: string, source: Source | undefined, allowSeveral: boolean): Promise<File[]> {
  fileInput?.remove()
  const input = document.createElement('input')
  fileInput = input
  // WeChat's browser on Android returns nothing if the user chooses several files at once, so let
  // the user choose one at a time.
  const isWeChatOnAndroid = isWeChatBrowser() && /Android/i.test(navigator.userAgent)
  const multiple = allowSeveral && !isWeChatOnAndroid
  Object.assign(input, { type: 'file', accept, multiple, hidden: true })
  if (source === 'camera') input.capture = 'environment'
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
    // iPhones lose the chosen files if the input isn't part of the page. Add it after the click, because the app would
    // otherwise treat that click as a tap by the user.
    document.body.append(input)
  }).finally(() => input.remove())
}

/**
 * Reads a file that a plugin has saved on the phone. `fallbackType` is used if the phone doesn't tell the file's type.
 */
async function readSavedFile(url: string, fallbackType?: string) {
  const response = await fetch(url)
  const blob = await response.blob()
  const name = url.split('/').pop() ?? ''
  return new File([blob], name, { type: blob.type || fallbackType })
}

interface Photo {
  webPath?: string
}

/**
 * A photo taken while the phone had closed the app. It goes to the next picture field that the user taps on this page.
 */
let restoredPhoto: { photo: Photo; isStillHere: () => boolean } | undefined

export const hasRestoredPhoto = () => Boolean(restoredPhoto?.isStillHere())

/**
 * Waits for the photo that the user was taking when Android closed the app. Android passes on such a photo after the
 * app has restarted, but not photos that the user was choosing from the album.
 */
export async function listenForRestoredPhoto() {
  if (system !== 'android') return
  const { App } = await import('@capacitor/app')
  void App.addListener('appRestoredResult', ({ pluginId, success, data }) => {
    if (pluginId !== 'Camera' || !success) return
    restoredPhoto = { photo: data as Photo, isStillHere: createPageCheck() }
    toast('照片已拍好，请再次点击上传位置', 5000)
  })
}

/**
 * Reads photos from the phone. Leaves out unreadable photos, such as those stored in a cloud,
 * and tells the user about them.
 */
async function readPhotos(photos: Photo[]) {
  const results = await Promise.allSettled(photos.map(({ webPath = '' }) => readSavedFile(webPath)))
  const files = results.flatMap((result) => (result.status === 'fulfilled' ? result.value : []))
  const unreadableCount = photos.length - files.length
  if (unreadableCount) {
    toast(`有${unreadableCount}张照片无法读取${files.length ? '，其他照片已选好' : '，请换一张'}`)
  }
  return files
}

/**
 * Reads a photo that was taken with the camera. On Android, then deletes it from the app's own folder, because the
 * user can't see or delete it there.
 */
async function readCameraPhoto(photo: Photo) {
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
 * Whether Android has closed the app while the user was choosing photos. The camera plugin would then crash the app at
 * the next choice, even after further restarts. Only closing the app with `quitApp` ends this.
 */
const wasAlbumInterrupted = system === 'android' && storage.get('choosing')

/**
 * Lets the user choose photos from the phone's album.
 *
 * `getPhoto` and `pickImages` are deprecated, but they convert photos to a format that every device can
 * show. Their successor doesn't. It can also leave a black screen on Android, and on older Androids it
 * may return one photo several times.
 */
async function choosePhotosFromAlbum(count: number): Promise<Photo[]> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  // iPhones keep all chosen photos in memory, and close the app if the memory is full. So
  // reduce the size of the photos.
  const maxSize = system === 'ios' ? { width: 2000, height: 2000 } : {}
  storage.set('choosing', true)
  try {
    // With `pickImages`, Android would let the user choose any number of photos.
    if (system === 'android' && count === 1) {
      return [await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Photos })]
    }
    return (await Camera.pickImages({ limit: Math.min(count, 30), ...maxSize })).photos
  } catch (error) {
    // One unreadable photo makes the whole selection fail. "User cancelled …" and "User denied …" are
    // errors as well, but need no message.
    const isUserDecision = /^User /.test((error as Error).message)
    if (!isUserDecision) toast('部分照片无法读取，请重新选择')
    throw error
  } finally {
    storage.remove('choosing')
  }
}

/** Asks the user whether to use the camera or the album. Returns undefined if the user cancels. */
async function askForSource(cameraLabel: string): Promise<Source | undefined> {
  const sources = ['camera', 'album'] as const
  const index = await showActionSheet([cameraLabel, '从相册选择'])
  return index === undefined ? undefined : sources[index]
}

/** Lets the user take a photo or choose pictures. Returns an empty array if the user cancels. */
export async function choosePictures({ count = 1, source }: { count?: number; source?: Source } = {}): Promise<File[]> {
  if (!isNative) return withMock('pictures', { count, source }, () => chooseFiles('image/*', source, count > 1))
  if (restoredPhoto?.isStillHere()) {
    const { photo } = restoredPhoto
    restoredPhoto = undefined
    return readCameraPhoto(photo)
  }
  const chosenSource = source ?? (await askForSource('拍照'))
  if (!chosenSource) return []
  if (chosenSource === 'album' && wasAlbumInterrupted) return chooseFiles('image/*', undefined, count > 1)
  if (!(await checkPermission(chosenSource))) return []
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (chosenSource === 'album') return await readPhotos(await choosePhotosFromAlbum(count))
    // Don't use the newer `takePhoto`. It loses the photo if Android closes the app while the camera is open.
    const photo = await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Camera })
    return await readCameraPhoto(photo)
  } catch (error) {
    console.info(error)
    return []
  }
}

/**
 * Lets the user record or choose a video. Returns undefined if the user cancels. `seconds` is the maximum length that
 * the user is told before recording. A chosen video can be longer.
 */
export async function chooseVideo({ seconds = 60, source }: { seconds?: number; source?: Source } = {}) {
  const chosenSource = source ?? (isNative ? await askForSource('拍摄') : undefined)
  if (isNative && !chosenSource) return undefined
  if (!isNative || chosenSource === 'album') {
    return withMock('video', { seconds, source }, async () => {
      const [video] = await chooseFiles('video/*', source, false)
      return video
    })
  }
  if (!(await checkPermission('camera'))) return undefined
  // Tell the user the maximum length, because the phone's camera doesn't stop recording by itself.
  if (!(await showConfirm({ content: `视频最长${seconds}秒`, confirmText: '开始拍摄' }))) return undefined
  const { Camera } = await import('@capacitor/camera')
  const video = await Camera.recordVideo({ isPersistent: false }).catch(console.info)
  return video?.webPath ? readSavedFile(video.webPath, 'video/quicktime') : undefined
}

/** Returns the length of a video in seconds, or undefined if the phone can't play it. */
export function getVideoDuration(video: Blob): Promise<number | undefined> {
  const player = document.createElement('video')
  const url = URL.createObjectURL(video)
  return new Promise<number | undefined>((resolve) => {
    player.onloadedmetadata = () => resolve(Number.isFinite(player.duration) ? player.duration : undefined)
    player.onerror = () => resolve(undefined)
    player.preload = 'metadata'
    player.src = url
  }).finally(() => URL.revokeObjectURL(url))
}

/** Saves a picture to the phone's photo album. On Android, it goes to an album with the app's name. */
async function saveToPhoneAlbum(dataUrl: string) {
  const { Media } = await import('@capacitor-community/media')
  // Don't name an album. An iPhone would then ask the user for access to all photos.
  if (system === 'ios') return Media.savePhoto({ path: dataUrl })
  const albumName = 'Lumaro'
  // This fails if the album exists already.
  await Media.createAlbum({ name: albumName }).catch(() => {})
  const albums = await Media.getAlbumsPath()
  return Media.savePhoto({ path: dataUrl, albumIdentifier: `${albums.path}/${albumName}` })
}

/**
 * Saves a picture to the phone's photo album, or downloads it in a browser. Returns whether that has worked.
 *
 * WeChat's browser can't save pictures itself. It shows the picture, and the user can save it with a long press. Nobody
 * knows whether the user does, so the result is undefined.
 */
export async function savePicture(picture: Blob | string): Promise<boolean | undefined> {
  const isStillHere = createPageCheck()
  const blob = typeof picture === 'string' ? (await downloadFile(picture)).file : picture
  if (!blob) return false
  const name = `lumaro-${Date.now()}.${blob.type.includes('png') ? 'png' : 'jpg'}`
  if (isNative) {
    const dataUrl = await toDataUrl(blob)
    try {
      await saveToPhoneAlbum(dataUrl)
      return true
    } catch (error) {
      console.info(error)
      return false
    }
  }
  return withMock('save', { system, name, size: blob.size }, async () => {
    if (isWeChatBrowser()) {
      const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/SavePictureSheet.vue')])
      const url = await toDataUrl(blob)
      // The user may have left the page while the picture was loading.
      return isStillHere() ? openSheet<undefined>(sheet.default, { url }) : undefined
    }
    const link = document.createElement('a')
    link.href = URL.createObjectURL(blob)
    link.download = name
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
    return true
  })
}

/** Converts a file to a data URL, because the phone's plugins only accept files as text. */
export function toDataUrl(blob: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(blob)
  })
}
