/** Why something could not be done, in words for the user. Any other error is a fault of the program, whose text nobody reads. */
export class UserError extends Error {}
