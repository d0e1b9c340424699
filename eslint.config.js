import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import { defineConfig, includeIgnoreFile } from 'eslint/config'
import { fileURLToPath } from 'node:url'
import ts from 'typescript-eslint'
import { tooNew } from './scripts/tooNew.js'
import { unreadCode } from './scripts/unreadCode.js'

/** From the ground up: a folder imports from its own row and from those above it here, never from below. */
const rows = [
  ['common', 'records'],
  ['runtime'],
  ['api'],
  ['store', 'platform'],
  ['actions'],
  ['components', 'app'],
  ['areas'],
  ['pages'],
]
// A later entry for the same files would replace this one: what else may not be imported stands here too.
const layers = rows.map((folders, row) => ({
  files: folders.map((folder) => `src/${folder}/**`),
  ignores: ['**/*.test.ts', 'src/common/feedback.ts', 'src/common/showActionSheet.ts', 'src/platform/lazyVant.ts'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        paths: [
          {
            name: 'vant',
            allowTypeImports: true,
            message: 'Templates use the kit; toasts and questions are in @/common/feedback.',
          },
        ],
        patterns: rows
          .slice(row + 1)
          .flat()
          .map((folder) => ({
            group: [`@/${folder}`, `@/${folder}/**`],
            message:
              'Only folders further up in the table of docs/layout.md may be imported here. What both need moves up there.',
          })),
      },
    ],
  },
}))

/** What is spread only to save lines isn't checked for fields that don't exist. */
const plainLists = ['Object', 'Array'].map((kind) => ({
  selector: `${kind}Expression > SpreadElement > ${kind}Expression`,
  message: 'Write it out where it belongs.',
}))

/** Nothing else stops the deed when an answer is lost, or its page was left. */
const unheeded = ['', 'CallExpression[callee.object.name="Promise"] > ArrayExpression > '].map((within) => ({
  selector: `ExpressionStatement > AwaitExpression > ${within}CallExpression[callee.name=/^(ensureLoaded|ensurePageLoaded|requireLogin)$/]`,
  message: 'It says whether this goes on: if (!(await …)) return',
}))

const leadsNowhere = ['to', 'url', 'replace']
const ofTheKit = { element: '/^van-/', message: 'This kit prop leads nowhere here: use @click.' }

export default defineConfig(
  includeIgnoreFile(fileURLToPath(new URL('.gitignore', import.meta.url))),
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      // The type check knows every name.
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      eqeqeq: ['error', 'always'],
      'no-restricted-syntax': ['error', ...plainLists, ...unheeded],
      'no-console': ['error', { allow: ['warn', 'error', 'info'] }],
      'vue/no-v-html': 'error',
      'vue/no-restricted-syntax': [
        'error',
        ...['VText[value=/￥/]', 'Literal[value=/￥/]', 'TemplateElement[value.raw=/￥/]'].map((selector) => ({
          selector,
          message: 'Amounts have "¥": use PriceText.',
        })),
        {
          selector: 'VElement > VExpressionContainer > BinaryExpression[operator="/"][right.value=100]',
          message: 'Cents are shown by PriceText.',
        },
        ...plainLists,
      ],
      'vue/no-restricted-static-attribute': ['error', ...leadsNowhere.map((key) => ({ key, ...ofTheKit }))],
      'vue/no-restricted-v-bind': ['error', ...leadsNowhere.map((argument) => ({ argument, ...ofTheKit }))],
    },
  },
  ...layers,
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    plugins: { phones: { rules: { 'too-new': tooNew } }, replies: { rules: { 'unread-code': unreadCode } } },
    rules: { 'phones/too-new': 'error', 'replies/unread-code': 'error' },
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
        { name: 'fetch', message: 'Ask the server through `api`, get files through @/platform/files.' },
        { name: 'localStorage', message: 'Use `storage`, which knows its keys.' },
      ],
    },
  },
)
