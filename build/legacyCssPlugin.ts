import postcss, { list, type AcceptedPlugin, type Rule } from 'postcss'
import type { Plugin } from 'vite'

/*
 * Conditions for `@supports` that only old web views fulfil. CSS can't test for `gap` in flexbox or for `:where`, so
 * each condition tests for a feature that came with the same Chrome version.
 */
const lacksFlexGap = 'not (color: revert)' // before Chrome 84
const lacksAspectRatioAndWhere = 'not (aspect-ratio: 1)' // before Chrome 88

/**
 * Replaces `:is(…)` and `:where(…)` in a selector with one selector for each alternative. For example, `.a :is(b, i)`
 * becomes `.a b` and `.a i`.
 */
function expandSelector(selector: string): string[] {
  const match = /:(?:is|where)\(/.exec(selector)
  // Web views that lack `:is` also lack `:has`, so they ignore a selector with `:has` in any case.
  if (!match || selector.includes(':has(')) return [selector]

  const start = match.index + match[0].length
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

/** Parses a shorthand value with one to four lengths, such as `1px 2px`. */
function parseSides(value: string) {
  const [top = '0', right = top, bottom = top, left = right] = list.space(value)
  return { top, right, bottom, left }
}

/** The declarations of a CSS rule, keyed by property. */
type Declarations = Record<string, string | undefined>

/** Returns the rule's selectors with a suffix such as `>*`. With several suffixes, it combines each selector with each. */
type SelectorBuilder = (...suffixes: string[]) => string

/** Creates CSS that replaces the `gap` of a flexbox with margins. */
function createGapFallback(declarations: Declarations, select: SelectorBuilder) {
  const [rowGap = '0', columnGap = rowGap] = list.space(declarations.gap!)

  // Text has no margin. If a box contains an icon and text, `:only-child` matches the icon, which gets the margin
  // instead. The icon stands before the text, except for arrows ("caret").
  if (declarations['flex-direction'] === 'column') {
    return `${select('>*+*')} { margin-top: ${rowGap} }
      ${select('>.i:only-child', '>.lm-tile:only-child')} { margin-bottom: ${rowGap} }`
  }
  if (declarations['flex-wrap'] !== 'wrap') {
    return `${select('>*+*', '>[class*=caret]:only-child')} { margin-left: ${columnGap} }
      ${select('>.i:only-child:not([class*=caret])')} { margin-right: ${columnGap} }`
  }

  // Nobody knows where the lines break, so every item gets margins at the top and on the left. Negative margins of the
  // box hide those of the first line and the first column.
  const margin = parseSides(declarations.margin ?? '0')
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

/** Creates CSS for a box with `aspect-ratio`. `src/app/polyfills.ts` measures the box and sets `--ratio-height`. */
function createAspectRatioFallback(ratio: string, select: SelectorBuilder) {
  const height = ratio.includes('auto')
    ? 'height: auto'
    : `height: var(--ratio-height, auto); --ratio: ${ratio}; animation: ratio 1ms`
  return `${select('')} { ${height} }`
}

/** Replaces `inset` with `top`, `right`, `bottom` and `left`. Returns the other declarations of the rule. */
function expandInset(rule: Rule) {
  const declarations: Declarations = {}
  rule.each((node) => {
    if (node.type !== 'decl') return
    if (node.prop !== 'inset') {
      declarations[node.prop] = node.value
      return
    }
    for (const [prop, value] of Object.entries(parseSides(node.value))) node.before({ prop, value })
    node.remove()
  })
  return declarations
}

function addFallbacks(rule: Rule) {
  const declarations = expandInset(rule)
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
    // Selectors in `:where` have no specificity, but the expanded selectors do. New web views therefore keep the
    // original rule. Otherwise, the expanded selectors could override other rules.
    rule.after(`@supports ${lacksAspectRatioAndWhere} { ${rule.clone({ selectors })} }`)
  } else {
    rule.selectors = selectors
  }
}

const fallbackPlugin: AcceptedPlugin = {
  postcssPlugin: 'legacy-css',
  Once(root) {
    // Collect the rules first, because `addFallbacks` adds further ones.
    const rules: Rule[] = []
    root.walkRules((rule) => void rules.push(rule))
    rules.forEach(addFallbacks)
  },
}

/** Adds fallbacks for CSS features that old web views lack. The oldest supported ones are those of Chrome 74. */
export function legacyCssPlugin(): Plugin {
  return {
    name: 'legacy-css',
    // A Vite plugin runs after Vue has added its `data-v-…` attributes to the selectors of scoped styles.
    async transform(code, id) {
      if (!/\.css($|\?)/.test(id)) return undefined
      const { css } = await postcss([fallbackPlugin]).process(code, { from: id })
      return { code: css, map: null }
    },
  }
}
