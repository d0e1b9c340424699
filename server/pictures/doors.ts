/** Colours of a door: its leaf, the edge of its panels, its frame. */
const finishes = {
  oak: ['#d9ab72', '#b98446', '#c2914f'],
  walnut: ['#7d5036', '#5a3620', '#693f28'],
  elm: ['#a9763f', '#7f5526', '#8f6231'],
  white: ['#fbfaf7', '#d9d3c8', '#efebe3'],
  green: ['#6f9c93', '#4f7d74', '#5d8b82'],
  steel: ['#53627a', '#38455a', '#445269'],
  copper: ['#a85f3c', '#7a3f24', '#8f4e30'],
} as const
export type Finish = keyof typeof finishes
/**
 * `Object.hasOwn` ignores inherited keys, so a name from a path such as `constructor` doesn't pass
 * as a finish.
 */
export const isFinish = (name: string | undefined): name is Finish => Object.hasOwn(finishes, name ?? '')

/**
 * Measured from the top left corner of the leaf, because `doorIn` draws panels inside the group
 * that it moves to (200, 80).
 */
type Panel = [x: number, y: number, width: number, height: number]
/** Where a leaf of 300 by 540 is set off. */
const panels = {
  panels: [
    [40, 50, 184, 250],
    [40, 350, 184, 140],
  ],
  bars: [
    [60, 0, 6, 540],
    [66, 130, 234, 6],
    [66, 265, 234, 6],
    [66, 400, 234, 6],
  ],
  plain: [[150, 0, 5, 540]],
  double: [
    [24, 46, 102, 200],
    [24, 290, 102, 200],
    [174, 46, 102, 200],
    [174, 290, 102, 200],
    [147, 0, 6, 540],
  ],
} satisfies Record<string, Panel[]>
export type DoorShape = keyof typeof panels
export const isShape = (name: string | undefined): name is DoorShape => Object.hasOwn(panels, name ?? '')

/** A door where it belongs: in a room, closed. */
export function doorIn(shape: DoorShape, finish: Finish) {
  const [leaf, edge, frame] = finishes[finish]
  // Lays a smaller rectangle in the leaf's colour over each edge-coloured one, which leaves a rim
  // of 6 left, 7 above and 3 on the other sides. For `[40, 50, 184, 250]`, the inner one starts at
  // (46, 57) and measures 175 by 240. Strips stay solid: at a width of 6, `width - 9` would be
  // negative and break the path.
  const set = panels[shape].map(
    ([x, y, width, height]) =>
      `<path fill="${edge}" d="M${x} ${y}h${width}v${height}h-${width}z"/>${
        width > 20 && height > 20
          ? `<path fill="${leaf}" d="M${x + 6} ${y + 7}h${width - 9}v${height - 10}h-${width - 9}z"/>`
          : ''
      }`,
  )
  // A double door has a handle on either side of its middle strip, which covers 147 to 153.
  const handle = shape === 'double' ? 'M132 262h9v56h-9zM159 262h9v56h-9z' : 'M268 250h12v60h-12zM236 266h40v9h-40z'
  // SVG paints in document order, so the room comes first and the handle last. The leaf ends at 80
  // + 540 = 620, where the floor begins; change these numbers together.
  return `<defs><linearGradient id="wall" x2="1" y2="1"><stop stop-color="#f9f4ec"/><stop offset="1" stop-color="#e8dccb"/></linearGradient>
<linearGradient id="light" x2="1" y2=".4"><stop stop-color="#fff" stop-opacity=".22"/><stop offset="1" stop-opacity=".1"/></linearGradient></defs>
<path fill="url(#wall)" d="M0 0h700v620H0z"/><path fill="#d3b48a" d="M0 620h700v80H0z"/><path fill="#fdfbf7" d="M0 594h700v26H0z"/><path fill="#8a6a42" opacity=".35" d="M170 620h360l40 26H130z"/>
<path fill="${frame}" d="M172 52h356v568H172z"/><path fill="${edge}" d="M194 74h312v546H194z"/>
<g transform="translate(200 80)"><path fill="${leaf}" d="M0 0h300v540H0z"/>${set.join('')}<path fill="url(#light)" d="M0 0h300v540H0z"/><path fill="#2b2e33" d="${handle}"/></g>`
}
