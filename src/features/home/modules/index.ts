import type { Component } from 'vue'
import { fetched } from '@/components/fetched'
import AppList from './AppList.vue'
import Banner from './Banner.vue'

const later = (name: keyof typeof import('./later')) => fetched(() => import('./later').then(modules => modules[name] as Component), { card: true })

/** Which component shows a module of the patient's home, by its viewKey. */
export const homeModules: Record<string, Component> = {
  NORMAL_HOME_PAGE_HEAD: AppList,
  BANNER: Banner,
  NORMAL_HOME_PAGE_DOCTOR: later('MyDoctor'),
  HOT_MEDICAL_SERVICE: later('DoctorIm'),
  EXPERT_SUGGEST: later('Doctor'),
  LIVE: later('BroadCast'),
  BUY_DRUG: later('BuyDrug'),
  HOT_DRUG: later('HotDrug'),
  MY_STORE: later('MyStore'),
  MY_ARTICLE: later('MyArticle'),
  IMAGE: later('SingleImg'),
}

/** What the first ones of them take, so that nothing below moves when they arrive. */
export const homeRooms = { NORMAL_HOME_PAGE_HEAD: 794, BANNER: 281 }
