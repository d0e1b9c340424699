import { readFileSync } from 'node:fs'
import data from '@mdn/browser-compat-data/forLegacyNode'

/** The oldest phones that the app runs on. */
const oldest = { chrome_android: 74, safari_ios: 15 }

const isOld = ({ support }) =>
  Object.entries(oldest).every(([browser, version]) =>
    [support[browser]]
      .flat()
      .some((one) => one?.version_added && !one.flags && parseFloat(one.version_added.replace('≤', '')) <= version),
  )

const later = new Set()
const known = new Set()
// Rare things have methods with names like our own.
const usual =
  /^(Abort|Array|Blob|Canvas|Crypto|DOM|Document|Element|File(?!System)|Form|HTML(?!Fenced)|Headers|Map|Node|Number|Range|Request|Response|Set|String|URL)/
for (const [kind, { __compat, ...members }] of Object.entries({ ...data.api, ...data.javascript.builtins })) {
  if (__compat && !isOld(__compat)) later.add(kind)
  for (const [member, { __compat }] of Object.entries(members)) {
    const name = member.replace('_static', '')
    if (!__compat || isOld(__compat)) known.add(name)
    else if (name !== member || kind === 'Intl') later.add(`${kind}.${name}`)
    else if (usual.test(kind)) later.add(`.${name}`)
  }
}

/** What the app brings along, and the editor's own method of such a name. */
const brought = [
  'getHTML',
  ...[...readFileSync('src/app/polyfills.ts', 'utf8').matchAll(/^ {2}(\w+)[(:,]/gm)].map(([, name]) => name),
]

/** Names what came to browsers later than those phones. A method that is tested for, `commit?.()`, may be missing. */
export const tooNew = {
  meta: { schema: false },
  create(context) {
    const look = (node) => {
      const { object, property, name = property?.name } = node.callee
      if (node.optional || node.callee.computed || brought.includes(name)) return
      const { references } = context.sourceCode.getScope(node)
      // Something of our own.
      if (references.some(({ identifier, resolved }) => identifier === node.callee && resolved)) return
      const found = [object ? `${object.name}.${name}` : name, object && !known.has(name) && `.${name}`]
      const what = found.find((one) => later.has(one))
      if (what) context.report({ node, message: `Old phones lack "${what}": add it to src/app/polyfills.ts.` })
    }
    const regex = (node) => {
      if (/\(\?<[=!]/.test(node.regex.pattern))
        context.report({ node, message: 'iPhones before iOS 16.4 start no app with "(?<=" or "(?<!" in it.' })
    }
    const visitor = { CallExpression: look, NewExpression: look, 'Literal[regex]': regex }
    return context.sourceCode.parserServices.defineTemplateBodyVisitor?.(visitor, visitor) ?? visitor
  },
}
