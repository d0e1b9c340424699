import type { DoorShape, Finish } from './doors.ts'

/** The grounds that pictures stand on. */
export const tints = {
  red: '#ffdfd6',
  amber: '#ffe9c2',
  green: '#dcf0d8',
  blue: '#d9e6fb',
  teal: '#d3eeec',
  violet: '#e6dffa',
  pink: '#ffdde6',
  sand: '#efe5d6',
} as const
export type Tint = keyof typeof tints

/**
 * Stored paths of pictures that the server draws, as records keep them. Names of drawings are those
 * of the Fluent emoji set, such as "honey-pot" or "articulated-lorry".
 */
export const getPicturePath = (drawing: string, tint: Tint) => `/pic/${drawing}.${tint}.svg`

/** The drawing alone, without a ground. */
export const getCutOutPath = (drawing: string) => `/pic/${drawing}.svg`

/** A door in a room: `door('panels', 'oak')`. */
export const getDoorPicturePath = (shape: DoorShape, finish: Finish) => `/door/${shape}.${finish}.svg`

/** Somebody's portrait: `face('woman-farmer-light', 'green')`. */
export const getAvatarPath = (drawing: string, tint: Tint) => `/face/${drawing}.${tint}.svg`

/** A coloured tile with a line icon of the Phosphor set, for menus. */
export const getIconTilePath = (icon: string, tint: Tint) => `/tile/${icon}.${tint}.svg`

/** A line icon alone, for small entries: white without a tint. */
export const getLineIconPath = (icon: string, tint?: Tint) => `/line/${icon}${tint ? `.${tint}` : ''}.svg`

/** A rubber stamp on a card that is no longer good. */
export const getStampPath = (words: string, tint: Tint) => `/stamp/${encodeURIComponent(words)}.${tint}.svg`

export const getQrCodePath = (text: string) => `/qr/${encodeURIComponent(text)}.svg`

/** Three things side by side, as in a shop's window: `display('jar.beans.egg', 'sand')`. */
export const getShopWindowPath = (drawings: string, tint: Tint) => `/display/${drawings}.${tint}.svg`

/** A picture with words (12 signs at most) and up to two drawings, the front one first. */
const scene = (kind: string) => (title: string, text: string, drawings: string, tint: Tint) =>
  `/${kind}/${encodeURIComponent(title)}/${encodeURIComponent(text)}/${drawings}.${tint}.svg`

/** Three to one, for advertisements. */
export const getBannerPath = scene('banner')
/** The same for two of them side by side. */
export const getHalfBannerPath = scene('half')
/** Five to three, for the home tab, whose search line and first card lie on its edges. */
export const getHomeBannerPath = scene('hero')
/** As high as a card in a list of goods. */
export const getPosterPath = scene('poster')
/** For the advertisement that greets people when the app starts. */
export const getStartAdPath = scene('start')
/** Behind a whole page with buttons at its foot. */
export const getPageBackgroundPath = scene('screen')
/** A page of a brochure. */
export const getBrochurePagePath = scene('flyer')
