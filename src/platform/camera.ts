import { askOver } from '@/common/layers'
import { download } from './files'
import { isNative, phone, system } from './native'
import { standIn } from './standIn'

type Source = 'camera' | 'album'

/** The browser's own file chooser; on a phone's browser `capture` opens the camera. */
function chooseFiles(accept: string, source: Source | undefined, several: boolean): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept, multiple: several })
  if (source === 'camera') input.capture = 'environment'
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  })
}

async function toFile(address: string, name: string) {
  const blob = await (await fetch(address)).blob()
  return new File([blob], name, { type: blob.type })
}

/** Takes a photo or chooses pictures; none when the user gave up. */
export async function choosePictures({ count = 1, source }: { count?: number; source?: Source } = {}): Promise<File[]> {
  if (!isNative) return standIn('pictures', { count, source }, () => chooseFiles('image/*', source, count > 1))
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (source === 'album') {
      const { photos } = await Camera.pickImages({ limit: count, correctOrientation: true })
      return Promise.all(photos.map(({ webPath, format }, at) => toFile(webPath, `${at}.${format}`)))
    }
    const photo = await Camera.getPhoto({
      resultType: CameraResultType.Uri,
      source: source === 'camera' ? CameraSource.Camera : CameraSource.Prompt,
      correctOrientation: true,
      promptLabelPhoto: '从相册选择',
      promptLabelPicture: '拍照',
      promptLabelCancel: '取消',
    })
    return photo.webPath ? [await toFile(photo.webPath, `0.${photo.format}`)] : []
  } catch {
    return []
  }
}

export async function chooseVideo({ seconds = 60, source }: { seconds?: number; source?: Source } = {}) {
  if (!isNative || source === 'album') {
    return standIn('video', { seconds, source }, async () => (await chooseFiles('video/*', source, false))[0])
  }
  const address = (await phone('recordVideo', { seconds }).catch(() => undefined))?.address
  return address ? toFile(address, 'video.mp4') : undefined
}

/** Shows pictures over the whole screen. */
export async function previewPictures(addresses: string[], first = 0) {
  const { showImagePreview } = await import('./kit')
  await askOver((done) => {
    const images = { images: addresses, startPosition: first, showIndex: addresses.length > 1 }
    const preview = showImagePreview({ ...images, teleport: '#frame', closeOnPopstate: false, onClose: () => done() })
    return () => preview?.close()
  })
}

/** Saves a picture to the album; in a browser it is downloaded. */
export async function savePicture(picture: Blob | string): Promise<boolean> {
  const blob = typeof picture === 'string' ? (await download(picture)).file : picture
  if (!blob) return false
  const name = `lumaro-${Date.now()}.${blob.type.includes('png') ? 'png' : 'jpg'}`
  if (isNative) {
    return phone('saveToAlbum', { data: await asDataAddress(blob), name }).then(
      () => true,
      () => false,
    )
  }
  return standIn('save', { system, name, size: blob.size }, () => {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(blob)
    link.download = name
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
    return true
  })
}

/** A file as text, as the native side takes it. */
export const asDataAddress = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(blob)
  })
