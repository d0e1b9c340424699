/**
 * What the oldest web views lack that the app runs on. What they have stays as it is. The lint names whatever else came
 * later than they did: it belongs here, or is written another way.
 */
function bring<On extends object>(on: On, methods: Record<string, (this: On, ...given: never[]) => unknown>) {
  for (const [name, value] of Object.entries(methods)) {
    if (!(name in on)) Object.defineProperty(on, name, { value, configurable: true, writable: true })
  }
}

function at(this: ArrayLike<unknown>, index = 0) {
  const whole = Math.trunc(index) || 0
  return this[whole < 0 ? this.length + whole : whole]
}

type Test = (value: unknown, index: number, all: readonly unknown[]) => unknown

bring(Array.prototype as unknown[], {
  at,
  findLast(fits: Test) {
    return this[this.findLastIndex(fits)]
  },
  findLastIndex(fits: Test) {
    let index = this.length - 1
    while (index >= 0 && !fits(this[index], index, this)) index--
    return index
  },
  toReversed() {
    return [...this].reverse()
  },
  toSorted(order?: (one: unknown, other: unknown) => number) {
    return [...this].sort(order)
  },
  toSpliced(...change: [number]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with(index: number, value: unknown) {
    const copy = [...this]
    copy[index < 0 ? copy.length + index : index] = value
    return copy
  },
})

bring(String.prototype, {
  at(index?: number) {
    return at.call(this, index)
  },
  replaceAll(wanted: string | RegExp, by: string) {
    const every = () => new RegExp(String(wanted).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'g')
    return this.replace(wanted instanceof RegExp ? wanted : every(), by)
  },
})

bring(Object, { hasOwn: (record: object, key: PropertyKey) => Object.prototype.hasOwnProperty.call(record, key) })

bring(Promise, {
  allSettled: (all: Iterable<unknown>) =>
    Promise.all(
      Array.from(all, (one) =>
        Promise.resolve(one).then(
          (value) => ({ status: 'fulfilled', value }),
          (reason) => ({ status: 'rejected', reason }),
        ),
      ),
    ),
})

bring(AbortSignal, {
  timeout(time: number) {
    const stop = new AbortController()
    setTimeout(() => stop.abort(), time)
    return stop.signal
  },
})

bring(URL, {
  canParse(address: string, base?: string) {
    try {
      return Boolean(new URL(address, base))
    } catch {
      return false
    }
  },
})

bring(Blob.prototype, {
  arrayBuffer() {
    return new Response(this).arrayBuffer()
  },
  text() {
    return new Response(this).text()
  },
})

bring(Element.prototype, {
  replaceChildren(...nodes: (Node | string)[]) {
    this.textContent = ''
    this.append(...nodes)
  },
})

if (!CSS.supports('aspect-ratio', '1')) {
  const widths = new ResizeObserver((boxes) => {
    for (const { target } of boxes as { target: Element & { offsetWidth?: number; style?: CSSStyleDeclaration } }[]) {
      const [across = 1, down = 1] = getComputedStyle(target).getPropertyValue('--ratio').split('/').map(Number)
      target.style?.setProperty('--ratio-height', `${((target.offsetWidth ?? 0) / across) * down}px`)
    }
  })
  // The styles for them begin one on each such box.
  addEventListener('animationstart', ({ animationName, target }) => {
    if (animationName === 'ratio') widths.observe(target as Element)
  })
}

bring(CanvasRenderingContext2D.prototype, {
  /** With one radius for all corners. */
  roundRect(x: number, y: number, width: number, height: number, radius: number) {
    const [right, bottom] = [x + width, y + height]
    const most = Math.min(radius, width / 2, height / 2)
    this.moveTo(x + most, y)
    this.arcTo(right, y, right, bottom, most)
    this.arcTo(right, bottom, x, bottom, most)
    this.arcTo(x, bottom, x, y, most)
    this.arcTo(x, y, right, y, most)
    this.closePath()
  },
})
