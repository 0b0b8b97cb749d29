import './platform/older'
import { createApp } from 'vue'
import { loadIcons } from '@/platform/icons'
import '@/platform/phone.css'
import App from './App.vue'
import { start } from './start'
import { pinia } from './store'

const app = createApp(App).use(pinia)
void loadIcons()
// The picture of the document stays until the first page can take its place.
void start(() => app.mount('#app'))
