let findCaller = () => ''

/** Tells where to find the id of the signed-in user. */
export const setCaller = (find: () => string) => void (findCaller = find)
/** In whose name the app asks; empty while nobody is signed in. */
export const callerId = () => findCaller()
