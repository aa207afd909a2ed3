import antfu from '@antfu/eslint-config'
import lateJumps from './tools/lateJumps.js'

/** Each part of the app may import only the parts below it. So no feature imports another. */
function below(files, ...forbidden) {
  return {
    files,
    rules: { 'no-restricted-imports': ['error', { patterns: [{ regex: `^@/(${forbidden.join('|')})`, message: 'This lies above, or is another feature.' }] }] },
  }
}

/** A file imports everything outside its top folder in src/, or outside server/, by @/: `below` checks only such paths. A file can't have the same rule twice, so this uses the one of the `ts` plugin. */
const outside = [1, 2, 3, 4, 5, 6].map(depth => ({
  files: [`src/${'*/'.repeat(depth)}*`, `server/${'*/'.repeat(depth - 1)}*`],
  ignores: ['**/*.test.ts'],
  rules: { 'ts/no-restricted-imports': ['error', { patterns: [{ regex: `^(\\.\\./){${depth}}`, message: 'Import it by @/.' }] }] },
}))

/** The compiler accepts these names everywhere, because the back end and the tests need them. */
const nodeOnly = ['Buffer', 'process', 'global', 'require', 'setImmediate', '__dirname', '__filename']

export default antfu(
  { vue: true, typescript: true, formatters: false, ignores: ['server/files', 'android', 'ios'] },
  {
    rules: {
      'no-console': 'off',
      'ts/no-use-before-define': ['error', { functions: false, classes: false, variables: false }],
      'ts/method-signature-style': 'off',
      'vue/multi-word-component-names': 'off',
      // Long imports have one name a line: if two people add one each, Git merges them.
      'style/object-curly-newline': ['error', { ImportDeclaration: { multiline: true, minProperties: 10 } }],
      'vue/max-attributes-per-line': ['error', { singleline: 4 }],
      // Texts, patterns and classes may be longer: breaking them helps nobody.
      'vue/max-len': ['error', {
        code: 140,
        template: 140,
        ignoreStrings: true,
        ignoreTemplateLiterals: true,
        ignoreRegExpLiterals: true,
        ignoreComments: true,
        ignoreHTMLAttributeValues: true,
        ignoreHTMLTextContents: true,
        ignorePattern: '^import |^export .* from ',
      }],
      'node/prefer-global/process': 'off',
      'node/prefer-global/buffer': 'off',
      'no-throw-literal': 'off',
      'prefer-promise-reject-errors': 'off',
      'antfu/no-top-level-await': 'off',
      'e18e/prefer-static-regex': 'off',
    },
  },
  {
    // Not for src/pl-base/session: a sign-out, for example, must open the login page wherever the user is.
    files: ['src/{components,pages,plapp-*,work,pl-base/pages}/**'],
    plugins: { house: { rules: { 'late-jumps': lateJumps } } },
    rules: { 'house/late-jumps': 'error' },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...nodeOnly.map(name => ({ name, message: 'Browsers do not know it.' }))],
      'node/no-restricted-import': ['error', [{ name: 'node:*', message: 'Browsers do not know it.' }]],
    },
  },
  outside,
  below(['src/kit/**'], '(?!kit/)'),
  below(['src/api/**', 'src/utils/**'], 'kit', 'pl-base', 'components', 'work', 'pages', 'plapp'),
  below(['src/pl-base/*.ts', 'src/pl-base/{badge,chat,http,links,menus,session,track,utils}/**'], 'components', 'work', 'pages/', 'plapp'),
  below(['src/components/**', 'src/work/**'], 'pages/', 'plapp', 'pl-base/pages'),
  below(['src/{pages,plapp-*,pl-base/components,pl-base/pages}/**'], 'pages/', 'plapp', 'pl-base/pages'),
  below(['server/**'], '(?!api/|utils/)'),
)
