/** `api.group.method(…)` */
const asksServer = ({ type, callee }) => type === 'CallExpression' && callee.object?.object?.name === 'api'

/** Without its `code` a refusal is taken for an answer, mostly for "none". */
export const unreadCode = {
  create: (context) => ({
    AwaitExpression(node) {
      const { parent } = node
      if (!asksServer(node.argument)) return
      // A rest element counts as a read, because `{ data, ...rest }` still carries the code along.
      // Destructured properties have a `key` and member accesses a `property`, so one test serves
      // both.
      const isCode = ({ type, key, property }) => type === 'RestElement' || (key ?? property)?.name === 'code'
      const [reply] = parent.type === 'VariableDeclarator' ? context.sourceCode.getDeclaredVariables(parent) : []
      // A bare or returned `await` declares no variable and passes. With `const reply = await
      // api.a.b()`, passing `reply` on whole is enough, but reading only `reply.data` is reported.
      const reads =
        parent.type === 'MemberExpression'
          ? isCode(parent)
          : parent.id?.type === 'ObjectPattern'
            ? parent.id.properties.some(isCode)
            : !reply ||
              reply.references.some(
                ({ identifier, init }) =>
                  !init && (identifier.parent.type !== 'MemberExpression' || isCode(identifier.parent)),
              )
      if (!reads) {
        const message =
          'Look at its `code`, or ask through `withErrorToast`, `retryOnce` or `ignoreCode`: a refusal is no "none".'
        context.report({ node, message })
      }
    },
  }),
}
