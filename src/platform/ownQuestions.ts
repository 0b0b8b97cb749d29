import { hasInjectionContext, inject } from 'vue'
import { questionsOf } from './notices'
import { pageKey } from './page'

/** Asks in the name of the page that holds this component: its questions go with it, and one that has gone asks nothing any more. */
export const useQuestions = () => questionsOf(hasInjectionContext() ? inject(pageKey, undefined)?.life.signal : undefined)
