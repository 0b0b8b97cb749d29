import './platform/older'
import { createApp } from 'vue'
import { loadIcons } from '@/platform/icons'
import '@/platform/phone.css'
import { nextPiece, piecesDrawn } from '@/platform/pieces'
import App from './App.vue'
import { start } from './start'
import { pinia } from './store'

const app = createApp(App).use(pinia)
void loadIcons()

const phone = document.querySelector<HTMLElement>('#app')!
const picture = phone.querySelector('.starting')!

/** Nothing that is still to come would be in sight. */
function isFull() {
  const page = phone.querySelector('.page:not(.covered) .page-body')
  return !!page && page.scrollHeight > page.clientHeight
}

/** The document's picture stays until the first page can take its place as a whole. */
async function show() {
  await nextPiece()
  phone.before(picture)
  app.mount(phone)
  phone.style.visibility = 'hidden'
  await piecesDrawn(isFull)
  phone.style.visibility = ''
  picture.remove()
}
void start(show)
