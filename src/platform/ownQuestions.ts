import { hasInjectionContext, inject } from 'vue'
import { questionsOf } from './notices'
import { pageKey } from './page'
import { currentPage } from './stack'

/** Asks in the name of the page that holds this component: its questions go with it, and one that has gone asks nothing any more. */
export function useQuestions() {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  return questionsOf(() => page?.life.signal)
}

/** For what a tap begins outside of a page's component: it asks in the name of the page on which the tap was. */
export const { modal, confirm, confirmEnd, alert, actionSheet } = questionsOf(() => currentPage()?.life.signal)
