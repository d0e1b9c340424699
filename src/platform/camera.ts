import { showConfirm, toast } from '@/common/feedback'
import { showActionSheet } from '@/common/showActionSheet'
import { storage } from '@/common/storage'
import { createPageCheck } from '@/runtime'
import { downloadFile, toDataUrl } from './files'
import { withMock } from './mockPhone'
import { isNative, system } from './native'
import { checkPermissionOrOfferSettings } from './permission'
import { isWeChatBrowser } from './weChatBrowser'

type Source = 'camera' | 'album'

/**
 * The most recent file input. Older browsers don't report when the user cancels, so the input stays in the page until
 * the user chooses files again.
 */
let fileInput: HTMLInputElement | undefined

/** Opens the browser's file chooser, or the phone's camera if `source` is 'camera'. */
function chooseFiles(accept: string, source: Source | undefined, allowSeveral: boolean): Promise<File[]> {
  fileInput?.remove()
  const input = document.createElement('input')
  fileInput = input
  // If the user chooses several files at once, WeChat's browser on Android returns none of them.
  const isWeChatOnAndroid = isWeChatBrowser() && /Android/i.test(navigator.userAgent)
  const multiple = allowSeveral && !isWeChatOnAndroid
  Object.assign(input, { type: 'file', accept, multiple, hidden: true })
  if (source === 'camera') input.capture = 'environment'
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
    // iPhones lose the chosen files if the input isn't part of the page. Add the input after `click()`. Otherwise the
    // app's listeners would receive this click and treat it as a tap by the user.
    document.body.append(input)
  }).finally(() => input.remove())
}

/** Reads a file that a plugin has saved on the phone. Uses `fallbackType` if the phone doesn't know the file's type. */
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
 * The photo that the user was taking when Android closed the app. The app doesn't know which picture field the photo is
 * for, so the user has to tap that field again.
 */
let restoredPhoto: { photo: Photo; isStillHere: () => boolean } | undefined

/** Whether a restored photo is waiting for the user to tap a picture field on the current page. */
export const hasRestoredPhoto = () => Boolean(restoredPhoto?.isStillHere())

/**
 * Receives the photo that the user was taking when Android closed the app. Android delivers the photo after the app has
 * restarted. Photos that the user was choosing from the album are lost.
 */
export async function listenForRestoredPhoto() {
  if (system !== 'android') return
  const { App } = await import('@capacitor/app')
  void App.addListener('appRestoredResult', ({ pluginId, success, data }) => {
    if (pluginId !== 'Camera' || !success) return
    restoredPhoto = { photo: data as Photo, isStillHere: createPageCheck() }
    toast('照片已拍好，请再次点击上传照片', 5000)
  })
}

/**
 * Reads photos from the phone. Skips unreadable photos, such as those stored in a cloud, and tells the user how many
 * are missing.
 */
async function readPhotos(photos: Photo[]) {
  const results = await Promise.allSettled(photos.map(({ webPath = '' }) => readSavedFile(webPath)))
  const files = results.flatMap((result) => (result.status === 'fulfilled' ? result.value : []))
  const unreadableCount = photos.length - files.length
  if (unreadableCount) {
    toast(`有${unreadableCount}张照片无法读取${files.length ? '，其他照片已选好' : '，请重新选择'}`)
  }
  return files
}

/**
 * Reads a photo that was taken with the camera, and deletes the copy that Android keeps in the app's own folder. The
 * user couldn't see or delete that copy.
 */
async function readAndDeleteCameraPhoto(photo: Photo) {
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
 * Whether Android closed the app while the user was choosing photos. If the user chooses photos again, the camera
 * plugin then crashes the app, even after further restarts. Only closing the app with `quitApp` repairs the plugin.
 */
const wasAlbumInterrupted = system === 'android' && storage.get('choosing')

const maxPhotosAtOnce = 30

/**
 * Lets the user choose photos from the phone's album.
 *
 * Uses the deprecated `getPhoto` and `pickImages`, because they convert photos to a format that every device can show.
 * Their replacement, `chooseFromGallery`, doesn't. On Android, `chooseFromGallery` can also leave a black screen or
 * return the same photo several times.
 */
async function choosePhotosFromAlbum(count: number): Promise<Photo[]> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  // iPhones keep all chosen photos in memory and close the app if the memory is full, so reduce the photos' size. Allow
  // a larger height, because long screenshots would otherwise become unreadable.
  const maxSize = system === 'ios' ? { width: 1500, height: 8000 } : {}
  storage.set('choosing', true)
  try {
    // On Android, `pickImages` would let the user choose several photos, even if the app only needs one.
    if (system === 'android' && count === 1) {
      return [await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Photos })]
    }
    const limit = Math.min(count, maxPhotosAtOnce)
    const { photos } = await Camera.pickImages({ limit, ...maxSize })
    return photos
  } catch (error) {
    // One unreadable photo makes the whole selection fail. The plugin also throws "User cancelled …" and "User denied
    // …", which need no message.
    const isUserDecision = /^User /.test((error as Error).message)
    if (!isUserDecision) toast('部分照片无法读取，请重新选择')
    throw error
  } finally {
    storage.remove('choosing')
  }
}

/** Asks the user whether to use the camera or the album. Returns undefined if the user cancels. */
async function askForCameraOrAlbum(cameraLabel: string): Promise<Source | undefined> {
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
    return readAndDeleteCameraPhoto(photo)
  }
  const chosenSource = source ?? (await askForCameraOrAlbum('拍照'))
  if (!chosenSource) return []
  // After an interruption, the camera plugin would crash the app. Use the web view's file chooser instead.
  if (chosenSource === 'album' && wasAlbumInterrupted) return chooseFiles('image/*', undefined, count > 1)
  if (!(await checkPermissionOrOfferSettings(chosenSource))) return []
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (chosenSource === 'album') return await readPhotos(await choosePhotosFromAlbum(count))
    // Don't use the newer `takePhoto`, which loses the photo if Android closes the app while the camera is open.
    const photo = await Camera.getPhoto({ resultType: CameraResultType.Uri, source: CameraSource.Camera })
    return await readAndDeleteCameraPhoto(photo)
  } catch (error) {
    console.info(error)
    return []
  }
}

/**
 * Lets the user record or choose a video. Returns undefined if the user cancels. The app tells the user to record at
 * most `seconds`, but the video can still be longer.
 */
export async function chooseVideo({ seconds = 60, source }: { seconds?: number; source?: Source } = {}) {
  async function chooseVideoFile() {
    const [video] = await chooseFiles('video/*', source, false)
    return video
  }
  if (!isNative) return withMock('video', { seconds, source }, chooseVideoFile)
  const chosenSource = source ?? (await askForCameraOrAlbum('拍摄'))
  if (!chosenSource) return undefined
  if (chosenSource === 'album') return chooseVideoFile()
  if (!(await checkPermissionOrOfferSettings('camera'))) return undefined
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

/**
 * Saves a picture to the phone's photo album. On Android, the picture is saved in a separate album with the app's name.
 */
async function saveToPhoneAlbum(dataUrl: string) {
  const { Media } = await import('@capacitor-community/media')
  // Don't pass an album name, because an iPhone would then ask the user for access to all photos.
  if (system === 'ios') return Media.savePhoto({ path: dataUrl })
  const albumName = 'Lumaro'
  // Ignore the error if the album already exists.
  await Media.createAlbum({ name: albumName }).catch(() => {})
  const albums = await Media.getAlbumsPath()
  return Media.savePhoto({ path: dataUrl, albumIdentifier: `${albums.path}/${albumName}` })
}

/**
 * Saves a picture to the phone's photo album, or downloads it in a browser. Returns whether the picture was saved.
 *
 * WeChat's browser can't download pictures, so the user has to save the picture with a long press. The result is
 * undefined there, because the app doesn't know whether the user has done that.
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
