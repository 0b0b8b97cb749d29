import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import vue from 'eslint-plugin-vue'

/** The server's rooms from the ground up, each with those that it must not know. */
const roomsAbove = { tables: 'wiring|engines|features|seeds', wiring: 'engines|features|seeds', engines: 'features|seeds', features: 'seeds', seeds: 'features' }

/** The app's layers from the ground up; each knows those before it, and the records and requests of features. */
const layers = ['platform', 'common', 'store', 'components']

/** The features from the ground up: each may use those before it. */
const features = [
  'addresses', 'payments', 'persons', 'prescription', 'signin', 'links', 'articles', 'doctors', 'contacts', 'counter', 'desk', 'prescRecords', 'shop', 'finder', 'outreach', 'advice', 'shopOrders',
  'advisedDrugs', 'consultations', 'chat', 'wishes', 'messages', 'sales', 'delivery', 'stocking', 'plans', 'home', 'account',
]

const inApp = [
  { selector: 'AwaitExpression > ImportExpression', message: 'load() and loadPatiently() ask again where the network fails.' },
  { selector: 'NewExpression[callee.name="Error"] :matches(Literal[value=/\\p{Script=Han}/u], TemplateElement[value.raw=/\\p{Script=Han}/u])', message: 'Users read the text of a UserError alone.' },
]
/** A phone's clock may be wrong, and far from the chain's. */
const phoneClock = [
  { selector: ':matches(NewExpression[callee.name="Date"][arguments.length=0], CallExpression[callee.object.name="Date"][callee.property.name="now"])', message: 'now() knows the time of the servers.' },
  { selector: 'CallExpression[callee.property.name=/^[gs]et(FullYear|Month|Date|Day|Hours|Minutes)$/]', message: 'common/dates.ts knows the days of the chain.' },
]

const patiently = { name: 'vue', importNames: ['defineAsyncComponent'], message: 'fetched() asks again where the network fails.' }
const above = (files, regex) => ({
  files,
  ignores: ['src/components/fetched.ts', '**/*.test.ts'],
  rules: { 'no-restricted-imports': ['error', { paths: [patiently], patterns: [{ regex, message: 'What two rooms share lies below both: see the order in eslint.config.js.' }] }] },
})

export default defineConfigWithVueTs(
  { ignores: ['dist', 'node_modules', '.data'] },
  vue.configs['flat/essential'],
  vueTsConfigs.recommended,
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'no-console': ['error', { allow: ['warn', 'error'] }],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  {
    // A phone may have no network when it needs more code.
    files: ['src/**'],
    ignores: ['src/components/fetched.ts', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', ...inApp, ...phoneClock],
      'no-restricted-imports': ['error', patiently],
    },
  },
  { files: ['src/platform/**', 'src/common/{clock,envelope}.ts', 'src/components/calendarDays.ts'], rules: { 'no-restricted-syntax': ['error', ...inApp] } },
  ...layers.map((layer, index) => above([`src/${layer}/**`], `^@/(${[...layers.slice(index + 1), 'features/\\w+/(?!(records|api)$)'].join('|')})`)),
  ...features.map((feature, index) => above([`src/features/${feature}/**`], `^@/features/(${[...features.slice(index + 1), '$'].join('|')})(/|$)`)),
  { files: ['server/**', 'scripts/**'], rules: { 'no-console': 'off' } },
  ...Object.entries(roomsAbove).map(([room, above]) => ({
    files: [`server/${room}/**`],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: [{ regex: `^(\\.\\./)+(${above})(/|$)`, message: 'README.md tells in which direction the server’s folders know each other.' }] }] },
  })),
)
