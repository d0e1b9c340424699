import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { checkPermission } from './permission'

prepareZXingModule({ overrides: { locateFile: () => wasm } })
const detector = new BarcodeDetector({ formats: ['qr_code', 'ean_13', 'ean_8'] })

const pause = 120

/**
 * Shows the camera in a video and reads codes from it, until `stop`. Fails when there is no camera,
 * or none for this app.
 */
export async function openCodeReader(video: HTMLVideoElement, found: (text: string) => void) {
  if (!(await checkPermission('camera'))) throw new Error('refused')
  const camera = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  })
  let open = true
  video.srcObject = camera

  async function look() {
    if (!open) return
    // Without its first picture a video can't be read yet.
    const codes = video.readyState < video.HAVE_CURRENT_DATA ? [] : await detector.detect(video).catch(() => [])
    const text = codes[0]?.rawValue
    if (open && text) found(text)
    else setTimeout(look, pause)
  }
  void look()

  return {
    stop() {
      open = false
      for (const track of camera.getTracks()) track.stop()
    },
    /** Turns the torch on or off; false when the camera has none. */
    async setTorch(on: boolean) {
      const torch = { torch: on } as MediaTrackConstraintSet
      const track = camera.getVideoTracks()[0]
      if (!track || !('torch' in track.getCapabilities())) return false
      return track.applyConstraints({ advanced: [torch] }).then(
        () => true,
        () => false,
      )
    },
  }
}

/** The first code in a picture; nothing when there is none, or it is no picture. */
export async function readCodeFromPicture(picture: Blob) {
  const codes = await detector.detect(picture).catch(() => [])
  return codes[0]?.rawValue
}
