/** Waits for a time in ms. */
export const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
