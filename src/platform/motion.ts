/** Whether the user has asked the phone for less motion. What moves by style alone rests by itself, see phone.css. */
export const calm = () => matchMedia('(prefers-reduced-motion: reduce)').matches

let restsAt = 0
/** Whether the app itself scrolls, not the user. */
export const isGliding = () => performance.now() < restsAt

/** Moves on in sight of the user, or at once. */
export function glide(): ScrollBehavior {
  restsAt = performance.now() + 700
  return calm() ? 'instant' : 'smooth'
}
