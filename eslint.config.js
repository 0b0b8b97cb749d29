import { readdirSync } from 'node:fs'
import { dirname, relative, resolve } from 'node:path'
import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import vue from 'eslint-plugin-vue'
import { missing, oldest } from './scripts/browsers.js'

/** The server's rooms from the ground up, each with those that it must not know. */
const roomsAbove = {
  tables: ['wiring', 'engines', 'features', 'seeds'],
  wiring: ['engines', 'features', 'seeds'],
  engines: ['features', 'seeds'],
  features: ['features', 'seeds'],
  seeds: ['features'],
}

/** The app's layers from the ground up; each knows those before it, and the records and requests of features. */
const layers = ['platform', 'common', 'store', 'components']

/** The features from the ground up: each may use those before it. */
const features = [
  'addresses',
  'payments',
  'persons',
  'prescription',
  'signin',
  'links',
  'articles',
  'doctors',
  'contacts',
  'counter',
  'desk',
  'prescRecords',
  'shop',
  'finder',
  'outreach',
  'advice',
  'shopOrders',
  'advisedDrugs',
  'consultations',
  'wishes',
  'chat',
  'messages',
  'sales',
  'delivery',
  'stocking',
  'plans',
  'home',
  'account',
]

const inApp = [
  { selector: 'AwaitExpression > ImportExpression', message: 'load() and loadPatiently() ask again where the network fails.' },
  {
    selector: 'NewExpression[callee.name="Error"] :matches(Literal[value=/\\p{Script=Han}/u], TemplateElement[value.raw=/\\p{Script=Han}/u])',
    message: 'Users read the text of a UserError alone.',
  },
]
/** A phone's clock may be wrong, and far from the chain's. */
const phoneClock = [
  {
    selector: ':matches(NewExpression[callee.name="Date"][arguments.length=0], CallExpression[callee.object.name="Date"][callee.property.name="now"])',
    message: 'now() knows the time of the servers.',
  },
  { selector: 'CallExpression[callee.property.name=/^[gs]et(FullYear|Month|Date|Day|Hours|Minutes)$/]', message: 'common/dates.ts knows the days of the chain.' },
]
const loadedLate = { name: 'vue', importNames: ['defineAsyncComponent'], message: 'fetched() asks again where the network fails.' }
const isFeature = entry => entry.isDirectory() && !features.includes(entry.name)
const forgotten = readdirSync('src/features', { withFileTypes: true })
  .filter(isFeature)
  .map(({ name }) => name)
if (forgotten.length) throw new Error(`eslint.config.js has to tell what ${forgotten} may use`)

/** Where a file of the app stands, from the ground up. */
function heightOf(file) {
  const [, room, name] = file.split('/')
  return room === 'features' && features.includes(name) ? layers.length + features.indexOf(name) : layers.includes(room) ? layers.indexOf(room) : Infinity
}

function mayUse(file, other) {
  const [[area, room], [otherArea, otherRoom]] = [file, other].map(path => path.split('/'))
  if (area !== otherArea) return true
  if (area === 'server') return !roomsAbove[room]?.includes(otherRoom)
  return heightOf(other) <= heightOf(file) || (layers.includes(room) && /^src\/features\/\w+\/(records|api)(\.ts)?$/.test(other))
}

/** Rooms know each other in one direction, however a file names the other. */
const directions = {
  create(context) {
    const file = relative(import.meta.dirname, context.filename)
    const check = node => {
      const source = node.source?.value
      if (!/^(@\/|\.)/.test(source)) return
      const other = relative(import.meta.dirname, source.startsWith('@') ? resolve('src', source.slice(2)) : resolve(dirname(context.filename), source))
      if (!mayUse(file, other)) context.report({ node, message: 'What two rooms share lies below both: see the order in eslint.config.js.' })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check, ImportExpression: check, TSImportType: check }
  },
}

/** What says that something was checked, and the one file that checks it. */
const checkedIn = { HealthRead: 'src/components/useKnownHealth.ts', Taker: 'server/engines/health.ts' }

/** Nobody else claims it with a type cast, alone or among other types. */
const claims = {
  create(context) {
    const file = relative(import.meta.dirname, context.filename)
    const check = node => {
      const place = checkedIn[node.typeName.name]
      if (place && place !== file) context.report({ node, message: `Only ${place} knows whether that is so.` })
    }
    return {
      ':matches(TSAsExpression, TSTypeAssertion) > TSTypeReference.typeAnnotation': check,
      ':matches(TSAsExpression, TSTypeAssertion) > .typeAnnotation TSTypeReference': check,
    }
  },
}

/** A function by its name, a static one by that of its class as well. */
const selectorOf = name => {
  const [owner, member] = name.split('.')
  return member
    ? `MemberExpression[object.name="${owner}"][property.name="${member}"]`
    : `:matches(CallExpression, NewExpression):matches([callee.name="${name}"], [callee.property.name="${name}"])`
}
const newer = [
  ...missing.map(name => ({ selector: selectorOf(name), message: `${oldest.join(' and ')} lack it, and src/platform/older.ts doesn't bring it.` })),
  { selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]', message: 'Older browsers refuse a whole file in which an expression looks behind.' },
]

export default defineConfigWithVueTs(
  { ignores: ['dist', 'node_modules', '.data'] },
  vue.configs['flat/essential'],
  vueTsConfigs.recommended,
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      // Without one it sends the form around it.
      'vue/html-button-has-type': 'error',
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
      'no-restricted-syntax': ['error', ...inApp, ...newer, ...phoneClock],
      'vue/no-restricted-syntax': ['error', ...newer],
      'vue/no-restricted-static-attribute': [
        'error',
        { key: 'type', value: '/^(number|digit)$/', message: 'It drops signs and joins the rest: "0,5" becomes 5. NumberField and CountStepper read what people type.' },
      ],
      'no-restricted-imports': ['error', loadedLate],
    },
  },
  { files: ['src/platform/**', 'src/common/{clock,envelope}.ts', 'src/components/calendarDays.ts'], rules: { 'no-restricted-syntax': ['error', ...inApp, ...newer] } },
  {
    // What a page asks goes with it. What becomes of a consultation is told on whichever page its user is.
    files: ['src/{components,features}/**'],
    ignores: ['src/components/fetched.ts', 'src/features/counter/awaited.ts', '**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        loadedLate,
        { name: '@/platform/notices', importNames: ['modal', 'confirm', 'confirmEnd', 'alert', 'actionSheet'], message: 'Those of ownQuestions.ts go with the page that asks.' },
      ],
    },
  },
  {
    // A chat's message is no form: it goes as it stands.
    files: ['src/features/**'],
    ignores: ['src/features/chat/ChatInput.vue'],
    rules: {
      'vue/no-restricted-html-elements': [
        'error',
        { element: 'form', message: 'AppForm and FormPopup keep what is written, ask before it is lost, and send it once: see useForm.' },
      ],
    },
  },
  { files: ['server/**', 'scripts/**'], rules: { 'no-console': 'off' } },
  {
    files: ['server/features/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        { selector: 'Property[key.name=/^(idc|.*[iI]dC)ard$/] Identifier[name="text"]', message: 'idNumber reads an identity number in the form of the records.' },
      ],
    },
  },
  {
    files: ['src/**', 'server/**'],
    // The list of features names them all.
    ignores: ['**/*.test.ts', 'server/features/index.ts'],
    plugins: { house: { rules: { directions, claims } } },
    rules: { 'house/directions': 'error', 'house/claims': 'error' },
  },
)
