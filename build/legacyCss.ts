import postcss, { list, type AcceptedPlugin, type Rule } from 'postcss'
import type { Plugin } from 'vite'

/** By what came with the same version: before Chrome 84, and before Chrome 88. */
const noGap = 'not (color: revert)'
const noRatio = 'not (aspect-ratio: 1)'

/** Says what `:is(…)` and `:where(…)` say, one selector for each of their words. */
function plainly(selector: string): string[] {
  const found = /:(?:is|where)\(/.exec(selector)
  // Whoever doesn't know them doesn't know ":has" either.
  if (!found || selector.includes(':has(')) return [selector]
  const begin = found.index + found[0].length
  let end = begin
  for (let depth = 1; depth; end++) depth += Number(selector[end] === '(') - Number(selector[end] === ')')
  const [before, after] = [selector.slice(0, found.index), selector.slice(end)]
  return list.comma(selector.slice(begin, end - 1)).flatMap((word) => {
    if ((/[^\s>+~]$/.test(before) && /^[a-z*]/i.test(word)) || (before && /[\s>+~]/.test(word)))
      throw new Error(`${selector}: "${word}" must be written out for older web views`)
    return plainly(before + word + after)
  })
}

/** The four sides of "1px 2px". */
function sides(value: string) {
  const [top = '0', right = top, bottom = top, left = right] = list.space(value)
  return { top, right, bottom, left }
}

type Values = Record<string, string | undefined>

/** What stands for the `gap` between flexible boxes: margins of what is in them. */
function margins(own: Values, within: (...parts: string[]) => string) {
  const [down = '0', across = down] = list.space(own.gap!)
  // A text has no margin, so an icon beside it has one: before the text, unless it is an arrow.
  if (own['flex-direction'] === 'column')
    return `${within('>*+*')} { margin-top: ${down} } ${within('>.i:only-child', '>.lm-tile:only-child')} { margin-bottom: ${down} }`
  if (own['flex-wrap'] !== 'wrap')
    return `${within('>*+*', '>[class*=caret]:only-child')} { margin-left: ${across} }
      ${within('>.i:only-child:not([class*=caret])')} { margin-right: ${across} }`
  // Each row begins with a margin, too: the box makes up for it.
  const margin = sides(own.margin ?? '0')
  const less = (length: string, gap: string) =>
    length === 'auto' ? length : `calc(${length} - ${gap})`.replace(/\b0(?= -|\))/g, '0px')
  return `${within('')} {
      margin-top: ${less(own['margin-top'] ?? margin.top, down)};
      margin-left: ${less(own['margin-left'] ?? margin.left, across)};
      ${own.width === '100%' ? `width: calc(100% + ${across === '0' ? '0px' : across});` : ''}
    }
    ${within('>*')} { margin-top: ${down}; margin-left: ${across} }`
}

function write(rule: Rule) {
  const own: Values = {}
  rule.each((node) => {
    if (node.type !== 'decl') return
    if (node.prop === 'inset') {
      for (const [prop, value] of Object.entries(sides(node.value))) node.before({ prop, value })
      node.remove()
    } else own[node.prop] = node.value
  })
  const selectors = rule.selectors.flatMap(plainly)
  const within = (...parts: string[]) => selectors.flatMap((selector) => parts.map((part) => selector + part)).join()

  const ratio = own['aspect-ratio']
  if (ratio && (own.height ?? 'auto') === 'auto') {
    // `src/app/polyfills.ts` measures the box, and says how high it is.
    const high = `height: var(--ratio-height, auto); --ratio: ${ratio}; animation: ratio 1ms`
    rule.after(`@supports ${noRatio} { ${within('')} { ${ratio.includes('auto') ? 'height: auto' : high} } }`)
  }
  if (own.gap && own.display?.includes('flex')) rule.after(`@supports ${noGap} { ${margins(own, within)} }`)
  // Only there: what stands in `:where` weighs nothing, and would then.
  if (rule.selector.includes(':where(')) rule.after(`@supports ${noRatio} { ${rule.clone({ selectors })} }`)
  else rule.selectors = selectors
}

const writer: AcceptedPlugin = {
  postcssPlugin: 'older',
  Once(root) {
    const rules: Rule[] = []
    root.walkRules((rule) => void rules.push(rule))
    rules.forEach(write)
  },
}

/** Writes the styles so that web views since Chrome 74 know them, too. */
export function legacyCss(): Plugin {
  return {
    name: 'older',
    // After the styles of a component have been tied to it.
    async transform(code, id) {
      if (!/\.css($|\?)/.test(id)) return undefined
      return { code: (await postcss([writer]).process(code, { from: id })).css, map: null }
    },
  }
}
