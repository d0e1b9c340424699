import postcss, { list, type AcceptedPlugin, type ChildNode, type Rule } from 'postcss'
import type { Plugin } from 'vite'

/** Says what `:is(…)` and `:where(…)` say, one selector for each of their words. */
function plainly(selector: string): string[] {
  const found = /:(?:is|where)\(/.exec(selector)
  // What stands within ":has" is of no use to old web views anyway.
  if (!found || selector.includes(':has(')) return [selector]
  const begin = found.index + found[0].length
  let end = begin
  for (let depth = 1; depth; end++) depth += Number(selector[end] === '(') - Number(selector[end] === ')')
  const [before, after] = [selector.slice(0, found.index), selector.slice(end)]
  return list.comma(selector.slice(begin, end - 1)).flatMap((word) => {
    if ((/[^\s>+~]$/.test(before) && /^[a-z*]/i.test(word)) || (before && /[\s>+~]/.test(word)))
      throw new Error(`${selector}: older web views need "${word}" to be written out`)
    return plainly(before + word + after)
  })
}

/** Before Chrome 84, and before Chrome 88: by what came with the same version. */
const noGap = 'not (color: revert)'
const noRatio = 'not (aspect-ratio: 1)'

/** `top`, `right`, `bottom`, `left` of "1px 2px". */
function sides(value: string) {
  const [top, right = top, bottom = top, left = right] = list.space(value)
  return { top: top!, right: right!, bottom: bottom!, left: left! }
}

type Values = Record<string, string>

/** Margins that stand for the `gap` between flexible boxes: for the box itself, and for what is in it. */
function margins(own: Values): [part: string, values: Values][] {
  const [down = '0', across = down] = list.space(own.gap!)
  if (own['flex-wrap'] !== 'wrap') {
    return [[' > * + *', own['flex-direction'] === 'column' ? { 'margin-top': down } : { 'margin-left': across }]]
  }
  // Each row begins with a margin, too: the box makes up for it.
  const margin = sides(own.margin ?? '0')
  const less = (side: 'top' | 'left', gap: string) =>
    `calc(${(own[`margin-${side}`] ?? margin[side]).replace(/^0$/, '0px')} - ${gap.replace(/^0$/, '0px')})`
  return [
    ['', { 'margin-top': less('top', down), 'margin-left': less('left', across) }],
    [' > *', { 'margin-top': down, 'margin-left': across }],
  ]
}

/**
 * Writes the styles so that web views since Chrome 74 know them, beside what newer ones take. `src/app/missing.ts`
 * does the part of `aspect-ratio` that styles can't.
 */
const write: AcceptedPlugin = {
  postcssPlugin: 'older',
  Once(root, { AtRule, Rule: NewRule, Declaration }) {
    const rules: Rule[] = []
    root.walkRules((rule) => {
      if (rule.parent?.type !== 'atrule' || !('name' in rule.parent) || !/keyframes$/.test(String(rule.parent.name)))
        rules.push(rule)
    })
    for (const rule of rules) {
      let last: ChildNode = rule
      /** Only for those that lack something. */
      const add = (lack: string, selectors: string[], values: Values) => {
        const block = new AtRule({ name: 'supports', params: lack })
        const nodes = Object.entries(values).map(([prop, value]) => new Declaration({ prop, value }))
        block.append(new NewRule({ selectors, nodes }))
        last.after(block)
        last = block
      }
      const own: Values = {}
      rule.each((node) => {
        if (node.type !== 'decl') return
        if (node.prop === 'inset') {
          for (const [prop, value] of Object.entries(sides(node.value))) node.before({ prop, value })
          node.remove()
        } else own[node.prop] = node.value
      })
      const selectors = rule.selectors.flatMap(plainly)
      const within = (part: string) => selectors.map((selector) => selector + part)
      if (rule.selector.includes(':where(')) add(noRatio, selectors, own)
      else rule.selectors = selectors
      if (own.gap && own.display?.includes('flex')) {
        for (const [part, values] of margins(own)) add(noGap, within(part), values)
      }
      const ratio = own['aspect-ratio']
      if (ratio && (own.height ?? 'auto') === 'auto') {
        const asWide = { height: 'var(--ratio-height, auto)', '--ratio': ratio, animation: 'ratio 1ms' }
        add(noRatio, selectors, ratio.includes('auto') ? { height: 'auto' } : asWide)
      }
    }
  },
}

export function older(): Plugin {
  return {
    name: 'older',
    // After the styles of a component have been tied to it.
    async transform(code, id) {
      if (!/\.css($|\?)/.test(id)) return undefined
      return { code: (await postcss([write]).process(code, { from: id })).css, map: null }
    },
  }
}
