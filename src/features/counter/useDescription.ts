import { taskHealth } from '@/common/health'
import { copy } from '@/common/joined'
import { useForm } from '@/components/useForm'
import type { Check } from '@/components/useSubmit'
import { useIntakes, type Description } from './intake'
import type { TaskDraft } from './records'

interface Options {
  checks: (words: Description) => Check[]
  /** Answers the new task's id; `false` where it wasn't sent after all. */
  send: (words: Description) => Promise<string | false>
  sent?: (taskId: string) => unknown
}

/** What ails a patient at the counter. It is still there when no doctor takes them, and hears of what was told of their health elsewhere. */
export function useDescription(draft: TaskDraft, { checks, send, sent }: Options) {
  const intakes = useIntakes()
  const intake = intakes.of(draft)
  const form = useForm({
    keptFor: `问诊 ${intake.id}`,
    start: () => copy(intake.description),
    checks,
    send(words) {
      intake.description = copy(words)
      return intakes.request(intake, () => send(words))
    },
    sent,
  })
  form.learn(copy(intake.description))
  return {
    intake,
    form,
    /** What the request tells of the patient's health. */
    health: () => ({ ...taskHealth.write(form.words), formerHealth: intake.told }),
  }
}
