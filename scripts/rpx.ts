import type { Plugin } from 'postcss'

// 750rpx are the screen's width; the root font size is a 7.5th of it, so 100rpx are 1rem.
// On a narrow phone texts don't shrink below what can be read.
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    const value = declaration.value.replace(/(-?[\d.]+)rpx/g, (_, n) => `${Number(n) / 100}rem`)
    declaration.value = declaration.prop === 'font-size' && !value.includes('(') ? `max(${value}, 12px)` : value
  },
})
