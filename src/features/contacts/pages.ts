/*
 * Maps the path of each contacts page to its title, any title-bar buttons, a sign-in mark and a
 * loader for its screen, and hands the whole table to pages(). A component is imported only when
 * its loader runs. Several paths share one loader, so a change to that component shows on all of
 * them.
 */
import { pages } from '@/platform/pages'

const contacts = () => import('./Contacts.vue')
const members = () => import('./GroupMembers.vue')
const picker = () => import('./GroupPicker.vue')
const groups = () => import('./GroupsOfPatient.vue')

/**
 * Keys have no leading slash, while openPatient navigates to the two detail paths with one, so
 * renaming such a key means changing that string too. The first entry is the only one without
 * signIn.
 */
export default pages({
  'pages/doctorIM/me/patient/patient': { title: '通讯录', screen: contacts },
  'pages/doctorIM/me/patient/assRole': { title: '通讯录', signIn: true, screen: contacts },
  'pages/doctorIM/me/patient/list': { title: '新患者', signIn: true, screen: contacts },
  'pages/doctorIM/me/patient/new': { title: '新患者', signIn: true, screen: () => import('./NewPatients.vue') },
  'pages/doctorIM/me/patient/noGroupPatient': { title: '未分组患者', signIn: true, screen: () => import('./UngroupedPatients.vue') },
  'pages/doctorIM/me/patient/detail': { title: '患者详情', signIn: true, screen: () => import('./PatientDetail.vue') },
  'pages/doctorIM/me/patient/phDetail': { title: '患者详情', buttons: [{ text: '完成' }], signIn: true, screen: () => import('./CustomerDetail.vue') },
  'pages/doctorIM/me/patient/group/manage': { title: '分组管理', buttons: [{ text: '完成' }], signIn: true, screen: () => import('./GroupManager.vue') },
  'pages/doctorIM/me/patient/group/editGroup': { title: '编辑分组名称', buttons: [{ text: '完成' }], signIn: true, screen: () => import('./GroupName.vue') },
  'pages/doctorIM/me/patient/group/editor': { title: '设置分组', buttons: [{ text: '完成' }], signIn: true, screen: groups },
  'pages/doctorIM/me/patient/group/phEditor': { title: '设置分组', buttons: [{ text: '完成' }], signIn: true, screen: groups },
  'pages/doctorIM/me/patient/group/detail': { title: '分组详情', signIn: true, screen: members },
  'pages/doctorIM/me/patient/group/phDetail': { title: '分组详情', signIn: true, screen: members },
  'pages/doctorIM/me/patient/group/selectPatient': { title: '选择患者', buttons: [{ text: '保存' }], signIn: true, screen: picker },
  'pages/doctorIM/me/patient/group/selectPhPatient': { title: '选择患者', buttons: [{ text: '保存' }], signIn: true, screen: picker },
})
