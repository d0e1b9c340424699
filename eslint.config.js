import { fileURLToPath } from 'node:url'
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import { defineConfig, includeIgnoreFile } from 'eslint/config'
import ts from 'typescript-eslint'
import { noUnsupportedFeatures } from './scripts/noUnsupportedFeatures.js'
import { requireReplyCodeCheck } from './scripts/requireReplyCodeCheck.js'

/**
 * The folders in `src`, grouped by layer. A folder can import from its own layer and from those listed before it, but
 * not from those after it.
 */
const layers = [
  ['common', 'records'],
  ['runtime'],
  ['api'],
  ['store', 'platform'],
  ['actions'],
  ['components', 'app'],
  ['areas'],
  ['pages'],
]

const vantImport = {
  name: 'vant',
  allowTypeImports: true,
  message:
    'Remove this import. Templates can use Vant components without it, and @/common/feedback shows toasts and dialogs.',
}

// If several entries configure the same rule for a file, ESLint only applies the last one. The rule against importing
// Vant therefore has to be in the same entry as the rule about layers.
const importRules = layers.map((folders, layerIndex) => {
  const forbiddenFolders = layers.slice(layerIndex + 1).flat()
  const patterns = forbiddenFolders.map((folder) => ({
    group: [`@/${folder}`, `@/${folder}/**`],
    message:
      `The table in docs/layout.md lists src/${folder} below the folder of this file, and code can only import from ` +
      "folders above its own. Move the imported code to this file's folder, or to a folder above it.",
  }))
  return {
    files: folders.map((folder) => `src/${folder}/**`),
    ignores: ['**/*.test.ts', 'src/common/feedback.ts', 'src/common/showActionSheet.ts', 'src/platform/lazyVant.ts'],
    rules: { 'no-restricted-imports': ['error', { paths: [vantImport], patterns }] },
  }
})

/**
 * Forbids `{ ...{ a: 1 } }` and `[...[1]]`, because TypeScript doesn't report unknown properties in a spread object.
 */
const spreadLiterals = ['Object', 'Array'].map((type) => ({
  selector: `${type}Expression > SpreadElement > ${type}Expression`,
  message: 'Write the values directly into the outer object or array instead of spreading a literal.',
}))

/**
 * Forbids ignoring the result of functions that tell the caller whether to continue. The second selector finds calls in
 * `await Promise.all([…])`.
 */
const ignoredConditions = ['', 'CallExpression[callee.object.name="Promise"] > ArrayExpression > '].map((parent) => ({
  selector: `ExpressionStatement > AwaitExpression > ${parent}CallExpression[callee.name=/^(ensureLoaded|ensurePageLoaded|requireLogin)$/]`,
  message: 'This function returns false if the action must stop. Write `if (!(await …)) return`.',
}))

/** Props that make a Vant component open a URL or a page of Vue Router. The app has its own navigation instead. */
const vantLinkProps = ['to', 'url', 'replace']
const vantLinkOptions = {
  element: '/^van-/',
  message: "This Vant prop doesn't work with the app's navigation. Use `@click` instead.",
}

export default defineConfig(
  includeIgnoreFile(fileURLToPath(new URL('.gitignore', import.meta.url))),
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      // TypeScript already reports unknown names.
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      eqeqeq: ['error', 'always'],
      'no-restricted-syntax': ['error', ...spreadLiterals, ...ignoredConditions],
      'no-console': ['error', { allow: ['warn', 'error', 'info'] }],
      'vue/no-v-html': 'error',
      'vue/no-restricted-syntax': [
        'error',
        ...['VText[value=/￥/]', 'Literal[value=/￥/]', 'TemplateElement[value.raw=/￥/]'].map((selector) => ({
          selector,
          message: 'Show amounts with PriceText. It uses the sign "¥" instead of the full-width "￥".',
        })),
        {
          selector: 'VElement > VExpressionContainer > BinaryExpression[operator="/"][right.value=100]',
          message: 'Show amounts in cents with PriceText, which converts them to yuan.',
        },
        ...spreadLiterals,
      ],
      'vue/no-restricted-static-attribute': ['error', ...vantLinkProps.map((key) => ({ key, ...vantLinkOptions }))],
      'vue/no-restricted-v-bind': ['error', ...vantLinkProps.map((argument) => ({ argument, ...vantLinkOptions }))],
    },
  },
  ...importRules,
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    plugins: {
      lumaro: {
        rules: {
          'no-unsupported-features': noUnsupportedFeatures,
          'require-reply-code-check': requireReplyCodeCheck,
        },
      },
    },
    rules: { 'lumaro/no-unsupported-features': 'error', 'lumaro/require-reply-code-check': 'error' },
  },
  {
    files: ['src/**'],
    ignores: [
      '**/*.test.ts',
      'src/api/request.ts',
      'src/common/storage.ts',
      'src/platform/**',
      'src/actions/upload.ts',
    ],
    rules: {
      'no-restricted-globals': [
        'error',
        { name: 'fetch', message: 'Use `api` for requests to the server, and @/platform/files for files.' },
        { name: 'localStorage', message: 'Use `storage` from @/common/storage, which checks the keys and values.' },
      ],
    },
  },
)
