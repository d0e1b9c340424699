import type { DoorFinish, DoorShape } from './drawDoor.ts'

/** Background colours of pictures. */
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

// The functions below return paths for the sample data. `drawPicture` creates the picture when the app loads the path.
// Drawings have the names of the Fluent emoji set, such as "honey-pot" or "articulated-lorry".

/** A drawing on a coloured background. */
export const getPicturePath = (drawing: string, tint: Tint) => `/pic/${drawing}.${tint}.svg`

/** A drawing on a transparent background. */
export const getCutOutPath = (drawing: string) => `/pic/${drawing}.svg`

/** A door in a room: `getDoorPicturePath('panels', 'oak')`. */
export const getDoorPicturePath = (shape: DoorShape, finish: DoorFinish) => `/door/${shape}.${finish}.svg`

/** A user's avatar: `getAvatarPath('woman-farmer-light', 'green')`. */
export const getAvatarPath = (drawing: string, tint: Tint) => `/face/${drawing}.${tint}.svg`

/** A coloured tile with a line icon from the Phosphor set, for menus. */
export const getIconTilePath = (icon: string, tint: Tint) => `/tile/${icon}.${tint}.svg`

/** A line icon from the Phosphor set without a background. The icon is white if no tint is given. */
export const getLineIconPath = (icon: string, tint?: Tint) => `/line/${icon}${tint ? `.${tint}` : ''}.svg`

/** A rubber stamp for coupons and notices, such as "expired". */
export const getStampPath = (text: string, tint: Tint) => `/stamp/${encodeURIComponent(text)}.${tint}.svg`

export const getQrCodePath = (text: string) => `/qr/${encodeURIComponent(text)}.svg`

/** A shop window with up to three drawings side by side: `getShopWindowPath('jar.beans.egg', 'sand')`. */
export const getShopWindowPath = (drawings: string, tint: Tint) => `/display/${drawings}.${tint}.svg`

/**
 * Creates a function for pictures with a title, a text and up to two drawings. Separate the names of the drawings with
 * "." and begin with the one in front. Use at most 12 characters per text, because longer texts get a smaller font.
 */
const createScenePathFunction = (scene: string) => (title: string, text: string, drawings: string, tint: Tint) =>
  `/${scene}/${encodeURIComponent(title)}/${encodeURIComponent(text)}/${drawings}.${tint}.svg`

/** An advertisement in the format 3:1. */
export const getBannerPath = createScenePathFunction('banner')
/** An advertisement in the format 3:1 with larger text, for two banners side by side. */
export const getHalfBannerPath = createScenePathFunction('half')
/** An advertisement for the home page, in the format 5:3. The search bar and the first card cover its edges. */
export const getHomeBannerPath = createScenePathFunction('hero')
/** An advertisement as high as a card in a product list. */
export const getPosterPath = createScenePathFunction('poster')
/** The advertisement that the app shows when it starts. */
export const getStartAdPath = createScenePathFunction('start')
/** The background of a whole page that has buttons at the bottom. */
export const getPageBackgroundPath = createScenePathFunction('screen')
/** A page of a brochure. */
export const getBrochurePagePath = createScenePathFunction('flyer')
