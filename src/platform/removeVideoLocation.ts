/** MP4 and QuickTime files consist of boxes. Each box starts with its size and its type, which has four letters. */
interface Box {
  start: number
  end: number
  type: string
}

/** Bytes before the content of a box: the size and the type. Large boxes have eight more bytes for the size. */
const shortHeaderLength = 8
const longHeaderLength = 16

/** Reads the size and type of the box at the position `start`. Returns undefined at the end of the file. */
async function readBoxHeader(video: Blob, start: number): Promise<Box | undefined> {
  const header = new DataView(await new Response(video.slice(start, start + longHeaderLength)).arrayBuffer())
  if (header.byteLength < shortHeaderLength) return undefined
  const type = String.fromCharCode(...[4, 5, 6, 7].map((index) => header.getUint8(index)))
  const shortSize = header.getUint32(0)
  // 0 means that the box extends to the end of the file, and 1 that a 64-bit size follows the type.
  if (shortSize === 0) return { start, end: video.size, type }
  if (shortSize !== 1) return { start, end: start + shortSize, type }
  if (header.byteLength < longHeaderLength) return undefined
  const longSize = Number(header.getBigUint64(shortHeaderLength))
  return { start, end: start + longSize, type }
}

/** Finds the `moov` box, which contains the video's metadata. Doesn't load the frames, which may not fit in memory. */
async function findMetadataBox(video: Blob) {
  let box = await readBoxHeader(video, 0)
  while (box && box.type !== 'moov' && box.end > box.start) box = await readBoxHeader(video, box.end)
  return box?.type === 'moov' ? box : undefined
}

/** Latitude, longitude and sometimes the altitude, such as "+29.5630+106.5516+250.000/". */
const locationPattern = /[+-]\d{2,6}(?:\.\d+)?[+-]\d{3,7}(?:\.\d+)?(?:[+-]\d+(?:\.\d+)?)?\//g

/**
 * Replaces the coordinates in an MP4 or QuickTime video with zeros. Phones save the location where a video was
 * recorded, and other users could read it, because they can download uploaded videos.
 */
export async function removeVideoLocation(video: Blob): Promise<Blob> {
  const box = await findMetadataBox(video)
  if (!box) return video
  const bytes = new Uint8Array(await new Response(video.slice(box.start, box.end)).arrayBuffer())
  // This encoding converts each byte to one character, so an index in `text` is also an index in `bytes`.
  const text = new TextDecoder('latin1').decode(bytes)
  const locations = [...text.matchAll(locationPattern)]
  if (!locations.length) return video
  for (const { index, 0: location } of locations) {
    const zeros = location.replace(/\d/g, '0')
    bytes.set(new TextEncoder().encode(zeros), index)
  }
  return new Blob([video.slice(0, box.start), bytes, video.slice(box.end)], { type: video.type })
}
