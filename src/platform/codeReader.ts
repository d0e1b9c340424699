import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { findCodeClosestToFrame } from './findCodeClosestToFrame'
import { checkPermissionOrOfferSettings } from './permission'

prepareZXingModule({ overrides: { locateFile: () => wasm } })
const detector = new BarcodeDetector({ formats: ['qr_code', 'ean_13', 'ean_8'] })

/** Pause between two attempts to read a code from the camera, in ms. */
const scanInterval = 120

/**
 * Shows the camera's picture in a video element, and passes the text of a QR code or barcode to `onCode`. If the
 * picture contains several codes, chooses the code closest to the centre of `frame`. Throws an error if there is no
 * camera or the app isn't allowed to use it.
 */
export async function openCodeReader(
  video: HTMLVideoElement,
  onCode: (text: string) => void,
  frame: HTMLElement = video,
) {
  if (!(await checkPermissionOrOfferSettings('camera'))) throw new Error('refused')
  const camera = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  })
  let isOpen = true
  video.srcObject = camera

  async function scanVideo() {
    if (!isOpen) return
    // Before the camera has delivered its first picture, `detect` would fail.
    const hasPicture = video.readyState >= video.HAVE_CURRENT_DATA
    const codes = hasPicture ? await detector.detect(video).catch(() => []) : []
    const text = findCodeClosestToFrame(codes, video, frame)?.rawValue
    if (isOpen && text) onCode(text)
    else setTimeout(scanVideo, scanInterval)
  }
  void scanVideo()

  return {
    stop() {
      isOpen = false
      for (const track of camera.getTracks()) track.stop()
    },
    /** Turns the camera's light on or off. Returns false if the camera has no light. */
    async setTorch(isOn: boolean) {
      const torch = { torch: isOn } as MediaTrackConstraintSet
      const track = camera.getVideoTracks()[0]
      if (!track || !('torch' in track.getCapabilities())) return false
      return track.applyConstraints({ advanced: [torch] }).then(
        () => true,
        () => false,
      )
    },
  }
}

/** Returns the text of the first QR code or barcode in a picture, or undefined if the file contains none. */
export async function readBarcodeFromPicture(picture: Blob) {
  const codes = await detector.detect(picture).catch(() => [])
  return codes[0]?.rawValue
}
