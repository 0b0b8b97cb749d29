/** Why something could not be done, in words for the user. Any other error is a fault of the program, whose text nobody reads. */
export class UserError extends Error {}

/** Whoever was asked said no: to ask again changes nothing. */
export class Refusal extends UserError {}

/** Whatever was asked for, nothing came: wherever it is told, it reads the same. */
export const NO_ANSWER = '请求失败'

export class NoAnswer extends UserError {
  constructor() {
    super(NO_ANSWER)
  }
}
