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

// The functions below return paths of pictures for the sample data. When the app loads such a path, `drawPicture` draws
// the picture. Each drawing is an emoji from the Fluent set, such as "honey-pot" or "articulated-lorry".

/** Path of a drawing on a coloured background: `getPicturePath('honey-pot', 'amber')`. */
export const getPicturePath = (drawing: string, tint: Tint) => `/pic/${drawing}.${tint}.svg`

/** Path of a drawing on a transparent background. */
export const getTransparentPicturePath = (drawing: string) => `/pic/${drawing}.svg`

/** Path of a picture of a door in a room: `getDoorPicturePath('panels', 'oak')`. */
export const getDoorPicturePath = (shape: DoorShape, finish: DoorFinish) => `/door/${shape}.${finish}.svg`

/** Path of a user's avatar: `getAvatarPath('woman-farmer-light', 'green')`. */
export const getAvatarPath = (drawing: string, tint: Tint) => `/face/${drawing}.${tint}.svg`

/** Path of a coloured tile with a line icon from the Phosphor set, for menus. */
export const getIconTilePath = (icon: string, tint: Tint) => `/tile/${icon}.${tint}.svg`

/** Path of a line icon from the Phosphor set, without a background. The icon is white if no tint is given. */
export const getLineIconPath = (icon: string, tint?: Tint) => `/line/${icon}${tint ? `.${tint}` : ''}.svg`

/** Path of a picture of a rubber stamp with a word, such as "expired", for coupons and notices. */
export const getStampPath = (text: string, tint: Tint) => `/stamp/${encodeURIComponent(text)}.${tint}.svg`

export const getQrCodePath = (text: string) => `/qr/${encodeURIComponent(text)}.svg`

/** Path of a picture with up to three drawings side by side: `getShopWindowPath('jar.beans.egg', 'sand')`. */
export const getShopWindowPath = (drawings: string, tint: Tint) => `/display/${drawings}.${tint}.svg`

/**
 * Creates a function that returns the path of an advertisement with a title, a line of text and up to two drawings:
 *
 *     getBannerPath('New rice', 'Milled today', 'sheaf-of-rice.jar', 'green')
 *
 * The first drawing is in front of the second one. Lines of more than 12 characters get a smaller font.
 */
const createScenePathFunction = (scene: string) => (title: string, text: string, drawings: string, tint: Tint) =>
  `/${scene}/${encodeURIComponent(title)}/${encodeURIComponent(text)}/${drawings}.${tint}.svg`

/** Path of a wide advertisement. Its width is three times its height. */
export const getBannerPath = createScenePathFunction('banner')
/** Path of an advertisement that takes up half the width of the page. It has larger text than a banner. */
export const getHalfBannerPath = createScenePathFunction('half')
/** Path of a large advertisement at the top of the home page, partly covered by the search bar and the first card. */
export const getHomeBannerPath = createScenePathFunction('hero')
/** Path of an advertisement for a product list. It is as tall as a product card. */
export const getPosterPath = createScenePathFunction('poster')
/** Path of an advertisement that the app shows when it starts. */
export const getStartAdPath = createScenePathFunction('start')
/** Path of a background for a whole page. It leaves room for buttons at the bottom. */
export const getPageBackgroundPath = createScenePathFunction('screen')
/** Path of a brochure page. */
export const getBrochurePagePath = createScenePathFunction('flyer')
