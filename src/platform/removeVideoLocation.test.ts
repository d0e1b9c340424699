/*
 * Builds miniature MP4 files from boxes, passes them to `removeVideoLocation` and compares the
 * result with a video built the same way from zeroed coordinates. Files without a `moov` box must
 * come back as the same object.
 */
import { expect, test } from 'vitest'
import { removeVideoLocation } from './removeVideoLocation'

const toBytes = (text: string) => new TextEncoder().encode(text)

/** Creates a box of an MP4 file. `hasLongSize` writes its size as a 64-bit number, as phones do for long videos. */
function createBox(type: string, content: string, hasLongSize = false) {
  // The size includes the header, so `ftyp` with the content "isom" has 8 + 4 = 12 bytes.
  const size = (hasLongSize ? 16 : 8) + toBytes(content).length
  const header = new DataView(new ArrayBuffer(hasLongSize ? 16 : 8))
  header.setUint32(0, hasLongSize ? 1 : size)
  toBytes(type).forEach((byte, index) => header.setUint8(4 + index, byte))
  if (hasLongSize) header.setBigUint64(8, BigInt(size))
  return new Blob([header, content])
}

test('removes the coordinates from the metadata of a video, and changes nothing else', async () => {
  // Coordinates in `mdat` must survive, as must "-100+5/", whose second number is too short.
  // "\xff" takes two bytes in UTF-8, so wrongly counted indexes would shift the zeros.
  const createVideo = (android: string, iphone: string) =>
    new Blob(
      [
        createBox('ftyp', 'isom'),
        createBox('mdat', 'picture +29.5630+106.5516/', true),
        createBox('moov', `trak-100+5/\xff${android}, ${iphone}`),
        createBox('free', 'end'),
      ],
      { type: 'video/mp4' },
    )
  const cleaned = await removeVideoLocation(createVideo('+29.5630+106.5516/', '-09.5630-006.5516+250.118/'))
  const expected = createVideo('+00.0000+000.0000/', '-00.0000-000.0000+000.000/')
  expect(await cleaned.text()).toBe(await expected.text())
  expect(cleaned.type).toBe('video/mp4')
})

test.each(['', 'not a video at all', '\0\0\0\0free'])('leaves the file %j unchanged', async (content) => {
  const file = new Blob([content])
  expect(await removeVideoLocation(file)).toBe(file)
})
