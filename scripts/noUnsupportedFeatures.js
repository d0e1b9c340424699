import { readFileSync } from 'node:fs'
import compatData from '@mdn/browser-compat-data/forLegacyNode'

/** The oldest browser versions that the app supports. */
const oldestBrowsers = { chrome_android: 74, safari_ios: 15 }

/** Returns whether all supported browsers have a feature, according to MDN's compatibility data. */
function isSupported({ support }) {
  return Object.entries(oldestBrowsers).every(([browser, oldestVersion]) => {
    // A feature can have several statements for the same browser, such as one that depends on an experimental flag.
    const statements = [support[browser]].flat()
    return statements.some((statement) => {
      if (!statement?.version_added || statement.flags) return false
      return parseFloat(statement.version_added.replace('≤', '')) <= oldestVersion
    })
  })
}

/**
 * The rule can't know the type of an object, so it recognises methods by name only. It ignores less common types,
 * because the app's own functions often have the same names as their methods.
 */
const commonTypes =
  /^(Abort|Array|Blob|Canvas|Crypto|DOM|Document|Element|File(?!System)|Form|HTML(?!Fenced)|Headers|Map|Node|Number|Promise|Range|Request|Response|Set|String|URL)/

/** Features that some supported browsers lack: `structuredClone`, `AbortSignal.any`, `.findLast` (on any object). */
const unsupportedFeatures = new Set()
/** Names of methods that all supported browsers have on at least one type. */
const supportedMethods = new Set()

const browserFeatures = { ...compatData.api, ...compatData.javascript.builtins }
for (const [type, { __compat: typeData, ...members }] of Object.entries(browserFeatures)) {
  if (typeData && !isSupported(typeData)) unsupportedFeatures.add(type)
  for (const [member, { __compat: memberData }] of Object.entries(members)) {
    // Static methods of web APIs have the suffix `_static` in this data. Those of JavaScript's own types don't, so the
    // rule treats them like other methods, except for the classes in `Intl`.
    const name = member.replace('_static', '')
    const isStatic = name !== member || type === 'Intl'
    if (!memberData || isSupported(memberData)) supportedMethods.add(name)
    else if (isStatic) unsupportedFeatures.add(`${type}.${name}`)
    else if (commonTypes.test(type)) unsupportedFeatures.add(`.${name}`)
  }
}

// In this file, the names of the polyfills are indented by two spaces.
const polyfills = readFileSync('src/app/polyfills.ts', 'utf8').matchAll(/^ {2}(\w+)[(:,]/gm)
const polyfillNames = [...polyfills].map(([, name]) => name)
/** Methods that the app can call although some browsers lack them. `getHTML` is a method of the text editor. */
const allowedMethods = ['getHTML', ...polyfillNames]

/** Returns the unsupported feature that a call uses, or undefined if there is none. */
function findUnsupportedFeature(callee) {
  const isFunctionName = !callee.object
  if (isFunctionName) return unsupportedFeatures.has(callee.name) ? callee.name : undefined

  const methodName = callee.property.name
  const staticMethod = `${callee.object.name}.${methodName}`
  if (unsupportedFeatures.has(staticMethod)) return staticMethod
  const method = `.${methodName}`
  return !supportedMethods.has(methodName) && unsupportedFeatures.has(method) ? method : undefined
}

/**
 * ESLint rule that reports functions and regular expressions that old phones don't support. Optional calls such as
 * `transaction.commit?.()` are fine.
 */
export const noUnsupportedFeatures = {
  meta: { schema: false },
  create(context) {
    function checkCall(node) {
      const { callee } = node
      const name = callee.name ?? callee.property?.name
      if (node.optional || callee.computed || allowedMethods.includes(name)) return

      const { references } = context.sourceCode.getScope(node)
      // ESLint also resolves JavaScript's own functions, but these have no definitions.
      const isDefinedInFile = references.some(
        ({ identifier, resolved }) => identifier === callee && resolved?.defs.length,
      )
      if (isDefinedInFile) return

      const feature = findUnsupportedFeature(callee)
      if (feature) {
        const message = `Some supported phones lack "${feature}". Replace it with older functions, or add a polyfill to src/app/polyfills.ts.`
        context.report({ node, message })
      }
    }

    function checkRegex(node) {
      const hasLookbehind = /\(\?<[=!]/.test(node.regex.pattern)
      if (hasLookbehind) {
        const message =
          'iPhones before iOS 16.4 can\'t load code with "(?<=" or "(?<!". Rewrite the regular expression without lookbehind.'
        context.report({ node, message })
      }
    }

    const visitor = { CallExpression: checkCall, NewExpression: checkCall, 'Literal[regex]': checkRegex }
    return context.sourceCode.parserServices.defineTemplateBodyVisitor?.(visitor, visitor) ?? visitor
  },
}
