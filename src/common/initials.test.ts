/*
 * Checks that Chinese characters become initials while a Latin letter passes through.
 */
import { expect, test } from 'vitest'
import { initialsOf } from './initials'

test('words are found by their initials', () => {
  expect(['感冒灵颗粒', '维生素D滴剂', '布洛芬缓释胶囊', '阿司匹林', '缬沙坦'].map(initialsOf)).toEqual(['GMLKL', 'WSSDDJ', 'BLFHSJN', 'ASPL', 'XST'])
})
