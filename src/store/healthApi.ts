import { post } from '@/common/api'
import * as agreed from '@/common/agreed'
import type { Human, KnownAnswer, Question } from '@/common/health'

/** All that is known of somebody's health, for those who treat them. */
export const queryKnownHealth = post<Human, KnownAnswer[]>(agreed.queryKnownHealth)
/** Takes a fact off that list, whoever told it. */
export const strikeKnownHealth = post<Human & { question: Question; words: string }, null>(agreed.strikeKnownHealth)
