type Methods<Target> = Record<string, (this: Target, ...args: never[]) => unknown>

/**
 * Adds methods that the oldest supported web views lack. Keeps the browser's own methods if they exist.
 *
 * A lint rule reports all other features that these web views lack. To use such a feature, add a polyfill to this file.
 */
function addMissingMethods<Target extends object>(target: Target, methods: Methods<Target>) {
  for (const [name, value] of Object.entries(methods)) {
    if (!(name in target)) Object.defineProperty(target, name, { value, configurable: true, writable: true })
  }
}

/** Returns the item at an index. Negative indexes count from the end. */
function getItemAt(this: ArrayLike<unknown>, index = 0) {
  // `|| 0` replaces NaN.
  const integer = Math.trunc(index) || 0
  return this[integer < 0 ? this.length + integer : integer]
}

type Predicate = (value: unknown, index: number, array: readonly unknown[]) => unknown

addMissingMethods(Array.prototype as unknown[], {
  at: getItemAt,
  findLast(predicate: Predicate) {
    return this[this.findLastIndex(predicate)]
  },
  findLastIndex(predicate: Predicate) {
    let index = this.length - 1
    while (index >= 0 && !predicate(this[index], index, this)) index--
    return index
  },
  toReversed() {
    return [...this].reverse()
  },
  toSorted(compare?: (first: unknown, second: unknown) => number) {
    return [...this].sort(compare)
  },
  toSpliced(...args: [number]) {
    const copy = [...this]
    copy.splice(...args)
    return copy
  },
  with(index: number, value: unknown) {
    const copy = [...this]
    copy[index < 0 ? copy.length + index : index] = value
    return copy
  },
})

addMissingMethods(String.prototype, {
  at(index?: number) {
    return getItemAt.call(this, index)
  },
  replaceAll(searchValue: string | RegExp, replacement: string) {
    if (searchValue instanceof RegExp) return this.replace(searchValue, replacement)
    const escapedText = String(searchValue).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
    return this.replace(new RegExp(escapedText, 'g'), replacement)
  },
})

addMissingMethods(Object, {
  hasOwn: (object: object, key: PropertyKey) => Object.prototype.hasOwnProperty.call(object, key),
})

addMissingMethods(Promise, {
  allSettled: (values: Iterable<unknown>) =>
    Promise.all(
      Array.from(values, (item) =>
        Promise.resolve(item).then(
          (value) => ({ status: 'fulfilled', value }),
          (reason) => ({ status: 'rejected', reason }),
        ),
      ),
    ),
})

addMissingMethods(AbortSignal, {
  timeout(milliseconds: number) {
    const controller = new AbortController()
    setTimeout(() => controller.abort(), milliseconds)
    return controller.signal
  },
})

addMissingMethods(URL, {
  canParse(url: string, base?: string) {
    try {
      return Boolean(new URL(url, base))
    } catch {
      return false
    }
  },
})

addMissingMethods(Blob.prototype, {
  arrayBuffer() {
    return new Response(this).arrayBuffer()
  },
  text() {
    return new Response(this).text()
  },
})

addMissingMethods(Element.prototype, {
  replaceChildren(...nodes: (Node | string)[]) {
    this.textContent = ''
    this.append(...nodes)
  },
})

// For web views without `aspect-ratio`, the build adds styles that read an element's height from `--ratio-height`.
// Calculate this height whenever the size of the element changes.
if (!CSS.supports('aspect-ratio', '1')) {
  const resizeObserver = new ResizeObserver((entries) => {
    const elements = entries.map(({ target }) => target as HTMLElement)
    for (const element of elements) {
      const ratio = getComputedStyle(element).getPropertyValue('--ratio')
      const [width = 1, height = 1] = ratio.split('/').map(Number)
      // SVG elements have no `offsetWidth`.
      const actualWidth = element.offsetWidth ?? 0
      element.style?.setProperty('--ratio-height', `${(actualWidth / width) * height}px`)
    }
  })
  // The build also adds an animation called `ratio` to each element with an aspect ratio. When a new element appears,
  // its animation starts and triggers this event.
  addEventListener('animationstart', ({ animationName, target }) => {
    if (animationName === 'ratio') resizeObserver.observe(target as Element)
  })
}

addMissingMethods(CanvasRenderingContext2D.prototype, {
  /** Unlike the browser's method, this one only supports a single radius for all corners. */
  roundRect(x: number, y: number, width: number, height: number, radius: number) {
    const [right, bottom] = [x + width, y + height]
    const cornerRadius = Math.min(radius, width / 2, height / 2)
    this.moveTo(x + cornerRadius, y)
    this.arcTo(right, y, right, bottom, cornerRadius)
    this.arcTo(right, bottom, x, bottom, cornerRadius)
    this.arcTo(x, bottom, x, y, cornerRadius)
    this.arcTo(x, y, right, y, cornerRadius)
    this.closePath()
  },
})
