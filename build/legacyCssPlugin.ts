import postcss, { list, type AcceptedPlugin, type Rule } from 'postcss'
import type { Plugin } from 'vite'

/*
 * Conditions for `@supports` that are only true in old web views. `@supports` can't check some features, such as `gap`
 * in a flexbox. Each condition therefore checks another feature that Chrome has supported since the same version.
 */
const lacksFlexGap = 'not (color: revert)' // before Chrome 84
const lacksAspectRatioAndWhere = 'not (aspect-ratio: 1)' // before Chrome 88

/**
 * Replaces `:is(…)` and `:where(…)` in a selector with one selector for each alternative. For example, `.a :is(b, i)`
 * becomes `.a b` and `.a i`.
 */
function expandSelector(selector: string): string[] {
  const match = /:(?:is|where)\(/.exec(selector)
  // Don't expand selectors with `:has`. Web views that lack `:is` also lack `:has`, so they would ignore the result.
  if (!match || selector.includes(':has(')) return [selector]

  const start = match.index + match[0].length
  // Find the end of the parentheses, which can contain further parentheses.
  let end = start
  for (let depth = 1; depth > 0; end++) {
    if (selector[end] === '(') depth++
    if (selector[end] === ')') depth--
  }
  const before = selector.slice(0, match.index)
  const after = selector.slice(end)
  const alternatives = list.comma(selector.slice(start, end - 1))

  return alternatives.flatMap((alternative) => {
    // `.a:is(b)` would become `.ab`.
    const wouldMergeNames = /[^\s>+~]$/.test(before) && /^[a-z*]/i.test(alternative)
    // `.a :is(.b .c)` also matches if `.b` is outside of `.a`, but `.a .b .c` doesn't.
    const wouldChangeMeaning = before && /[\s>+~]/.test(alternative)
    if (wouldMergeNames || wouldChangeMeaning) {
      throw new Error(
        `Old web views don't support the selector "${selector}", and the build can't convert "${alternative}". ` +
          'Write this selector without `:is` or `:where`.',
      )
    }
    return expandSelector(before + alternative + after)
  })
}

/** Parses a shorthand value such as `1px 2px`, and returns the length for each of the four sides. */
function parseSideLengths(value: string) {
  const [top = '0', right = top, bottom = top, left = right] = list.space(value)
  return { top, right, bottom, left }
}

/** The declarations of a CSS rule, keyed by property. */
type Declarations = Record<string, string | undefined>

/** Returns a selector list that combines each selector of a rule with each of the suffixes, such as `>*`. */
type SelectorBuilder = (...suffixes: string[]) => string

/** Creates CSS that replaces the `gap` of a flexbox with margins. */
function createGapFallback(declarations: Declarations, select: SelectorBuilder) {
  const [rowGap = '0', columnGap = rowGap] = list.space(declarations.gap!)

  // Plain text can't have a margin, so add the margin to an icon beside the text. `:only-child` matches such an icon,
  // because text isn't an element. Arrows ("caret") come after the text, and all other icons before it.
  if (declarations['flex-direction'] === 'column') {
    return `${select('>*+*')} { margin-top: ${rowGap} }
      ${select('>.i:only-child', '>.lm-tile:only-child')} { margin-bottom: ${rowGap} }`
  }
  if (declarations['flex-wrap'] !== 'wrap') {
    return `${select('>*+*', '>[class*=caret]:only-child')} { margin-left: ${columnGap} }
      ${select('>.i:only-child:not([class*=caret])')} { margin-right: ${columnGap} }`
  }

  // The items can wrap anywhere, so give each of them a margin at the top and on the left. Reduce the margins of the
  // box by the same lengths, so that the first row and the first column stay in place.
  const margin = parseSideLengths(declarations.margin ?? '0')
  const subtractGap = (length: string, gap: string) => {
    if (length === 'auto') return length
    // `calc` needs a unit for zero.
    return `calc(${length} - ${gap})`.replace(/\b0(?= -|\))/g, '0px')
  }
  const fullWidth = `width: calc(100% + ${columnGap === '0' ? '0px' : columnGap});`
  return `${select('')} {
      margin-top: ${subtractGap(declarations['margin-top'] ?? margin.top, rowGap)};
      margin-left: ${subtractGap(declarations['margin-left'] ?? margin.left, columnGap)};
      ${declarations.width === '100%' ? fullWidth : ''}
    }
    ${select('>*')} { margin-top: ${rowGap}; margin-left: ${columnGap} }`
}

/**
 * Creates CSS that replaces `aspect-ratio`. The start of the animation tells `src/app/polyfills.ts` that there is a new
 * box. The polyfill then measures the width of the box, and sets `--ratio-height`.
 */
function createAspectRatioFallback(ratio: string, select: SelectorBuilder) {
  // With `auto`, a picture has the aspect ratio of its image file, which old web views support.
  const usesImageRatio = ratio.includes('auto')
  const declarations = usesImageRatio
    ? 'height: auto'
    : `height: var(--ratio-height, auto); --ratio: ${ratio}; animation: ratio 1ms`
  return `${select('')} { ${declarations} }`
}

function getDeclarations(rule: Rule) {
  const declarations: Declarations = {}
  for (const node of rule.nodes) if (node.type === 'decl') declarations[node.prop] = node.value
  return declarations
}

/** Replaces `inset` with `top`, `right`, `bottom` and `left`. */
function expandInset(rule: Rule) {
  rule.each((node) => {
    if (node.type !== 'decl' || node.prop !== 'inset') return
    for (const [prop, value] of Object.entries(parseSideLengths(node.value))) node.before({ prop, value })
    node.remove()
  })
}

/**
 * Changes a CSS rule so that it also works in old web views. If new web views need the original rule, adds a second
 * rule that only old ones apply.
 */
function addLegacyCss(rule: Rule) {
  expandInset(rule)
  const declarations = getDeclarations(rule)
  const selectors = rule.selectors.flatMap(expandSelector)
  const select: SelectorBuilder = (...suffixes) =>
    selectors.flatMap((selector) => suffixes.map((suffix) => selector + suffix)).join()

  const ratio = declarations['aspect-ratio']
  const hasAutoHeight = (declarations.height ?? 'auto') === 'auto'
  if (ratio && hasAutoHeight) {
    rule.after(`@supports ${lacksAspectRatioAndWhere} { ${createAspectRatioFallback(ratio, select)} }`)
  }

  const isFlexbox = declarations.display?.includes('flex')
  if (declarations.gap && isFlexbox) {
    rule.after(`@supports ${lacksFlexGap} { ${createGapFallback(declarations, select)} }`)
  }

  if (rule.selector.includes(':where(')) {
    // Keep the original rule for new web views. Selectors in `:where` have no specificity, but the expanded ones do, so
    // they could override other rules.
    rule.after(`@supports ${lacksAspectRatioAndWhere} { ${rule.clone({ selectors })} }`)
  } else {
    rule.selectors = selectors
  }
}

const fallbackPlugin: AcceptedPlugin = {
  postcssPlugin: 'legacy-css',
  Once(root) {
    // Collect the rules first, because `addLegacyCss` adds more rules to the stylesheet.
    const rules: Rule[] = []
    root.walkRules((rule) => void rules.push(rule))
    rules.forEach(addLegacyCss)
  },
}

/** Adds fallbacks for CSS features that old web views lack. The oldest supported version is Chrome 74. */
export function legacyCssPlugin(): Plugin {
  return {
    name: 'legacy-css',
    // Vue's plugin runs before this one, so the selectors of scoped styles already contain their `data-v-…` attributes.
    async transform(code, id) {
      if (!/\.css($|\?)/.test(id)) return undefined
      const { css } = await postcss([fallbackPlugin]).process(code, { from: id })
      return { code: css, map: null }
    },
  }
}
