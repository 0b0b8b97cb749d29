/** Whether the user has asked the phone for less motion. What moves by style alone rests by itself, see phone.css. */
export const calm = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Moves on in sight of the user, or at once. */
export const glide = (): ScrollBehavior => (calm() ? 'instant' : 'smooth')
