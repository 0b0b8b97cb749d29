import { createApp } from 'vue'
import { loadIcons } from '@/platform/icons'
import '@/platform/phone.css'
import App from './App.vue'
import { start } from './start'
import { pinia } from './store'

createApp(App).use(pinia).mount('#app')
void loadIcons()
void start()
