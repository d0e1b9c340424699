/** Returns whether a syntax node is a call of an API method: `api.group.method(…)`. */
const isApiCall = ({ type, callee }) => type === 'CallExpression' && callee.object?.object?.name === 'api'

/** Returns whether `reply.code` or `{ code }` reads the reply code. `{ ...reply }` copies it, which counts as well. */
const readsCode = ({ type, key, property }) => type === 'RestElement' || (key ?? property)?.name === 'code'

/**
 * Returns whether a variable that contains a reply is used as a whole or for its code, and not only for other fields.
 */
function isCodeReadFrom(variable) {
  return variable.references.some(({ identifier, init }) => {
    const isDeclaration = init
    if (isDeclaration) return false
    const { parent } = identifier
    return parent.type !== 'MemberExpression' || readsCode(parent)
  })
}

/**
 * ESLint rule that reports API calls whose reply code nobody reads. If the server refuses a request, its reply contains
 * no data. Without the code, the app would mistake this for an empty result.
 */
export const requireReplyCodeCheck = {
  create(context) {
    function isCodeChecked({ parent }) {
      if (parent.type === 'MemberExpression') return readsCode(parent)
      if (parent.id?.type === 'ObjectPattern') return parent.id.properties.some(readsCode)
      if (parent.type !== 'VariableDeclarator') return true
      const [replyVariable] = context.sourceCode.getDeclaredVariables(parent)
      return !replyVariable || isCodeReadFrom(replyVariable)
    }
    return {
      AwaitExpression(node) {
        if (!isApiCall(node.argument) || isCodeChecked(node)) return
        const message =
          "Check the reply's `code`, or wrap the call in `withErrorToast`, `retryOnce` or `acceptAnySuccessCode`. Otherwise, a " +
          'refused request looks like an empty result.'
        context.report({ node, message })
      },
    }
  },
}
