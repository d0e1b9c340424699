import type { AttributeNode, DirectiveNode, ExpressionNode, NodeTransform, SourceLocation } from '@vue/compiler-core'

const taps = /\b(button|tab|radio|checkbox|switch|link)\b/
/** These are reached by themselves. A form's label leads to its field. */
const byItself = ['button', 'input', 'textarea', 'select', 'label']

const text = (content: string, loc: SourceLocation) =>
  ({ type: 4, content, isStatic: true, constType: 3, loc }) as ExpressionNode
const around = (before: string, value: ExpressionNode, after: string) =>
  ({ type: 8, children: [before, value, after], loc: value.loc }) as ExpressionNode

/**
 * `<a role="button">` is reached by the tab key, too; `runtime/focus.ts` has its keys tap it. Whatever is a button only at
 * times says `:role="opens && 'button'"`.
 */
export const addTabindex: NodeTransform = (node) => {
  if (node.type !== 1 || byItself.includes(node.tag)) return
  for (const prop of [...node.props]) {
    const { loc } = prop
    if (prop.type === 6 && prop.name === 'role' && taps.test(prop.value?.content ?? '')) {
      const value = { type: 2, content: '0', loc } as const
      node.props.push({ type: 6, name: 'tabindex', nameLoc: loc, value, loc } satisfies AttributeNode)
    }
    if (prop.type !== 7 || !prop.exp || !prop.arg || !('content' in prop.arg) || prop.arg.content !== 'role') continue
    const role = prop.exp
    // Vue would write "false".
    prop.exp = around('(', role, ') || undefined')
    if (!taps.test(prop.loc.source)) continue
    const [arg, exp] = [text('tabindex', loc), around('(', role, ') ? 0 : undefined')]
    node.props.push({ type: 7, name: 'bind', arg, exp, modifiers: [], loc } satisfies DirectiveNode)
  }
}
