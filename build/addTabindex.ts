import {
  createCompoundExpression,
  createSimpleExpression,
  NodeTypes,
  type AttributeNode,
  type DirectiveNode,
  type ExpressionNode,
  type NodeTransform,
  type SourceLocation,
} from '@vue/compiler-core'

/** Roles of elements that the user can tap. */
const tappableRoles = /\b(button|tab|radio|checkbox|switch|link)\b/

/** Elements that need no `tabindex`. Buttons and form fields are always focusable, and a label belongs to a field. */
const skippedTags = ['button', 'input', 'textarea', 'select', 'label']

/** Returns the attribute `tabindex="0"`. */
function createTabindexAttribute(loc: SourceLocation): AttributeNode {
  const value = { type: NodeTypes.TEXT, content: '0', loc } as const
  return { type: NodeTypes.ATTRIBUTE, name: 'tabindex', nameLoc: loc, value, loc }
}

/** Returns the binding `:tabindex="(role) ? 0 : undefined"`. */
function createTabindexBinding(role: ExpressionNode, loc: SourceLocation): DirectiveNode {
  const arg = createSimpleExpression('tabindex', true, loc)
  const exp = createCompoundExpression(['(', role, ') ? 0 : undefined'], role.loc)
  return { type: NodeTypes.DIRECTIVE, name: 'bind', arg, exp, modifiers: [], loc }
}

/**
 * Lets keyboard users reach elements that act as buttons, such as `<a role="button">`. For an element that is only
 * sometimes a button, write `:role="isButton && 'button'"`.
 */
export const addTabindex: NodeTransform = (node) => {
  if (node.type !== NodeTypes.ELEMENT || skippedTags.includes(node.tag)) return

  for (const prop of [...node.props]) {
    if (prop.type === NodeTypes.ATTRIBUTE) {
      const isTappable = prop.name === 'role' && tappableRoles.test(prop.value?.content ?? '')
      if (isTappable) node.props.push(createTabindexAttribute(prop.loc))
      continue
    }

    const isRoleBinding = prop.arg && 'content' in prop.arg && prop.arg.content === 'role'
    if (!isRoleBinding || !prop.exp) continue
    const role = prop.exp
    // Vue would render a `false` role as `role="false"`. With undefined, it leaves out the attribute.
    prop.exp = createCompoundExpression(['(', role, ') || undefined'], role.loc)
    const canBeTappable = tappableRoles.test(prop.loc.source)
    if (canBeTappable) node.props.push(createTabindexBinding(role, prop.loc))
  }
}
