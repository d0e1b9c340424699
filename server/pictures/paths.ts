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

// The functions below return paths for pictures in the sample data. `drawPicture` draws the picture when the app loads
// its path. Drawings are emojis from the Fluent set, such as "honey-pot" or "articulated-lorry".

/** Path of a drawing on a coloured background. */
export const getPicturePath = (drawing: string, tint: Tint) => `/pic/${drawing}.${tint}.svg`

/** Path of a drawing on a transparent background. */
export const getTransparentPicturePath = (drawing: string) => `/pic/${drawing}.svg`

/** Path of a door in a room: `getDoorPicturePath('panels', 'oak')`. */
export const getDoorPicturePath = (shape: DoorShape, finish: DoorFinish) => `/door/${shape}.${finish}.svg`

/** Path of a user's avatar: `getAvatarPath('woman-farmer-light', 'green')`. */
export const getAvatarPath = (drawing: string, tint: Tint) => `/face/${drawing}.${tint}.svg`

/** Path of a coloured tile with a line icon from the Phosphor set, for menus. */
export const getIconTilePath = (icon: string, tint: Tint) => `/tile/${icon}.${tint}.svg`

/** Path of a line icon from the Phosphor set, without a background. The icon is white if no tint is given. */
export const getLineIconPath = (icon: string, tint?: Tint) => `/line/${icon}${tint ? `.${tint}` : ''}.svg`

/** Path of a rubber stamp with a short text, such as "expired", for coupons and notices. */
export const getStampPath = (text: string, tint: Tint) => `/stamp/${encodeURIComponent(text)}.${tint}.svg`

export const getQrCodePath = (text: string) => `/qr/${encodeURIComponent(text)}.svg`

/** Path of a shop window with up to three drawings side by side: `getShopWindowPath('jar.beans.egg', 'sand')`. */
export const getShopWindowPath = (drawings: string, tint: Tint) => `/display/${drawings}.${tint}.svg`

/**
 * Creates a function that returns paths of pictures with a title, a text and up to two drawings. Separate the drawings
 * with "." and begin with the one in front. Use at most 12 characters per text. Longer texts get a smaller font.
 */
const createScenePathFunction = (scene: string) => (title: string, text: string, drawings: string, tint: Tint) =>
  `/${scene}/${encodeURIComponent(title)}/${encodeURIComponent(text)}/${drawings}.${tint}.svg`

/** Path of an advertisement in the format 3:1. */
export const getBannerPath = createScenePathFunction('banner')
/** Path of an advertisement in the format 3:1. Two of them fit side by side, so the text is larger. */
export const getHalfBannerPath = createScenePathFunction('half')
/** Path of an advertisement in the format 5:3 for the home page. The search bar and the first card cover its edges. */
export const getHomeBannerPath = createScenePathFunction('hero')
/** Path of an advertisement as high as a card in a product list. */
export const getPosterPath = createScenePathFunction('poster')
/** Path of the advertisement that the app shows when it starts. */
export const getStartAdPath = createScenePathFunction('start')
/** Path of a background for a whole page with buttons at the bottom. */
export const getPageBackgroundPath = createScenePathFunction('screen')
/** Path of a brochure page. */
export const getBrochurePagePath = createScenePathFunction('flyer')
