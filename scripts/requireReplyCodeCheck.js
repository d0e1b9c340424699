/** Returns whether a syntax node is a call of an API method: `api.group.method(…)`. */
const isApiCall = ({ type, callee }) => type === 'CallExpression' && callee.object?.object?.name === 'api'

/**
 * Returns whether `reply.code`, or a destructured field such as `{ code }`, reads the reply's code. `{ ...fields }`
 * also counts, because `fields` contains the code.
 */
const readsCode = ({ type, key, property }) => type === 'RestElement' || (key ?? property)?.name === 'code'

/**
 * Returns whether the app checks the reply in a variable. It must read the reply's code or pass on the whole reply.
 */
function isReplyVariableChecked(variable) {
  return variable.references.some(({ identifier, init }) => {
    const isDeclaration = init
    if (isDeclaration) return false
    const { parent } = identifier
    return parent.type !== 'MemberExpression' || readsCode(parent)
  })
}

/**
 * ESLint rule that reports API calls if the app ignores the reply's code. If the server refuses a request, its reply
 * contains no data. The app would mistake this for an empty result.
 */
export const requireReplyCodeCheck = {
  create(context) {
    function isCodeChecked({ parent }) {
      // (await api.group.method()).code
      if (parent.type === 'MemberExpression') return readsCode(parent)
      // const { code } = await api.group.method()
      if (parent.id?.type === 'ObjectPattern') return parent.id.properties.some(readsCode)
      // The whole reply is returned or passed to a function, which can check the code.
      if (parent.type !== 'VariableDeclarator') return true
      // const reply = await api.group.method()
      const [replyVariable] = context.sourceCode.getDeclaredVariables(parent)
      return !replyVariable || isReplyVariableChecked(replyVariable)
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
