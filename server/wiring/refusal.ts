import { FORBIDDEN, GONE } from '@/common/agreed'

/** What a handler throws to refuse a request, in words for the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 1,
  ) {
    super(message)
  }
}

export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code)
}

/** There is no such thing, or no more. */
export function gone(message: string): never {
  refuse(message, Number(GONE))
}

/** It isn't the caller's to read or to change, or no more. */
export function forbid(message: string): never {
  refuse(message, Number(FORBIDDEN))
}
