import type { PageTable } from '@/platform/pages'

interface Feature {
  /** Folders or single pages; where several features match a path, the longest entry wins. */
  paths: string[]
  pages: () => Promise<{ default: PageTable }>
}

/** Which feature holds a page. Each page table is loaded when one of its pages is first opened. */
export const features: Feature[] = [
  { paths: ['phone'], pages: () => import('@/platform/screens') },
  { paths: ['chat', 'pages/patientIM/IM/chatRecord'], pages: () => import('./chat/pages') },
  { paths: ['pages/user', 'pages/thirdLogin'], pages: () => import('./signin/pages') },
  { paths: ['pages/web-view', 'pages/middle'], pages: () => import('./links/pages') },
  { paths: ['pages/home', 'pages/main', 'pages/tabbar', 'pages/shopping'], pages: () => import('./home/pages') },
  { paths: ['pages/message', 'pages/new-message', 'pages/doctorIM/middleMessageBoard', 'pages/doctorIM/pushMessage', 'pages/doctorIM/messageBoard', 'pages/patientIM/messageBoard'], pages: () => import('./messages/pages') },
  { paths: ['pages/remotePresc'], pages: () => import('./counter/pages') },
  { paths: ['pages/remotePresc/presc', 'pages/remotePresc/historyPresc', 'pages/video-diagnose/presc', 'pages/video-diagnose/pharmacist', 'pages/drug', 'pages/mvrxDoctor/drug', 'pages/mvrxDoctor/presc/instructions'], pages: () => import('./prescription/pages') },
  { paths: ['pages/mvrxDoctor', 'pages/mvrxPh', 'pages/video-diagnose'], pages: () => import('./desk/pages') },
  { paths: ['pages/patientIM/doctor', 'pages/patientIM/newDoctor', 'pages/patientIM/IM/doctor', 'pages/doctorIM/ass', 'pages/doctorIM/me/expertTeam'], pages: () => import('./doctors/pages') },
  { paths: ['pages/patientIM/IM/patient', 'pages/doctorIM/jiezhen/patient', 'pages/doctorIM/me/patient', 'pages/follow', 'pages/vip/components/patientlist'], pages: () => import('./persons/pages') },
  { paths: ['pages/patientIM/IM', 'pages/patientIM/presc', 'pages/patientIM/file', 'pages/doctorIM/main', 'pages/doctorIM/me/patient/presc', 'pages/doctorIM/file', 'pages/patientIM/newDoctor/beforeDiagnosis', 'pages/patientIM/newDoctor/service', 'pages/doctorIM/me/serviceType'], pages: () => import('./consultations/pages') },
  { paths: ['pages/patientIM/pay'], pages: () => import('./payments/pages') },
  { paths: ['pages/doctorIM/jiezhen', 'pages/doctorImPublic', 'pages/doctorIM/drugRedmind', 'pages/doctorIM/me/drugRemind', 'pages/doctorIM/me/drugRemind_often', 'pages/doctorIM/me/remindDetail'], pages: () => import('./advice/pages') },
  { paths: ['pages/patientIM/drugRemind'], pages: () => import('./advisedDrugs/pages') },
  { paths: ['pages/drug-remind'], pages: () => import('./plans/pages') },
  { paths: ['pages/online-shop'], pages: () => import('./shop/pages') },
  { paths: ['pages/online-shop/address'], pages: () => import('./addresses/pages') },
  { paths: ['pages/online-shop/patient/order', 'pages/online-shop/patient/pay', 'pages/online-shop/doctor'], pages: () => import('./shopOrders/pages') },
  { paths: ['pages/online-shop/patient/demand', 'pages/online-shop/doctor/demand/response', 'pages/online-shop/doctor/demand/index', 'pages/online-shop/doctor/demand/submit', 'pages/online-shop/doctor/demand/detail', 'pages/online-shop/doctor/drug'], pages: () => import('./wishes/pages') },
  { paths: ['pages/stocking'], pages: () => import('./stocking/pages') },
  { paths: ['pages/shop'], pages: () => import('./delivery/pages') },
  { paths: ['pages/sales', 'pages/inventory', 'pages/product'], pages: () => import('./sales/pages') },
  { paths: ['pages/online-medicine'], pages: () => import('./finder/pages') },
  { paths: ['pages/doctorIM/message', 'pages/doctorIM/trends', 'pages/doctorIM/mkbs', 'pages/patientIM/trends', 'pages/patientIM/newDoctor/trendDetail', 'pages/patientIM/doctorRemind'], pages: () => import('./outreach/pages') },
  { paths: ['pages/normal'], pages: () => import('./articles/pages') },
  { paths: ['pages/me', 'pages/vip', 'pages/doctorIM/me'], pages: () => import('./account/pages') },
]
