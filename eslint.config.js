import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import vue from 'eslint-plugin-vue'

/** The server's rooms from the ground up, each with those that it must not know. */
const roomsAbove = { tables: 'wiring|engines|features|seeds', wiring: 'engines|features|seeds', engines: 'features|seeds', features: 'seeds', seeds: 'features' }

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
      'no-restricted-syntax': ['error', { selector: 'AwaitExpression > ImportExpression', message: 'load() and loadPatiently() ask again where the network fails.' }],
      'no-restricted-imports': ['error', { name: 'vue', importNames: ['defineAsyncComponent'], message: 'fetched() asks again where the network fails.' }],
    },
  },
  { files: ['server/**', 'scripts/**'], rules: { 'no-console': 'off' } },
  ...Object.entries(roomsAbove).map(([room, above]) => ({
    files: [`server/${room}/**`],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: [{ regex: `^(\\.\\./)+(${above})(/|$)`, message: 'README.md tells in which direction the server’s folders know each other.' }] }] },
  })),
)
