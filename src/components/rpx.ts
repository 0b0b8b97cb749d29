/** A length in rpx for a style that is computed; 750 are the screen's width. Style blocks write "26rpx" themselves. */
export const rpx = (length: number) => `${length / 100}rem`
