/** Who is signed in, as requests tell it. */
export interface Caller {
  userId: string
  /** The id of the user's record in the role, in whose name requests are signed. */
  recordId?: string
  /** Another one with each log-in, also of the same person. */
  signIn?: object
}

let findCaller = (): Caller => ({ userId: '' })

/** Tells where to find who is signed in. */
export const setCaller = (find: () => Caller) => void (findCaller = find)
export const caller = () => findCaller()
