import { Refusal } from './refusal'

/** Does what a client asked for. If that fails, whatever was sent, it is over for this client and for nobody else. */
export async function guarded(step: () => unknown, giveUp: () => void) {
  try {
    await step()
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(error)
    giveUp()
  }
}
