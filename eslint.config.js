import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import vue from 'eslint-plugin-vue'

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
)
