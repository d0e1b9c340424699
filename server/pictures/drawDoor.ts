type Colours = readonly [leaf: string, panelEdge: string, frame: string]

/** Door finishes, such as a type of wood or paint, with the colours of the door leaf, its edges and the frame. */
const finishes = {
  oak: ['#d9ab72', '#b98446', '#c2914f'],
  walnut: ['#7d5036', '#5a3620', '#693f28'],
  elm: ['#a9763f', '#7f5526', '#8f6231'],
  white: ['#fbfaf7', '#d9d3c8', '#efebe3'],
  green: ['#6f9c93', '#4f7d74', '#5d8b82'],
  steel: ['#53627a', '#38455a', '#445269'],
  copper: ['#a85f3c', '#7a3f24', '#8f4e30'],
} as const satisfies Record<string, Colours>
export type DoorFinish = keyof typeof finishes

export const isDoorFinish = (name: string | undefined): name is DoorFinish => Object.hasOwn(finishes, name ?? '')

type Panel = [x: number, y: number, width: number, height: number]
/** The panels and bars of each door. The door leaf is 300 units wide and 540 high. */
const panelsByShape = {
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
export type DoorShape = keyof typeof panelsByShape

export const isDoorShape = (name: string | undefined): name is DoorShape => Object.hasOwn(panelsByShape, name ?? '')

/** Draws a door panel with a dark edge. Very thin panels are drawn as dark bars. */
function drawDoorPanel([x, y, width, height]: Panel, [leafColour, edgeColour]: Colours) {
  const edge = `<path fill="${edgeColour}" d="M${x} ${y}h${width}v${height}h-${width}z"/>`
  const isBar = width <= 20 || height <= 20
  if (isBar) return edge
  // The surface is smaller than the panel, so that the dark edge stays visible.
  const surface = `<path fill="${leafColour}" d="M${x + 6} ${y + 7}h${width - 9}v${height - 10}h-${width - 9}z"/>`
  return edge + surface
}

/** Draws a closed door in a room. Returns the content of an SVG file that is 700 units wide and high. */
export function drawDoor(shape: DoorShape, finish: DoorFinish) {
  const colours = finishes[finish]
  const [leafColour, edgeColour, frameColour] = colours
  const panels = panelsByShape[shape].map((panel) => drawDoorPanel(panel, colours))
  const twoHandlesInTheMiddle = 'M132 262h9v56h-9zM159 262h9v56h-9z'
  const handleOnTheRight = 'M268 250h12v60h-12zM236 266h40v9h-40z'
  const handles = shape === 'double' ? twoHandlesInTheMiddle : handleOnTheRight
  return `<defs><linearGradient id="wall" x2="1" y2="1"><stop stop-color="#f9f4ec"/><stop offset="1" stop-color="#e8dccb"/></linearGradient>
<linearGradient id="light" x2="1" y2=".4"><stop stop-color="#fff" stop-opacity=".22"/><stop offset="1" stop-opacity=".1"/></linearGradient></defs>
<path fill="url(#wall)" d="M0 0h700v620H0z"/><path fill="#d3b48a" d="M0 620h700v80H0z"/><path fill="#fdfbf7" d="M0 594h700v26H0z"/><path fill="#8a6a42" opacity=".35" d="M170 620h360l40 26H130z"/>
<path fill="${frameColour}" d="M172 52h356v568H172z"/><path fill="${edgeColour}" d="M194 74h312v546H194z"/>
<g transform="translate(200 80)"><path fill="${leafColour}" d="M0 0h300v540H0z"/>${panels.join('')}<path fill="url(#light)" d="M0 0h300v540H0z"/><path fill="#2b2e33" d="${handles}"/></g>`
}
